// Elements that group others.
#pragma once

#include <set>

#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInCategories.h"

class GroupBase : public Element {
public:
    ~GroupBase() override;

    // Returns the members that still exist.
    std::set<ElementId> getMemberIds() const;

protected:
    GroupBase() = default;
    GroupBase(const GroupBase&) = default;
    GroupBase& operator=(const GroupBase&) = default;

    virtual std::set<ElementId> listMembers() const = 0;
};

// A group of elements, such as an assembly of beams or a set of furniture. Imports also use groups for additional
// buildings and sites.
class Group final : public ElementKind<Group, GroupBase> {
public:
    explicit Group(std::set<ElementId> members, ElementId category = OST_Assemblies);
    ~Group() override;

protected:
    std::set<ElementId> listMembers() const override { return members_; }

private:
    std::set<ElementId> members_;
};
