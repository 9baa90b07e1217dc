// Elements that hold others together.
#pragma once

#include <set>

#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInCategories.h"

class GroupBase : public Element {
public:
    ~GroupBase() override;

    // Deleted ones aren't among them.
    std::set<ElementId> getMemberIds() const;

protected:
    GroupBase() = default;
    GroupBase(const GroupBase&) = default;
    GroupBase& operator=(const GroupBase&) = default;

    virtual std::set<ElementId> listMembers() const = 0;
};

// A group that users make: an assembly of beams, a set of furniture.
class Group final : public ElementKind<Group, GroupBase> {
public:
    explicit Group(std::set<ElementId> members, ElementId category = OST_Assemblies);
    ~Group() override;

protected:
    std::set<ElementId> listMembers() const override { return members_; }

private:
    std::set<ElementId> members_;
};
