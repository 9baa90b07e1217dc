#include "module/export/geometry/ShapeRepresentations.h"

#include "IFCLabel.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/ADocument.h"
#include "module/common/ElementCategories.h"
#include "module/common/GeometricEntities.h"
#include "module/export/geometry/ExtrudedSolids.h"

IFCAnyHandle createOrExtendShapeRepresentation(ExportSession& session, const Element& element,
                                               const IFCAnyHandle& context, const IFCLabel& identifier,
                                               const IFCLabel& representationType, const std::set<IFCAnyHandle>& items,
                                               const IFCAnyHandle& existing) {
    if (existing.hasValue()) return addItemsToShapeRepresentation(existing, items), existing;
    const IFCAnyHandle representation =
        session.getFileOwner().createShapeRepresentation(context, identifier, representationType, items);
    registerShapeForPresentationLayer(session, element, element.getCategoryId(), representation);
    return representation;
}

IFCAnyHandle createBodyOfItems(ExportSession& session, const Element& element, const char* representationType,
                               const std::set<IFCAnyHandle>& items, const IFCAnyHandle& existing) {
    return createOrExtendShapeRepresentation(session, element, session.get3DContextHandle("Body"), "Body",
                                             representationType, items, existing);
}

IFCAnyHandle createBodyShapeRepresentation(ExportSession& session, const Element& element,
                                           std::span<const CurveLoop> outlines, const Plane& plane,
                                           const XYZ& direction, double depth, const IFCAnyHandle& existing) {
    const IFCAnyHandle solid = createExtrudedSolid(session, outlines, plane, direction, depth);
    return solid.hasValue() ? createBodyOfItems(session, element, "SweptSolid", {solid}, existing) : IFCAnyHandle();
}

IFCAnyHandle createExtrusionProductDefinitionShape(ExportSession& session, const Element& element,
                                                   std::span<const CurveLoop> outlines, const Plane& plane,
                                                   const XYZ& direction, double depth) {
    const IFCAnyHandle body = createBodyShapeRepresentation(session, element, outlines, plane, direction, depth);
    return body.hasValue() ? session.getFileOwner().createProductDefinitionShape({}, {}, {body}) : IFCAnyHandle();
}

void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation) {
    const ExportLayerTable* const table = session.getCurrentExporter().layerTable;
    if (!table || !element.getDocument()) return;
    const CategoryNames names = getCategoryAndSubCategoryNames(*element.getDocument(), category);
    ExportLayerInfo layerInfo;
    table->lookup(names.category, names.subcategory, getSpecialNumberForElement(element, names.mainId), layerInfo);
    if (layerInfo.getIFCClass().empty()) return;
    session.getPresentationLayerSetMapForWrite()[layerInfo.getIFCClass()].insert(representation);
}
