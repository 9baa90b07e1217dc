/*
 * Keeps the general data of a project in one element. The constructor creates the parameters that
 * users see, with empty texts, while the addresses of imported files are separate fields. Each
 * address setter calls change() before it writes.
 */
#include "host/document/model/ProjectInfo.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/BuiltInParameters.h"

ProjectInfo::~ProjectInfo() = default;

ProjectInfo::ProjectInfo() {
    setCategoryId(OST_ProjectInformation);
    for (ElementId id : {PROJECT_NAME, PROJECT_SITE_NAME, PROJECT_BUILDING_NAME, PROJECT_ADDRESS, PROJECT_POSTAL_CODE,
                         IFC_PROJECT_GUID, IFC_BUILDING_GUID, IFC_SITE_GUID})
        (void)addParamAString(id, {});    // can't fail: these are built-in texts that a new element doesn't have yet
}

// If there are several, the first one counts.
ProjectInfo* ProjectInfo::getProjectInfo(const ADocument& document) {
    const std::vector<ProjectInfo*> all = document.getElements<ProjectInfo>();
    return all.empty() ? nullptr : all.front();
}

void ProjectInfo::setSiteAddress(PostalAddress address) {
    change();
    siteAddress_ = std::move(address);
}

void ProjectInfo::setBuildingAddress(PostalAddress address) {
    change();
    buildingAddress_ = std::move(address);
}

// Returns a copy, which is empty for an id without an address. The lookup adds no entry to the
// map.
PostalAddress ProjectInfo::getAddressOf(ElementId siteOrBuilding) const {
    const auto address = furtherAddresses_.find(siteOrBuilding);
    return address == furtherAddresses_.end() ? PostalAddress() : address->second;
}

void ProjectInfo::setAddressOf(ElementId siteOrBuilding, PostalAddress address) {
    change();
    furtherAddresses_[siteOrBuilding] = std::move(address);
}
