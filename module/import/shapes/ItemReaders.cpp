#include "module/import/shapes/ItemReaders.h"

#include "host/document/display/GGroup.h"
#include "module/common/EntityRows.h"
#include "host/base/Err.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

// The first row that fits decides.
constexpr ItemRow kItems[] = {
    // kind                                        reader
    {IFCEntityType::IfcFacetedBrep,                &readFacetedBrep},
    {IFCEntityType::IfcFacetedBrepWithVoids,       &readFacetedBrep},
    {IFCEntityType::IfcFaceBasedSurfaceModel,      &readFaceBasedSurfaceModel},
    {IFCEntityType::IfcShellBasedSurfaceModel,     &readShellBasedSurfaceModel},
    {IFCEntityType::IfcMappedItem,                 &readMappedItem, true},
    {IFCEntityType::IfcExtrudedAreaSolid,          &readExtrudedAreaSolid},
    {IFCEntityType::IfcRevolvedAreaSolid,          &readRevolvedAreaSolid},
    {IFCEntityType::IfcSurfaceCurveSweptAreaSolid, &readSurfaceCurveSweptAreaSolid},
    {IFCEntityType::IfcCsgPrimitive3D,             &readCsgPrimitive},
    {IFCEntityType::IfcCsgSolid,                   &readCsgSolid},
    {IFCEntityType::IfcBooleanResult,              &readBooleanResult},
    {IFCEntityType::IfcGeometricSet,               &readGeometricSet},
    {IFCEntityType::IfcCurveBoundedPlane,          &readCurveBoundedPlane},
    {IFCEntityType::IfcSurfaceOfLinearExtrusion,   &readSurfaceOfLinearExtrusion},
    {IFCEntityType::IfcBoundedCurve,               &readCurveItem},
    {IFCEntityType::IfcConic,                      &readCurveItem},
    {IFCEntityType::IfcCartesianPoint,             &readPointItem},
    {IFCEntityType::IfcAnnotationFillArea,         &readAnnotationFillArea},
    {IFCEntityType::IfcTextLiteral,                &readTextLiteral},
};

}  // namespace

const ItemRow* findItemRow(const IFCAnyHandle& item) { return findRow(kItems, item); }

Err readCurveItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    IFCImportCurveData* const record = target.record ? target.record->asIFCImportCurveData() : nullptr;
    IFCImportSiteData* const site = target.record ? target.record->asIFCImportSiteData() : nullptr;
    IFCImportCurveFillTextData* const drawing = target.record ? target.record->asIFCImportCurveFillTextData() : nullptr;
    if (!record && !site && !drawing && !target.group) return kNotImported;

    CurveLoop loop(!record || !record->getCloseFlag());
    if (Err err = readCurve(item, loop, session)) return err;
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
