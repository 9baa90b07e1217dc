#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

bool KIVDataAPI::canPerformFamilyOperation(const Family*, FamilyOperationType) { (void)notBuilt(); }
Err KIVDataAPI::addElementToFamily(ADocument*, ElementId, const ZUDVisibilityParams&) { return notBuilt(); }
Err KIVDataAPI::combineFamilyElements(ADocument*, const Arr<ElementId>&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::uncombineFamilyElements(ADocument*, const Arr<ElementId>&, ElementId*) { return notBuilt(); }
