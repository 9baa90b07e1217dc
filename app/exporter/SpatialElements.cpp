#include "app/exporter/SpatialElements.h"

#include <set>

#include "ExporterIFCUtils.h"
#include "IFCAggregate.h"
#include "IFCExportBodyParams.h"
#include "IFCKeptParameters.h"
#include "IFCProductWrapper.h"
#include "IFCTmpTrfSetter.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementTexts.h"
#include "app/exporter/ProjectWriter.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/ProjectInfo.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"

IFCAnyHandle findRepresentedSpatialElement(const Output& output, const Element& element, const ElementClass& kind) {
    ExporterIFC& session = output.session;
    if (const IFCAnyHandle spatial = output.spatialGroups.findRepresentedBy(element); spatial.hasValue())
        return spatial;
    if (dynamic_cast<const SiteSurface*>(&element)) return session.getSite();
    if (kind.name.compareNoCase("IfcBuildingStorey") == 0)
        if (const IFCLevelInfo* const storey = session.getBuildingStoreyForWrite(element.findLevelId()))
            return storey->storey;
    const AString id = getText(element, IFC_GUID);
    const ProjectInfo* const info = id.empty() ? nullptr : ProjectInfo::getProjectInfo(output.document);
    if (info && id == getText(*info, IFC_SITE_GUID)) return session.getSite();
    if (info && id == getText(*info, IFC_BUILDING_GUID)) return session.getBuilding();
    return {};
}

// Gives the site the description and type of its first piece of terrain, and also its name if a user has renamed the
// terrain, or if the project has no name for the site.
static void describeSite(const IFCAnyHandle& site, const Element& ground) {
    const ProjectInfo* const info = ProjectInfo::getProjectInfo(*ground.getDocument());
    const bool isNamed = info && !getText(*info, PROJECT_SITE_NAME).empty(),
               isRenamed = !getText(ground, IFCKept::NameOverride).empty();
    if (isRenamed || (!isNamed && !ground.getName().empty()))
        site.set("Name", ExporterIFCUtils::getProductNames(&ground).name);
    for (const auto& [parameter, attribute] :
         {std::pair(IFCKept::Description, "Description"), std::pair(IFCKept::ObjectType, "ObjectType")})
        if (const AString text = getText(ground, parameter); !text.empty()) site.set(attribute, text);
}

static bool addGround(ExporterIFC& session, const IFCAnyHandle& site, const Element& element, bool isFirst) {
    const IFCAnyHandle siteOfProject = session.getSite();
    session.setSite(site);
    session.pushExportState(&element, element.getGRep());
    const Err err = ExporterIFCUtils::exportSiteSurfaceElement(session, &element,
                                                               IFCAPIProductWrapper::create(&session, false).get());
    session.popExportState();
    session.setSite(siteOfProject);
    const bool isDrawn = addDrawings(session, element, site);
    if (!err && isFirst && site == siteOfProject) describeSite(site, element);
    return !err || isDrawn;
}

static bool addBody(ExporterIFC& session, const IFCAnyHandle& spatial, const Element& element) {
    // A building is placed at the document's origin, and a storey at its elevation.
    double height = 0;
    for (const auto& [level, storey] : session.getBuildingStoreysForAPI())
        if (storey->storey == spatial) height = storey->elevation;
    IFCExportBodyParams measures;
    const auto frame = IFCAPITmpTrfSetter::create();
    frame->initialize(session, Trf::translation({0, 0, -height}));
    const IFCAnyHandle body =
        ExporterIFCUtils::createBodyRepresentation(session, &element, element.getGRep(), &measures);
    if (body.hasValue()) addRepresentation(session, spatial, body);
    return addDrawings(session, element, spatial) || body.hasValue();
}

bool addShapeTo(Output& output, const IFCAnyHandle& spatial, const Element& element) {
    std::vector<const Element*>& shapes = output.shapesOf[spatial];
    // The piece of terrain with the site's GlobalId comes first. Users see it as the site.
    const bool isFirst = shapes.empty() || getText(element, IFC_GUID) == spatial.getString("GlobalId");
    shapes.insert(isFirst ? shapes.begin() : shapes.end(), &element);
    return spatial.isType(IFCEntityType::IfcSite) ? addGround(output.session, spatial, element, isFirst)
                                                  : addBody(output.session, spatial, element);
}

static void writeDescribedSets(Output& output, const Element& element, const IFCAnyHandle& spatial) {
    if (!output.session.getSchema().hasDrawings) return;    // in IFC2x2, the only set would hold a layer and a colour
    const auto wrapper = IFCAPIProductWrapper::create(&output.session, false);
    wrapper->addSite(spatial);
    output.elementProperties.writeDescribedSets(element, *wrapper);
}

// Writes the properties of sites, buildings and storeys. Users see levels and the elements that show a site or
// building, so their properties take precedence over those of the project's location and information.
void describeSpatialElements(Output& output) {
    const ADocument& document = output.document;
    ExporterIFC& session = output.session;
    for (const auto& [level, storey] : session.getBuildingStoreysForAPI()) {
        std::vector<const Element*>& elements = output.shapesOf[storey->storey];
        if (const Element* const element = document.getElement(level)) elements.insert(elements.begin(), element);
    }
    if (const GeoLocation* const location = GeoLocation::getActiveLocation(document))
        output.shapesOf[session.getSite()].push_back(location);
    const ProjectInfo* const info = ProjectInfo::getProjectInfo(document);
    if (info) output.shapesOf[session.getBuilding()].push_back(info);
    if (info) writeDescribedSets(output, *info, session.getBuilding());
    for (const auto& [group, spatial] : output.spatialGroups.getAll()) {
        output.shapesOf[spatial].push_back(document.getElement(group));
        writeDescribedSets(output, *document.getElement(group), spatial);
    }
    if (info) output.properties.add(*info, session.getProject());
    for (const auto& [spatial, elements] : output.shapesOf) output.properties.add(elements, spatial);
}

namespace {

using Members = std::map<IFCAnyHandle, std::set<IFCAnyHandle>>;    // by site, building or storey

// Finds what contains a product: its storey or, if it has none, the site or building that contained it in its file. All
// others are in the building.
class ContainersOfProducts {
public:
    explicit ContainersOfProducts(const Output& output) : output_(output) {
        for (const auto& [id, product] : output.products) {
            const Element* const element = output.document.getElement(id);
            const AString containerClass = element ? findContainerInFile(*element) : AString();
            const IFCAnyHandle container =
                containerClass == AString("IfcSite") ? output.session.getSite() : output.session.getBuilding();
            if (!containerClass.empty()) containersInFile_.try_emplace(product, container);
            const IFCAnyHandle further = output.spatialGroups.findContaining(id);
            if (further.hasValue()) furtherBuildings_.try_emplace(product, further);
        }
    }

    // Leaves out products that were rolled back, and parts, which have no container of their own.
    void add(const std::set<IFCAnyHandle>& products, const IFCAnyHandle& defaultContainer, Members& members) const {
        for (const IFCAnyHandle& product : products)
            if (product.isValidType(IFCEntityType::IfcRoot) && !output_.assemblyOf.contains(product))
                members[find(product, defaultContainer)].insert(product);
    }

private:
    IFCAnyHandle find(const IFCAnyHandle& product, const IFCAnyHandle& defaultContainer) const {
        const auto inFile = containersInFile_.find(product), further = furtherBuildings_.find(product);
        const IFCAnyHandle& container = inFile == containersInFile_.end() ? defaultContainer : inFile->second;
        const bool isOnStorey = container != output_.session.getSite() && container != output_.session.getBuilding();
        return isOnStorey || further == furtherBuildings_.end() ? container : further->second;
    }

    const Output& output_;
    std::map<IFCAnyHandle, IFCAnyHandle> containersInFile_, furtherBuildings_;    // by product
};

// Relates the parts of a group to their own storeys. Users may group elements of several storeys, but the group is on
// one.
void relateGroupPartsToStoreys(const Output& output) {
    ExporterIFC& session = output.session;
    if (!session.getSchema().has2x3Conventions) return;
    Members grouped;
    for (const auto& [id, product] : output.products) {
        const auto whole = output.assemblyOf.find(product);
        const ElementId level = output.document.getElement(id)->findLevelId();
        if (whole == output.assemblyOf.end() || level == output.document.getElement(whole->second)->findLevelId())
            continue;
        const IFCLevelInfo* const storey = session.getBuildingStoreyForWrite(level);
        // New groups have no level, but most are in the storey of their first member.
        const IFCAnyHandle& group = output.products.at(whole->second);
        if (output.rooms.contains(group)) continue;    // the parts belong to the group's room instead
        const bool isWithGroup =
            storey && storey->relatedElements.contains(group) && !output.assemblyOf.contains(group);
        if (storey && !isWithGroup) grouped[storey->storey].insert(product);
    }
    for (const auto& [storey, products] : grouped) {
        const IFCAnyHandle relation = session.getFileOwner().createInstance("IfcRelReferencedInSpatialStructure");
        relation.set("GlobalId", ExporterIFCUtils::createGUID(storey, "grouped"));
        relation.set("OwnerHistory", session.getOwnerHistoryHndForAPI());
        relation.set("RelatedElements", products);
        relation.set("RelatingStructure", storey);
    }
}

}    // namespace

void relateProductsToContainers(Output& output) {
    ExporterIFC& session = output.session;
    const IFCAnyHandle building = session.getBuilding();
    const ContainersOfProducts containers(output);
    Members parts, contents;
    for (const auto& [level, info] : session.getBuildingStoreysForAPI()) {
        IFCAnyHandle storey = info->storey;
        containers.add(info->relatedElements, storey, contents);
        // The import makes up a level for elements that were in no storey. This level is only written if other elements
        // have been added to it. Rooms alone aren't enough.
        const bool isMadeUp =
            !contents.contains(storey) && !getText(*output.document.getElement(level), IFCKept::Container).empty();
        containers.add(info->relatedProducts, isMadeUp ? building : storey, parts);
        if (isMadeUp) {
            storey.Delete();
            session.removeBuildingStorey(level);
            continue;
        }
        const IFCAnyHandle further = output.spatialGroups.findContaining(level);
        if (further.hasValue()) storey.get("ObjectPlacement").set("PlacementRelTo", further.get("ObjectPlacement"));
        parts[further.hasValue() ? further : building].insert(storey);
    }
    containers.add(session.getRelatedProductsForAPI(), building, parts);
    containers.add(session.getRelatedElementsForAPI(), building, contents);
    for (const auto& [spatial, members] : parts) relateParts(session, spatial, members);
    for (const auto& [spatial, members] : contents) relateContents(session, spatial, members);
    relateGroupPartsToStoreys(output);
}
