#include "module/import/creation/MaterialElementCreator.h"

#include "module/import/creation/ElementCreatorSet.h"

Err MaterialElemElementCreator::createInternal(ElementCreatorSet& set, ADocument&, ElementCreatorId) {
    setElementId(findOrAddMaterial(name_, look_, set.getSession(), usersOwn_));
    return 0;
}
