// Writes curtain walls, curtain systems and glazed roofs, normally as assemblies of panels and mullions.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/CurtainElements.h"
#include "host/elements/shells/Slabs.h"
#include "module/common/GlobalId.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/products/FamilyInstances.h"
#include "module/export/products/Fillings.h"
#include "module/export/session/ElementScope.h"
#include "module/toolkit/PublicCall.h"

namespace {

// Returns the panels and mullions of all grids, in the order of their ids.
std::set<ElementId> getCurtainParts(const HostObj& host) {
    std::set<ElementId> parts;
    for (int i = 0; i < host.numCGDrivers(); ++i) {
        const CurtainGrid& grid = *host.getCurtainGrid(i);
        parts.insert(grid.getAllPanelIds().begin(), grid.getAllPanelIds().end());
        for (const ElementId id : grid.getAllGridLineIds())
            if (const auto* const line = host.getDocument()->getElementAs<CurtainGridLine>(id))
                parts.insert(line->getMullionIds().begin(), line->getMullionIds().end());
    }
    return parts;
}

std::vector<const Element*> findVisibleParts(const HostObj& host) {
    std::vector<const Element*> visibleParts;
    for (const ElementId id : getCurtainParts(host))
        if (const Element* const part = host.getDocument()->getElement(id); part && part->getGRep())
            visibleParts.push_back(part);
    return visibleParts;
}

// --- each part as an element -----------------------------------------------------------------------------------------

// Returns the class for the panel's category. In IFC2x2 files, plates and members become proxies.
IFCExportClass getClassOfPanel(const ExportSession& session, const FamilyInstance& panel) {
    using enum IFCExportType;
    const CategoryExportType category = getExportTypeFromCategoryId(panel.getCategoryId());
    const bool isPlateOrMember = category.type == None || category.type == IfcMember || category.type == IfcPlate;
    if (!session.getSchema().usesIfcMember)
        return {isPlateOrMember ? IfcBuildingElementProxy : category.type, category.predefinedType};
    return category.type == None ? IFCExportClass{IfcPlate, "CURTAIN_PANEL"}
                                 : IFCExportClass{category.type, category.predefinedType};
}

void exportMullion(ExporterIFC& exporterIFC, const Element& mullion, IFCProductWrapper& wrapper) {
    ExportSession& session = exporterIFC.getSession();
    IFCFileOwner& file = session.getFileOwner();
    const IFCPlacementSetter setter(session, mullion);
    IFCExportBodyParams measures(setter.getPlacement());
    const IFCAnyHandle body = exportBodyFromGNodes(
        session, mullion, getSolidsAndMeshesFromGRep(*mullion.getGRep(), session.getCurrentExporter()),
        {.tryExtrusion = session.getSchema().canExtrudeAll, .kind = IFCExportType::IfcMember}, &measures);
    if (!body.hasValue()) return;
    IFCProductNames names = ExporterIFCUtils::getProductNames(&mullion);
    if (!session.getSchema().usesIfcMember && !names.name.hasValue()) names.name = "Mullion";    // proxies need a name
    const IFCAnyHandle element =
        file.createInstance(session.getSchema().usesIfcMember ? "IfcMember" : "IfcBuildingElementProxy");
    file.createBuildingElementComponent(element, getIFCGUID(mullion), session.getOwnerHistoryHnd(), names.name,
                                        names.description, names.objectType, measures.getLocalPlacement(),
                                        file.createProductDefinitionShape({}, {}, {body}), names.tag);
    if (!session.getSchema().usesIfcMember) element.setEnum("CompositionType", "ELEMENT");
    wrapper.addElement(element, setter.getLevelInfo(), &measures, true);
    session.relations.addHostIdToList(mullion.getId(), setter.getLevelId(), element);
    IFCTypeInfo typeInfo;
    typeInfo.setMeasures(measures);
    ExporterIFCUtils::createBeamColumnBaseQuantities(exporterIFC, element, &mullion, typeInfo);
}

void exportCurtainParts(ExporterIFC& exporterIFC, std::span<const Element* const> parts, IFCProductWrapper& wrapper) {
    ExportSession& session = exporterIFC.getSession();
    for (const Element* part : parts) {
        const ElementScope scope(session, *part, part->getGRep());
        // A panel without a shape is left out.
        if (const auto* const panel = dynamic_cast<const FamilyInstance*>(part))
            (void)exportFamilyInstanceAsMappedItem(exporterIFC, *panel, getClassOfPanel(session, *panel), wrapper);
        else exportMullion(exporterIFC, *part, wrapper);
    }
}

// --- all parts as one body -------------------------------------------------------------------------------------------

IFCAnyHandle exportCurtainWallAsBrep(ExportSession& session, const HostObj& host, std::span<const Element* const> parts,
                                     IFCExportBodyParams& measures) {
    ElementShape wholeShape;
    for (const Element* part : parts) {
        ElementShape partShape = getSolidsAndMeshesFromGRep(*part->getGRep(), session.getCurrentExporter());
        std::ranges::move(partShape.solids, std::back_inserter(wholeShape.solids));
        std::ranges::move(partShape.meshes, std::back_inserter(wholeShape.meshes));
    }
    const IFCAnyHandle body = exportBodyFromGNodes(session, host, wholeShape, {.tryExtrusion = false}, &measures);
    return body.hasValue() ? session.getFileOwner().createProductDefinitionShape({}, {}, {body}) : IFCAnyHandle();
}

IFCAnyHandle createAssembly(ExportSession& session, const HostObj& host, const IFCAnyHandle& placement,
                            const IFCAnyHandle& shape) {
    IFCFileOwner& file = session.getFileOwner();
    const IFCProductNames names = ExporterIFCUtils::getProductNames(&host);
    const IFCAnyHandle history = session.getOwnerHistoryHnd();
    if (dynamic_cast<const RoofBase*>(&host))
        return file.createRoof(getIFCGUID(host), history, names.name, names.description, names.objectType, placement,
                               names.tag, getIFCTypeFromExportTable(session.getCurrentExporter(), host), shape);
    return file.createCurtainWall(getIFCGUID(host), history, names.name, names.description, names.objectType, placement,
                                  names.tag, shape);
}

}    // namespace

// Writes the assembly with its parts. If a panel was replaced by an element that can't be written as a part, such as a
// wall, the assembly gets one body instead.
static Err exportCurtainContainer(ExporterIFC& exporterIFC, const HostObj& host, IFCAPIProductWrapper& wrapper) {
    ExportSession& session = exporterIFC.getSession();
    if (!host.numCGDrivers()) return 1;
    const std::vector<const Element*> parts = findVisibleParts(host);
    IFCTransaction transaction(session.getFileOwner());
    const bool hasSeparateParts = std::ranges::all_of(parts, [](const Element* part) {
        return dynamic_cast<const FamilyInstance*>(part) || dynamic_cast<const MullionBase*>(part);
    });
    IFCProductWrapper partWrapper(session, false);    // only the assembly is related to a storey
    if (hasSeparateParts) exportCurtainParts(exporterIFC, parts, partWrapper);

    const IFCPlacementSetter setter(session, host);
    IFCExportBodyParams measures(setter.getPlacement());
    const IFCAnyHandle shape =
        hasSeparateParts ? IFCAnyHandle() : exportCurtainWallAsBrep(session, host, parts, measures);
    if (!hasSeparateParts && !shape.hasValue()) return 1;
    const IFCAnyHandle assembly = createAssembly(session, host, measures.getLocalPlacement(), shape);
    if (!partWrapper.getElements().empty()) relateAggregates(session, assembly, partWrapper.getElements());
    for (const IFCAnyHandle& writtenPart : partWrapper.getElements())
        makePlacementRelativeTo(session.getFileOwner(), assembly, writtenPart);
    transaction.commit();
    IFCAPIProductWrapper childWrapper(&wrapper);
    childWrapper.addElement(assembly, setter.getLevelInfo(), &measures, true);
    ExporterIFCUtils::createCurtainWallPropertySet(exporterIFC, &host, &childWrapper);
    session.relations.addHostIdToList(host.getId(), kNoElement, assembly);
    return 0;
}

Err ExporterIFCUtils::exportCurtainElement(ExporterIFC& exporterIFC, const HostObj* element,
                                           IFCAPIProductWrapper* wrapper) {
    requireArgument(element, "element");
    requireArgument(wrapper, "pWrapper");
    return exportCurtainContainer(exporterIFC, *element, *wrapper);
}

std::set<ElementId> ExporterIFCUtils::getLegacyCurtainSubElements(const Element* element) {
    requireArgument(element, "element");
    const auto* const host = dynamic_cast<const HostObj*>(element);
    if (!dynamic_cast<const CurtainElement*>(element) && !(host && host->numCGDrivers()))
        throw InvalidOperationException(FunctionId::here(), "Not a valid curtain element.");
    return getCurtainParts(*host);
}
