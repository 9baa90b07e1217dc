#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

Err KIVDataAPI::getCurrentFamilyType(const ADocument*, const FamilyTypePair**, int&) { return notBuilt(); }
Err KIVDataAPI::getCurrentFamilyTypeForWrite(ADocument*, FamilyTypePair**, int&) { return notBuilt(); }
Err KIVDataAPI::setCurrentFamilyType(ADocument*, const FamilyTypePair&) { return notBuilt(); }
Err KIVDataAPI::getFamilyType(const ADocument*, const AString&, int, const FamilyTypePair**) { return notBuilt(); }
Err KIVDataAPI::getFamilyTypeForWrite(ADocument*, const AString&, int, FamilyTypePair**) { return notBuilt(); }
Err KIVDataAPI::createNewFamilyType(ADocument*, const AString&, FamilyTypePair**) { return notBuilt(); }
Err KIVDataAPI::deleteCurrentFamilyType(ADocument*) { return notBuilt(); }
Err KIVDataAPI::renameCurrentFamilyType(ADocument*, const AString&) { return notBuilt(); }
