// Phases, in which elements are built and demolished.
#pragma once

#include "host/document/model/ADocument.h"

class Phase final : public ElementKind<Phase> {
public:
    explicit Phase(const AString& name) { setName(name); }
    ~Phase() override;
};

enum class ElementOnPhaseStatus {
    None = 0,
    Past = 1,
    Existing = 2,
    Demolished = 3,
    New = 4,
    Future = 5,
    Temporary = 6
};

// The phases of a project in their order. Every project has at least one.
class AllProjectPhases final : public ElementKind<AllProjectPhases> {
public:
    ~AllProjectPhases() override;

    static AllProjectPhases& createFor(ADocument& document);    // with the phases that new projects have

    const std::vector<ElementId>& getPhases() const { return phases_; }
    void setPhases(std::vector<ElementId> phases);
    ElementId getLastPhaseId() const { return phases_.empty() ? ElementId() : phases_.back(); }

    // Returns the status of an element in one phase. It is None if the element has no phase of creation, and thus
    // always exists, or if `phase` is unknown.
    ElementOnPhaseStatus getElementOnPhaseStatus(ElementId createdPhase, ElementId demolishedPhase,
                                                 ElementId phase) const;

private:
    int indexOf(ElementId phase) const;    // -1 for an unknown one

    std::vector<ElementId> phases_;
};

// Holds the id of the document's AllProjectPhases.
class AllProjectPhasesInfo final : public AppInfo {
public:
    static constexpr int kInfoType = 36;
    explicit AllProjectPhasesInfo(ElementId phases) : phasesId(phases) {}
    ~AllProjectPhasesInfo() override;

    ElementId phasesId;
};

// While this object exists, new elements are built in the given phase.
class UserSettingAccessMgr {
public:
    UserSettingAccessMgr(ADocument& document, ElementId phase)
        : document_(document), previousPhaseId_(document.getActivePhaseId()) {
        document.setActivePhaseId(phase);
    }
    ~UserSettingAccessMgr() { document_.setActivePhaseId(previousPhaseId_); }
    UserSettingAccessMgr(const UserSettingAccessMgr&) = delete;
    UserSettingAccessMgr& operator=(const UserSettingAccessMgr&) = delete;

private:
    ADocument& document_;
    const ElementId previousPhaseId_;
};
