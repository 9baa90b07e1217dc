// What a project says of itself: its name, address and the ids that other programs know it by, all as parameters.
#pragma once

#include <map>

#include "host/document/model/ADocument.h"
#include "host/document/model/PostalAddress.h"

class ProjectInfo final : public ElementKind<ProjectInfo> {
public:
    ProjectInfo();
    ~ProjectInfo() override;

    static ProjectInfo* getProjectInfo(const ADocument& document);    // null in a family

    // As files told them. PROJECT_ADDRESS, PROJECT_POSTAL_CODE and the name of the place are what users
    // read and change.
    const PostalAddress& getSiteAddress() const { return siteAddress_; }
    const PostalAddress& getBuildingAddress() const { return buildingAddress_; }
    void setSiteAddress(PostalAddress address);
    void setBuildingAddress(PostalAddress address);
    // Of a group that stands for a further building.
    PostalAddress getAddressOf(ElementId building) const;
    void setAddressOf(ElementId building, PostalAddress address);

private:
    PostalAddress siteAddress_, buildingAddress_;
    std::map<ElementId, PostalAddress> furtherAddresses_;
};
