// Writes the body of a column whose family consists of a single vertical extrusion.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCExportBodyParams.h"
#include "IFCFamilyInstanceExtrusion.h"
#include "IFCTmpTrfSetter.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/geometry/solids/PrismReader.h"
#include "module/export/geometry/DominantMaterial.h"
#include "module/export/geometry/ElementShape.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "module/export/properties/Quantities.h"
#include "module/export/session/ElementScope.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/PublicCall.h"

namespace {

// Returns the family's extrusion. Null if there is none, or if the family also has other sweeps, voids or nested
// components. Imported bodies are ignored.
const ExtrusionElem* findOnlyExtrusion(const Family& family) {
    const ExtrusionElem* extrusion = nullptr;
    for (const ElementId id : family.getContents()) {
        const Element* const element = family.getDocument()->getElement(id);
        const auto* const solid = dynamic_cast<const GenSweep*>(element);
        if (dynamic_cast<const FamilyInstance*>(element) || (solid && extrusion)) return nullptr;
        if (!solid) continue;
        extrusion = dynamic_cast<const ExtrusionElem*>(solid);
        if (!extrusion || solid->isCutting()) return nullptr;
    }
    return extrusion;
}

struct ColumnExtrusion {
    std::vector<CurveLoop> profile;    // in the family's coordinates
    double bottom = 0, top = 0;        // heights in the document, in feet
    ElementId materialId;
};

Err readColumnExtrusion(const ExportSession& session, const FamilyInstance& instance, ColumnExtrusion& column) {
    if (!instance.getOpenings().empty()) return 1;    // the body has holes, such as one for a pipe
    const Family* const family = getShownFamily(&instance);
    const ExtrusionElem* const solid = family ? findOnlyExtrusion(*family) : nullptr;
    const std::shared_ptr<const GRep> solidGraphics = solid ? instance.sharePart(*solid) : nullptr;
    PrismReader prism;
    const XYZ up(0, 0, 1);
    if (!solidGraphics || !solidGraphics->getGeometry() || prism.read(*solidGraphics->getGeometry(), up)) return 1;
    // The ends must be horizontal, because the extrusion is written between two heights.
    for (const int end : {0, 1})
        if (!vecsAreParallel(prism.getEnd(end).getPlane().getNorm(), up)) return 1;
    if (!almostEqual(std::abs(instance.getTrf().z.z), 1) || !instance.getGRep()) return 1;
    // The heights are those of the instance, which may be stretched to reach a level.
    const ElementShape shape = getSolidsAndMeshesFromGRep(*instance.getGRep(), session.getCurrentExporter());
    BBox box;
    if (shape.solids.size() != 1 || shape.solids[0]->computeBBoxes(box)) return 1;
    column = {prism.getProfile(), box.min.z, box.max.z, getCommonMaterialId(shape)};
    return 0;
}

}    // namespace

IFCFamilyInstanceExtrusionExportResults ExporterIFCUtils::exportFamilyInstanceAsExtrusion(
    ExporterIFC& exporterIFC, const FamilyInstance* familyInstance, bool inDocumentCoordinates, const IFCRange* heights,
    IFCExportBodyParams* measures) {
    requireArgument(familyInstance, "familyInstance");
    requireArgument(measures, "extraParams");
    ExportSession& session = exporterIFC.getSession();
    IFCFamilyInstanceExtrusionExportResults results;
    ColumnExtrusion column;
    if (readColumnExtrusion(session, *familyInstance, column)) return results;
    if (heights)
        column.bottom = std::max(column.bottom, heights->getStart()),
        column.top = std::min(column.top, heights->getEnd());
    const double depth = column.top - column.bottom;
    if (depth < kVertexTolerance) return results;

    const Trf placement = familyInstance->getTrf();
    // Placements can't mirror, so the profile of a mirrored instance is mirrored.
    const Trf toBody = inDocumentCoordinates
                           ? placement
                           : Trf({1, 0, 0}, {0, placement.determinant() < 0 ? -1. : 1., 0}, {0, 0, 1}, {});
    for (CurveLoop& loop : column.profile) loop.place(toBody);
    const IFCTmpTrfSetter frame(session, Trf());
    const auto materialScope = overrideMaterial(session, column.materialId);
    const double scale = session.getLinearScale();
    results.extrusion = createBodyShapeRepresentation(session, *familyInstance, column.profile, Plane({0, 0, 1}, {}),
                                                      {0, 0, 1}, depth * scale);
    if (!results.extrusion.hasValue()) return results;
    measures->setScaledSlope(0);
    measures->setScaledLength(depth * scale);
    measureSection(column.profile, scale, *measures);
    results.materialId = column.materialId;
    // The component may be upside down.
    const double componentBottom = placement.z.z > 0 ? column.bottom : column.top;
    results.extraOffset.z =
        inDocumentCoordinates ? column.bottom : (componentBottom - placement.origin.z) * placement.z.z;
    return results;
}
