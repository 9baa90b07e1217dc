// General information about a project. Its name, address and ids for other programs are parameters.
#pragma once

#include <map>

#include "host/document/model/ADocument.h"
#include "host/document/model/PostalAddress.h"

class ProjectInfo final : public ElementKind<ProjectInfo> {
public:
    ProjectInfo();
    ~ProjectInfo() override;

    static ProjectInfo* getProjectInfo(const ADocument& document);    // null in a family document

    // The addresses as in imported files. Users see and change PROJECT_ADDRESS, PROJECT_POSTAL_CODE and
    // GeoSite::placeName instead.
    const PostalAddress& getSiteAddress() const { return siteAddress_; }
    const PostalAddress& getBuildingAddress() const { return buildingAddress_; }
    void setSiteAddress(PostalAddress address);
    void setBuildingAddress(PostalAddress address);
    // The address of an additional site or building, which is a group.
    PostalAddress getAddressOf(ElementId siteOrBuilding) const;
    void setAddressOf(ElementId siteOrBuilding, PostalAddress address);

private:
    PostalAddress siteAddress_, buildingAddress_;
    std::map<ElementId, PostalAddress> furtherAddresses_;
};
