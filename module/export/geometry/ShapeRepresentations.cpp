#include "module/export/geometry/ShapeRepresentations.h"

#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/ADocument.h"
#include "host/geometry/curves/CurveLoop.h"
#include "module/common/ElementCategories.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/ExtrudedSolids.h"

void createOrExtendShapeRepresentation(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& context, const IFCLabel& identifier, const IFCLabel& type,
                                       const std::set<IFCAnyHandle>& items, IFCAnyHandleOwner& representation) {
    if (representation.ptr().hasValue()) return addItemsToShapeRepresentation(representation.ptr(), items);
    representation.acquire(session.getFileOwner().createShapeRepresentation(context, identifier, type, items));
    registerShapeForPresentationLayer(session, element, category, representation.ptr());
}

void createShapeRepresentation(ExportSession& session, const Element& element, ElementId category, ShapeKind kind,
                               const IFCAnyHandle& context, const std::set<IFCAnyHandle>& items, IFCAnyHandleOwner& representation) {
    static constexpr struct { const char *identifier, *type; } kinds[] = {
        /* FootPrint        */ {"FootPrint",  "Curve2D"},
        /* Facetation       */ {"Facetation", "SurfaceModel"},
        /* SurfaceModel     */ {"Body",       "SurfaceModel"},
        /* SweptSolid       */ {"Body",       "SweptSolid"},
        /* Clipping         */ {"Body",       "Clipping"},
        /* Brep             */ {"Body",       "Brep"},
        /* MappedBody       */ {"Body",       "MappedRepresentation"},
        /* MappedAnnotation */ {"Annotation", "MappedRepresentation"},
    };
    const auto& [identifier, type] = kinds[static_cast<int>(kind)];
    createOrExtendShapeRepresentation(session, element, category, context, identifier, type, items, representation);
}

void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation) {
    const ExportLayerTable* const table = session.getCurrentExporter().layerTable;
    if (!table || !element.getDocument()) return;
    const CategoryNames names = getCategoryAndSubCategoryNames(*element.getDocument(), category);
    ExportLayerInfo row;
    table->lookup(names.category, names.subcategory, getSpecialNumberForElement(element, names.mainId), row);
    if (row.getIFCClass().empty()) return;
    session.presentationLayers[row.getIFCClass()].insert(representation);
}

Err createBodyShapeRepresentation(ExportSession& session, const Element& element, ElementId category,
                                  std::span<const CurveLoop> loops, const Plane& plane, const XYZ& direction, double depth,
                                  IFCAnyHandleOwner& representation, XYZ* base) {
    std::vector<const CurveLoop*> outlines;
    const std::vector<CurveLoop> ordered = putInOrder(loops, plane, direction);
    for (const CurveLoop& loop : ordered) outlines.push_back(&loop);
    IFCAnyHandle solid;
    if (Err err = createExtrudedSolidFromCurveLoop(session, outlines, plane, direction, depth, solid, base)) return err;
    createOrExtendShapeRepresentation(session, element, category, session.get3DContextHandle("Body"), "Body", "SweptSolid",
                                      {solid}, representation);
    return 0;
}

IFCAnyHandle createExtrusionProductDefinitionShape(ExportSession& session, const Element& element, ElementId category,
                                                   std::span<const CurveLoop> loops, const Plane& plane, const XYZ& direction,
                                                   double depth, XYZ* base) {
    IFCAnyHandleOwner body;
    if (createBodyShapeRepresentation(session, element, category, loops, plane, direction, depth, body, base)) return {};
    return session.getFileOwner().createProductDefinitionShape({}, {}, {body.relinquish()});
}
