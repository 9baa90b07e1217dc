#include "app/exporter/Buildings.h"

#include <algorithm>

#include "IFCKeptParameters.h"
#include "IFCMeasureValue.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementNames.h"
#include "app/exporter/PostalAddresses.h"
#include "app/exporter/ProjectWriter.h"
#include "host/document/model/Groups.h"
#include "host/document/model/ProjectInfo.h"

FurtherBuildings::FurtherBuildings(const ADocument& document, ExporterIFC& session) : document_(document), session_(session) {
    IFCFileOwner& file = session.getFileOwner();
    std::vector<Group*> groups = document.getElements<Group>();
    std::erase_if(groups, [](const Group* group) { return getText(*group, IFCKept::ExportAs).compareNoCase("IfcBuilding") != 0; });
    std::ranges::stable_sort(groups, {}, [](const Group* group) { return group->getName(); });    // an import makes them in any order
    const ProjectInfo* const project = ProjectInfo::getProjectInfo(document);
    for (const Group* const group : groups) {
        const IFCAnyHandle placement = file.createLocalPlacement(session.getSite().get("ObjectPlacement"), file.createAxis2Placement3D());
        const IFCAnyHandle building =
            file.createBuilding(ExporterIFC::getIFCGUIDAsLabel(&document, group), session.getOwnerHistoryHndForAPI(), getElementName(*group),
                                getElementDescription(*group), getObjectType(*group), placement, {}, {}, IFCElementComposition::Element, {}, {}, {});
        writeOwnAttributes(building, *group, session.getLinearScale());
        if (project) writeAddress(file, building, "BuildingAddress", project->getAddressOf(group->getId()));
        buildings_[group->getId()] = byId_[building.getString("GlobalId")] = building;
    }
    byId_.try_emplace(session.getBuilding().getString("GlobalId"), session.getBuilding());
    std::map<IFCAnyHandle, std::set<IFCAnyHandle>> wholes;
    for (const auto& [group, building] : buildings_) {
        const IFCAnyHandle whole = find(getText(*document.getElement(group), IFCKept::Container));
        wholes[whole.hasValue() ? whole : session.getSite()].insert(building);
    }
    for (const auto& [whole, parts] : wholes) relateParts(session, whole, parts);
}

IFCAnyHandle FurtherBuildings::find(const AString& globalId) const {
    const auto building = byId_.find(globalId);
    return building == byId_.end() ? IFCAnyHandle() : building->second;
}

static std::set<IFCAnyHandle> takeOut(std::set<IFCAnyHandle>& from, const std::set<IFCAnyHandle>& wanted) {
    std::set<IFCAnyHandle> taken;
    for (const IFCAnyHandle& each : wanted)
        if (from.erase(each)) taken.insert(each);
    return taken;
}

void FurtherBuildings::takeTheirs(const std::map<ElementId, IFCAnyHandle>& written, std::set<IFCAnyHandle>& parts, std::set<IFCAnyHandle>& contents) const {
    const auto storeys = session_.getBuildingStoreysForAPI();
    for (const auto& [group, building] : buildings_) {
        std::set<IFCAnyHandle> members;
        for (const ElementId id : document_.getElementAs<Group>(group)->getMemberIds()) {
            if (const auto storey = storeys.find(id); storey != storeys.end()) {
                members.insert(storey->second->storey);
                storey->second->storey.get("ObjectPlacement").set("PlacementRelTo", building.get("ObjectPlacement"));
            } else if (const auto product = written.find(id); product != written.end()) {
                members.insert(product->second);
            }
        }
        relateParts(session_, building, takeOut(parts, members));
        relateContents(session_, building, takeOut(contents, members));
    }
}
