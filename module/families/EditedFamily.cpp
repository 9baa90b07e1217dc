#include "module/families/EditedFamily.h"

Family* findEditedFamily(const ADocument* document) {
    return document ? document->getElementAs<Family>(document->getOwnerFamilyId()) : nullptr;
}
