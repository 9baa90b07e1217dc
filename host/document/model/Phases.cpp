/*
 * Sets up the phases of a new project and works out how an element stands in a given phase. Time
 * is expressed only by the order of the list in AllProjectPhases: statuses come from comparing
 * positions in it, so reordering the list changes them.
 */
#include "host/document/model/Phases.h"

#include <algorithm>

Phase::~Phase() = default;
AllProjectPhases::~AllProjectPhases() = default;
AllProjectPhasesInfo::~AllProjectPhasesInfo() = default;

AllProjectPhases& AllProjectPhases::createFor(ADocument& document) {
    auto& all = document.add(std::make_unique<AllProjectPhases>());
    all.setPhases({document.add(std::make_unique<Phase>("Existing")).getId(),
                   document.add(std::make_unique<Phase>("New Construction")).getId()});
    // New elements thus start in "New Construction", not in "Existing".
    document.setActivePhaseId(all.getLastPhaseId());
    AppInfo::addAppInfo(document, AllProjectPhasesInfo::kInfoType, std::make_unique<AllProjectPhasesInfo>(all.getId()));
    return all;
}

void AllProjectPhases::setPhases(std::vector<ElementId> phases) {
    change();
    phases_ = std::move(phases);
}

int AllProjectPhases::indexOf(ElementId phase) const {
    const auto found = std::find(phases_.begin(), phases_.end(), phase);
    return found == phases_.end() ? -1 : static_cast<int>(found - phases_.begin());
}

ElementOnPhaseStatus AllProjectPhases::getElementOnPhaseStatus(ElementId createdPhase, ElementId demolishedPhase,
                                                               ElementId phase) const {
    // An unknown id gives -1. For `to`, this means that the element isn't demolished.
    const int from = indexOf(createdPhase), to = indexOf(demolishedPhase), now = indexOf(phase);
    if (from < 0 || now < 0) return ElementOnPhaseStatus::None;
    if (from > now) return ElementOnPhaseStatus::Future;
    if (to >= 0 && to < now) return ElementOnPhaseStatus::Past;
    // `now` is at least 0 here, so a missing demolition can't match. Created in 0 and demolished
    // in 1, an element is Demolished in 1; with both in 1, it is Temporary.
    if (to == now) return from == now ? ElementOnPhaseStatus::Temporary : ElementOnPhaseStatus::Demolished;
    return from == now ? ElementOnPhaseStatus::New : ElementOnPhaseStatus::Existing;
}
