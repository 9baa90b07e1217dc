// The shapes of products: representations made of items, and noted for the layer that the element is drawn on.
//
//   IFCAnyHandleOwner body;
//   createShapeRepresentation(session, wall, wall.getCategoryId(), ShapeKind::Brep, context, {brep}, body);
//   return file.createProductDefinitionShape({}, {}, {body.relinquish()});
//
// The category may be another than the element's own, and a subcategory. A transaction is needed.
#pragma once

#include <span>

#include "IFCAnyHandleOwner.h"
#include "module/export/session/ExportSession.h"

class CurveLoop;
class Element;
class Plane;

// Makes a representation when the owner has none, and otherwise adds the items to the one that it has.
void createOrExtendShapeRepresentation(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& context, const IFCLabel& identifier, const IFCLabel& type,
                                       const std::set<IFCAnyHandle>& items, IFCAnyHandleOwner& representation);

// What the representation shows, by what its items are. A facetation is a surface model of the ground.
enum class ShapeKind { FootPrint, Facetation, SurfaceModel, SweptSolid, Clipping, Brep, MappedBody, MappedAnnotation };
void createShapeRepresentation(ExportSession& session, const Element& element, ElementId category, ShapeKind kind,
                               const IFCAnyHandle& context, const std::set<IFCAnyHandle>& items, IFCAnyHandleOwner& representation);

// The table of the export says which layer a category is drawn on. Without a row for it, nothing happens.
void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation);

// One solid, from outlines in a plane; see createExtrudedSolidFromCurveLoop for the depth and the base. Fails when the
// outlines enclose none.
Err createBodyShapeRepresentation(ExportSession& session, const Element& element, ElementId category,
                                  std::span<const CurveLoop> loops, const Plane& plane, const XYZ& direction, double depth,
                                  IFCAnyHandleOwner& representation, XYZ* base = nullptr);
// The same as the whole shape of a product. Empty when there is no solid.
IFCAnyHandle createExtrusionProductDefinitionShape(ExportSession& session, const Element& element, ElementId category,
                                                   std::span<const CurveLoop> loops, const Plane& plane, const XYZ& direction,
                                                   double depth, XYZ* base = nullptr);
