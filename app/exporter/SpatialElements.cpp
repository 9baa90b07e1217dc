#include "app/exporter/SpatialElements.h"

#include <set>

#include "ExporterIFCUtils.h"
#include "IFCAggregate.h"
#include "IFCExportBodyParams.h"
#include "IFCKeptParameters.h"
#include "IFCProductWrapper.h"
#include "IFCTmpTrfSetter.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementParameters.h"
#include "app/exporter/ProjectWriter.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/ProjectInfo.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"

IFCAnyHandle findRepresentedSpatialElement(const Output& output, const Element& element, const ElementClass& kind) {
    ExporterIFC& session = output.session;
    if (const IFCAnyHandle spatialElement = output.spatialGroups.findRepresentedBy(element); spatialElement.hasValue())
        return spatialElement;
    if (dynamic_cast<const SiteSurface*>(&element)) return session.getSite();
    if (kind.name.compareNoCase("IfcBuildingStorey") == 0)
        if (const IFCLevelInfo* const storey = session.getBuildingStoreyForWrite(element.findLevelId()))
            return storey->storey;
    const AString id = getText(element, IFC_GUID);
    const ProjectInfo* const projectInfo = id.empty() ? nullptr : ProjectInfo::getProjectInfo(output.document);
    if (projectInfo && id == getText(*projectInfo, IFC_SITE_GUID)) return session.getSite();
    if (projectInfo && id == getText(*projectInfo, IFC_BUILDING_GUID)) return session.getBuilding();
    return {};
}

// Gives the site the description and type of its first piece of terrain, and also its name if a user has renamed the
// terrain, or if the project has no name for the site.
static void describeSite(const IFCAnyHandle& site, const Element& terrain) {
    const ProjectInfo* const projectInfo = ProjectInfo::getProjectInfo(*terrain.getDocument());
    const bool hasSiteName = projectInfo && !getText(*projectInfo, PROJECT_SITE_NAME).empty(),
               isTerrainRenamed = !getText(terrain, IFCKept::NameOverride).empty();
    if (isTerrainRenamed || (!hasSiteName && !terrain.getName().empty()))
        site.set("Name", ExporterIFCUtils::getProductNames(&terrain).name);
    for (const auto& [parameter, attribute] :
         {std::pair(IFCKept::Description, "Description"), std::pair(IFCKept::ObjectType, "ObjectType")})
        if (const AString text = getText(terrain, parameter); !text.empty()) site.set(attribute, text);
}

static bool addTerrain(ExporterIFC& session, const IFCAnyHandle& site, const Element& element, bool isFirst) {
    const IFCAnyHandle siteOfProject = session.getSite();
    session.setSite(site);
    session.pushExportState(&element, element.getGRep());
    const Err err = ExporterIFCUtils::exportSiteSurfaceElement(session, &element,
                                                               IFCAPIProductWrapper::create(&session, false).get());
    session.popExportState();
    session.setSite(siteOfProject);
    const bool hasDrawings = addDrawings(session, element, site);
    if (!err && isFirst && site == siteOfProject) describeSite(site, element);
    return !err || hasDrawings;
}

static bool addBody(ExporterIFC& session, const IFCAnyHandle& spatialElement, const Element& element) {
    // A building is placed at the document's origin, and a storey at its elevation.
    double elevation = 0;
    for (const auto& [level, storey] : session.getBuildingStoreysForAPI())
        if (storey->storey == spatialElement) elevation = storey->elevation;
    IFCExportBodyParams measures;
    const auto trfSetter = IFCAPITmpTrfSetter::create();
    trfSetter->initialize(session, Trf::translation({0, 0, -elevation}));
    const IFCAnyHandle body =
        ExporterIFCUtils::createBodyRepresentation(session, &element, element.getGRep(), &measures);
    if (body.hasValue()) addRepresentation(session, spatialElement, body);
    return addDrawings(session, element, spatialElement) || body.hasValue();
}

bool addShapeTo(Output& output, const IFCAnyHandle& spatialElement, const Element& element) {
    std::vector<const Element*>& elements = output.elementsRepresenting[spatialElement];
    // An element with the GlobalId of `spatialElement` comes first, so that its properties take precedence.
    const bool isFirst = elements.empty() || getText(element, IFC_GUID) == spatialElement.getString("GlobalId");
    elements.insert(isFirst ? elements.begin() : elements.end(), &element);
    return spatialElement.isType(IFCEntityType::IfcSite) ? addTerrain(output.session, spatialElement, element, isFirst)
                                                         : addBody(output.session, spatialElement, element);
}

static void writeDescribedSets(Output& output, const Element& element, const IFCAnyHandle& spatialElement) {
    if (!output.session.getSchema().writesDrawings)
        return;    // in IFC2x2, the only set would hold a layer and a colour
    const auto wrapper = IFCAPIProductWrapper::create(&output.session, false);
    wrapper->addSite(spatialElement);
    output.elementProperties.writeDescribedSets(element, *wrapper);
}

// Writes the properties of the project, sites, buildings and storeys. Users see levels and the elements that show a
// site or building, so their properties take precedence over those of the project's location and information.
void writePropertiesOfSpatialElements(Output& output) {
    const ADocument& document = output.document;
    ExporterIFC& session = output.session;
    for (const auto& [level, storey] : session.getBuildingStoreysForAPI()) {
        std::vector<const Element*>& elements = output.elementsRepresenting[storey->storey];
        if (const Element* const element = document.getElement(level)) elements.insert(elements.begin(), element);
    }
    if (const GeoLocation* const location = GeoLocation::getActiveLocation(document))
        output.elementsRepresenting[session.getSite()].push_back(location);
    const ProjectInfo* const projectInfo = ProjectInfo::getProjectInfo(document);
    if (projectInfo) output.elementsRepresenting[session.getBuilding()].push_back(projectInfo);
    if (projectInfo) writeDescribedSets(output, *projectInfo, session.getBuilding());
    for (const auto& [group, spatialElement] : output.spatialGroups.getSitesAndBuildings()) {
        output.elementsRepresenting[spatialElement].push_back(document.getElement(group));
        writeDescribedSets(output, *document.getElement(group), spatialElement);
    }
    if (projectInfo) output.parameterSets.add(*projectInfo, session.getProject());
    for (const auto& [spatialElement, elements] : output.elementsRepresenting)
        output.parameterSets.add(elements, spatialElement);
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
            const AString containerClass = element ? getContainerClassInFile(*element) : AString();
            const IFCAnyHandle container =
                containerClass == AString("IfcSite") ? output.session.getSite() : output.session.getBuilding();
            if (!containerClass.empty()) containersInFile_.try_emplace(product, container);
            const IFCAnyHandle otherSiteOrBuilding = output.spatialGroups.findContaining(id);
            if (otherSiteOrBuilding.hasValue()) otherSitesAndBuildings_.try_emplace(product, otherSiteOrBuilding);
        }
    }

    // Adds each product to the members of its container. Leaves out products that were rolled back, and parts of
    // assemblies, which have no container of their own.
    void add(const std::set<IFCAnyHandle>& products, const IFCAnyHandle& defaultContainer, Members& members) const {
        for (const IFCAnyHandle& product : products)
            if (product.isValidType(IFCEntityType::IfcRoot) && !output_.assemblyOf.contains(product))
                members[findContainer(product, defaultContainer)].insert(product);
    }

private:
    IFCAnyHandle findContainer(const IFCAnyHandle& product, const IFCAnyHandle& defaultContainer) const {
        const auto containerInFile = containersInFile_.find(product),
                   otherSiteOrBuilding = otherSitesAndBuildings_.find(product);
        const IFCAnyHandle& container =
            containerInFile == containersInFile_.end() ? defaultContainer : containerInFile->second;
        const bool isOnStorey = container != output_.session.getSite() && container != output_.session.getBuilding();
        return isOnStorey || otherSiteOrBuilding == otherSitesAndBuildings_.end() ? container
                                                                                  : otherSiteOrBuilding->second;
    }

    const Output& output_;
    std::map<IFCAnyHandle, IFCAnyHandle> containersInFile_, otherSitesAndBuildings_;    // by product
};

// Relates the parts of a group to their own storeys, except to the one that contains the group. Users may group
// elements of several storeys.
void relateGroupPartsToStoreys(const Output& output) {
    ExporterIFC& session = output.session;
    if (!session.getSchema().has2x3Conventions) return;
    Members partsByStorey;
    for (const auto& [id, product] : output.products) {
        const auto whole = output.assemblyOf.find(product);
        const ElementId level = output.document.getElement(id)->findLevelId();
        if (whole == output.assemblyOf.end() || level == output.document.getElement(whole->second)->findLevelId())
            continue;
        const IFCLevelInfo* const storey = session.getBuildingStoreyForWrite(level);
        const IFCAnyHandle& group = output.products.at(whole->second);
        if (output.roomOf.contains(group)) continue;    // the parts belong to the group's room instead
        // A user's group has no level, but is usually written to the storey of its first member. Parts in that storey
        // need no other relation to it.
        const bool isStoreyOfGroup =
            storey && storey->relatedElements.contains(group) && !output.assemblyOf.contains(group);
        if (storey && !isStoreyOfGroup) partsByStorey[storey->storey].insert(product);
    }
    for (const auto& [storey, products] : partsByStorey) {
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
    for (const auto& [level, storeyInfo] : session.getBuildingStoreysForAPI()) {
        IFCAnyHandle storey = storeyInfo->storey;
        containers.add(storeyInfo->relatedElements, storey, contents);
        // The import makes up a level for elements that were in no storey. This level is only written if other elements
        // have been added to it. Rooms alone aren't enough.
        const bool isMadeUp =
            !contents.contains(storey) && !getText(*output.document.getElement(level), IFCKept::Container).empty();
        containers.add(storeyInfo->relatedProducts, isMadeUp ? building : storey, parts);
        if (isMadeUp) {
            storey.Delete();
            session.removeBuildingStorey(level);
            continue;
        }
        const IFCAnyHandle otherSiteOrBuilding = output.spatialGroups.findContaining(level);
        if (otherSiteOrBuilding.hasValue())
            storey.get("ObjectPlacement").set("PlacementRelTo", otherSiteOrBuilding.get("ObjectPlacement"));
        parts[otherSiteOrBuilding.hasValue() ? otherSiteOrBuilding : building].insert(storey);
    }
    containers.add(session.getRelatedProductsForAPI(), building, parts);
    containers.add(session.getRelatedElementsForAPI(), building, contents);
    for (const auto& [spatialElement, members] : parts) relateParts(session, spatialElement, members);
    for (const auto& [spatialElement, members] : contents) relateContents(session, spatialElement, members);
    relateGroupPartsToStoreys(output);
}
