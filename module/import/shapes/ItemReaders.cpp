#include "module/import/shapes/ItemReaders.h"

#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/EntityRows.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

// The first row that fits decides.
constexpr ItemRow kItems[] = {
    // kind                                        reader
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

}  // namespace

const ItemRow* findItemRow(const IFCAnyHandle& item) { return findRow(kItems, item); }

Err readCurveItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    IFCImportCurveData* const record = target.record ? target.record->asIFCImportCurveData() : nullptr;
    IFCImportSiteData* const site = target.record ? target.record->asIFCImportSiteData() : nullptr;
    IFCImportCurveFillTextData* const drawing = target.record ? target.record->asIFCImportCurveFillTextData() : nullptr;
    if (!record && !site && !drawing && !target.group) return kNotImported;

    CurveLoop loop(!record || !record->getCloseFlag());
    if (Err err = processIFCCurve(item, loop, session)) return err;
    if (record) {
        record->setCurveLoop(std::make_unique<CurveLoop>(std::move(loop)));
    } else if (site) {
        site->addCurveLoop(std::move(loop));
    } else if (drawing) {
        drawing->curves.push_back(std::move(loop));
    } else {
        while (!loop.isEmpty()) target.group->attachSubNode(loop.removeCurveFromLoop(0));
    }
    return 0;
}
