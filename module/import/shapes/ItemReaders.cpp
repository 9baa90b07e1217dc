#include "module/import/shapes/ItemReaders.h"

#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/EntityRows.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

// The first matching row applies.
// clang-format off
constexpr ItemRow kItems[] = {
    // kind                                        reader, canBecomeInstance
    {IFCEntityType::IfcFacetedBrep,                &processIFCFacetedBrep},
    {IFCEntityType::IfcFacetedBrepWithVoids,       &processIFCFacetedBrep},
    {IFCEntityType::IfcFaceBasedSurfaceModel,      &processIFCFaceBasedSurfaceModel},
    {IFCEntityType::IfcShellBasedSurfaceModel,     &processIFCShellBasedSurfaceModel},
    {IFCEntityType::IfcMappedItem,                 &processIFCMappedItem, true},
    {IFCEntityType::IfcExtrudedAreaSolid,          &processIFCExtrudedAreaSolid},
    {IFCEntityType::IfcRevolvedAreaSolid,          &processIFCRevolvedAreaSolid},
    {IFCEntityType::IfcSurfaceCurveSweptAreaSolid, &processIFCSurfaceCurveSweptAreaSolid},
    {IFCEntityType::IfcCsgPrimitive3D,             &processIFCCsgPrimitive},
    {IFCEntityType::IfcCsgSolid,                   &readCsgSolid},
    {IFCEntityType::IfcBooleanResult,              &processIFCBooleanClippingResult},
    {IFCEntityType::IfcGeometricSet,               &processIFCGeometricSet},
    {IFCEntityType::IfcCurveBoundedPlane,          &processIFCCurveBoundedPlane},
    {IFCEntityType::IfcSurfaceOfLinearExtrusion,   &processIFCSurfaceOfLinearExtrusion},
    {IFCEntityType::IfcBoundedCurve,               &readCurveItem},
    {IFCEntityType::IfcConic,                      &readCurveItem},
    {IFCEntityType::IfcOffsetCurve2D,              &readCurveItem},
    {IFCEntityType::IfcOffsetCurve3D,              &readCurveItem},
    {IFCEntityType::IfcCartesianPoint,             &readPointItem},
    {IFCEntityType::IfcAnnotationFillArea,         &processIFCAnnotationFillArea},
    {IFCEntityType::IfcTextLiteral,                &processIFCTextLiteral},
};
// clang-format on

}    // namespace

const ItemRow* findItemRow(const IFCAnyHandle& item) { return findRow(kItems, item); }

Err readCurveItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    auto* const curves = dynamic_cast<IFCImportCurveData*>(target.record);
    auto* const site = dynamic_cast<IFCImportSiteData*>(target.record);
    auto* const drawing = dynamic_cast<IFCImportCurveFillTextData*>(target.record);
    if (!curves && !site && !drawing && !target.group) return kNotImported;

    CurveLoop loop(true);
    if (Err err = processIFCCurve(item, loop, session)) return err;
    if (curves) {
        curves->loop = std::move(loop);
    } else if (site) {
        site->loops.push_back(std::move(loop));
    } else if (drawing) {
        drawing->curves.push_back(std::move(loop));
    } else {
        while (!loop.isEmpty()) target.group->attachSubNode(loop.removeCurveFromLoop(0));
    }
    return 0;
}
