#include "module/import/creation/MaterialElementCreator.h"

#include "module/import/creation/ElementCreatorSet.h"

Err MaterialElemElementCreator::createInternal() {
    setElementId(findOrAddMaterial(materialName_, appearance_, getSet().getSession(), usersMaterialPolicy_));
    return 0;
}
