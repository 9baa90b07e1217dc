#include "host/elements/components/FamilyOperations.h"

#include "host/elements/components/Family.h"

bool canPerformFamilyOperation(const Family* family, FamilyOperationType) {
    return !family || !family->getTraits().isLocked;
}
