#include "host/document/model/Groups.h"

GroupBase::~GroupBase() = default;
Group::~Group() = default;

std::set<ElementId> GroupBase::getMemberIds() const {
    std::set<ElementId> ids = listMembers();
    std::erase_if(ids, [this](ElementId id) { return !getDocument()->getElement(id); });
    return ids;
}

Group::Group(std::set<ElementId> members, ElementId category) : members_(std::move(members)) {
    setCategoryId(category);
}
