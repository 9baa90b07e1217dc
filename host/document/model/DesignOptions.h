// Alternatives for parts of a building. Elements without an option belong to the main model.
#pragma once

#include "host/document/model/ADocument.h"

class DesignOptionSet final : public ElementKind<DesignOptionSet> {
public:
    ~DesignOptionSet() override;

    // The option that counts while nobody has decided.
    ElementId getPrimaryOptionId() const { return primaryId_; }
    void setPrimaryOptionId(ElementId id);

private:
    ElementId primaryId_;
};

class DesignOption final : public ElementKind<DesignOption> {
public:
    explicit DesignOption(ElementId set) : setId_(set) {}
    ~DesignOption() override;

    ElementId getSetId() const { return setId_; }

protected:
    void listParents(std::vector<ElementId>& parents) const override { parents.push_back(setId_); }

private:
    ElementId setId_;
};

// Whether there is an element where another one is built: not one that is demolished while the other stays, nor one of
// another option of the same set, or of any that isn't the primary one.
bool isBuiltWith(const Element& element, const Element& other);

// Lists the sets of a document that has any.
class DesignOptionMgr final : public AppInfo {
public:
    static constexpr int kInfoType = 76;
    ~DesignOptionMgr() override;

    std::vector<ElementId> setIds;
};
