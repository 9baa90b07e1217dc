#include "module/import/creation/ElementCreatorSet.h"

#include "host/base/Diagnostics.h"
#include "host/base/Exceptions.h"
#include "module/import/creation/LevelElementCreator.h"

ElementCreator::~ElementCreator() = default;
LevelElementCreator::~LevelElementCreator() = default;
ElementCreatorSet::~ElementCreatorSet() = default;

// --- for readers -----------------------------------------------------------------------------------------------------

ElementCreatorId ElementCreatorSet::addCreator(ElementCreatorId id, std::unique_ptr<ElementCreator> creator) {
    if (id == invalidCreatorId) dbgWarn("IFC: Passed in invalidCreatorId!  Fix.");
    if (hasCreator(id)) dbgWarn("Overwriting an existing creator!  Changing value.");
    if (id == invalidCreatorId || id == newCreatorId || hasCreator(id)) id = nextSyntheticId_--;
    creator->creatorId_ = id;
    creators_.emplace(id, std::move(creator));
    return id;
}

ElementCreatorId ElementCreatorSet::addOrMergeCreator(ElementCreatorId id, std::unique_ptr<ElementCreator> creator) {
    for (const auto& [other, present] : creators_)
        if (present->merge(*creator)) return other;
    return addCreator(id, std::move(creator));
}

void ElementCreatorSet::removeCreator(ElementCreatorId id) {
    if (creators_.erase(id) == 0) dbgWarn("IFC: Can't find creator to remove.");
}

ElementCreator* ElementCreatorSet::getCreator(ElementCreatorId id) const {
    const auto found = creators_.find(id);
    return found == creators_.end() ? nullptr : found->second.get();
}

ElementCreatorId ElementCreatorSet::findEqualCreator(const ElementCreator& creator) const {
    for (const auto& [id, present] : creators_)
        if (typeid(*present) == typeid(creator) && present->isEqual(creator)) return id;
    return invalidCreatorId;
}

double ElementCreatorSet::getElevationForLevel(ElementCreatorId level) const {
    const auto found = elevations_.find(level);
    if (found != elevations_.end()) return found->second;
    dbgWarn("IFC: Couldn't find level in getElevationForLevel");
    return 0;
}

ElementId ElementCreatorSet::findElementId(ElementCreatorId id) const {
    const ElementCreator* creator = getCreator(id);
    return creator ? creator->getElementId() : ElementId();
}

// --- creating: not built yet -----------------------------------------------------------------------------------------

Err ElementCreatorSet::createAllElements(ADocument&, ProgressIndicatorWrapper&) {
    throw InvalidOperationException(FunctionId::here(), "Making elements from an IFC file is not built yet.");
}

ElementId ElementCreatorSet::getElementIdForCreator(ADocument&, ElementCreatorId) {
    throw InvalidOperationException(FunctionId::here(), "Making elements from an IFC file is not built yet.");
}

Err LevelElementCreator::createInternal(ElementCreatorSet&, ADocument&, ElementCreatorId) {
    throw InvalidOperationException(FunctionId::here(), "Making levels from an IFC file is not built yet.");
}
