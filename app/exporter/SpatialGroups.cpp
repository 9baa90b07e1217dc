#include "app/exporter/SpatialGroups.h"

#include <algorithm>
#include <sstream>

#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementParameters.h"
#include "app/exporter/PostalAddresses.h"
#include "app/exporter/ProjectWriter.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Groups.h"
#include "host/document/model/ProjectInfo.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/spaces/SpaceIndex.h"
#include "host/elements/terrain/SiteSurface.h"

static bool isSite(const Element& group) { return getText(group, IFCKept::ExportAs).compareNoCase("IfcSite") == 0; }
static bool isBuilding(const Element& group) {
    return getText(group, IFCKept::ExportAs).compareNoCase("IfcBuilding") == 0;
}

// Returns a site's latitude or longitude, which is stored as a text such as "48 24 0 0": degrees, minutes, seconds, and
// millionths of a second, which older schemas lack.
static std::vector<int> readAngle(const Element& site, const char* attribute, const ExporterIFC& session) {
    std::istringstream text(getText(site, AString(IFCKept::Attribute) + AString(attribute)).toUtf8());
    std::vector<int> angle;
    for (int part; text >> part;) angle.push_back(part);
    if (!session.getSchema().has2x3Conventions && angle.size() > 3) angle.resize(3);
    return angle;
}

SpatialGroups::SpatialGroups(const ADocument& document, ExporterIFC& session) : document_(document), session_(session) {
    std::vector<Group*> groups = document.getElements<Group>();
    std::erase_if(groups, [](const Group* group) { return !isSite(*group) && !isBuilding(*group); });
    std::ranges::stable_sort(groups, {}, [](const Group* group) {
        return std::pair(isBuilding(*group), group->getName());
    });    // imports create groups in any order
    for (const Group* const group : groups)
        for (const ElementId member : group->getMemberIds()) groupOf_.emplace(member, group->getId());
    // Elements are only assigned to storeys of their own building. If an imported file seems to repeat the project,
    // such as a newer version, it counts as another building here.
    for (const Level* const level : document.getElements<Level>())
        if (IFCLevelInfo* const storey = session.getBuildingStoreyForWrite(level->getId()))
            storey->building = SpaceIndex::getFor(document).findBuilding(level->getId());
    Parts parts;
    for (const Group* const group : groups) write(group->getId(), parts);
    for (const auto& [whole, members] : parts) relateParts(session, whole, members);
}

IFCAnyHandle SpatialGroups::write(ElementId id, Parts& parts) {
    if (const auto known = sitesAndBuildings_.find(id); known != sitesAndBuildings_.end()) return known->second;
    sitesAndBuildings_[id];    // ends the recursion if groups should ever contain each other
    const Element& group = *document_.getElement(id);
    const auto outerGroup = groupOf_.find(id);
    IFCAnyHandle whole = outerGroup == groupOf_.end() ? IFCAnyHandle() : write(outerGroup->second, parts);
    if (!whole.hasValue()) {
        const bool isInBuilding = !getText(group, IFCKept::Container).empty();
        const IFCAnyHandle container = isInBuilding ? session_.getBuilding() : session_.getSite();
        whole = isSite(group) ? session_.getProject() : container;
    }
    const IFCAnyHandle siteOrBuilding = sitesAndBuildings_[id] = create(group, whole);
    parts[whole].insert(siteOrBuilding);
    return siteOrBuilding;
}

IFCAnyHandle SpatialGroups::create(const Element& group, const IFCAnyHandle& container) const {
    IFCFileOwner& file = session_.getFileOwner();
    const IFCLabel id = ExporterIFC::getIFCGUIDAsLabel(&document_, &group);
    const IFCAnyHandle history = session_.getOwnerHistoryHndForAPI();
    const IFCProductNames names = ExporterIFCUtils::getProductNames(&group);
    const ProjectInfo* const projectInfo = ProjectInfo::getProjectInfo(document_);
    IFCAnyHandle siteOrBuilding;
    if (isSite(group)) {
        // The document's coordinates are relative to the project's site, so other sites get the same placement.
        const IFCAnyHandle placement =
            file.createLocalPlacement({}, session_.getSite().get("ObjectPlacement").get("RelativePlacement"));
        siteOrBuilding = file.createSite(id, history, names.name, names.description, names.objectType, placement, {},
                                         {}, IFCElementComposition::Element, readAngle(group, "RefLatitude", session_),
                                         readAngle(group, "RefLongitude", session_), {}, {}, {});
    } else {
        const IFCAnyHandle site = container.isType(IFCEntityType::IfcSite) ? container : session_.getSite();
        const IFCAnyHandle placement =
            file.createLocalPlacement(site.get("ObjectPlacement"), file.createAxis2Placement3D());
        siteOrBuilding = file.createBuilding(id, history, names.name, names.description, names.objectType, placement,
                                             {}, {}, IFCElementComposition::Element, {}, {}, {});
    }
    writeOwnAttributes(siteOrBuilding, group, session_.getLinearScale());
    if (projectInfo)
        writeAddress(file, siteOrBuilding, isSite(group) ? "SiteAddress" : "BuildingAddress",
                     projectInfo->getAddressOf(group.getId()));
    return siteOrBuilding;
}

IFCAnyHandle SpatialGroups::findRepresentedBy(const Element& element) const {
    const auto outerGroup = groupOf_.find(element.getId());
    if (outerGroup == groupOf_.end() || sitesAndBuildings_.contains(element.getId())) return {};
    const Element& group = *document_.getElement(outerGroup->second);
    const bool isTerrain = isSite(group) && dynamic_cast<const SiteSurface*>(&element);
    const AString id = getText(element, IFC_GUID);    // an import gives the shape the id of its site or building
    return isTerrain || (!id.empty() && id == getText(group, IFC_GUID)) ? sitesAndBuildings_.at(group.getId())
                                                                        : IFCAnyHandle();
}

IFCAnyHandle SpatialGroups::findContaining(ElementId id) const {
    const auto group = groupOf_.find(id);
    return group == groupOf_.end() ? IFCAnyHandle() : sitesAndBuildings_.at(group->second);
}
