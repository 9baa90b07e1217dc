// The shapes of products: representations made of items, and noted for the layer that the element is drawn on.
//
//   const IFCAnyHandle body = createBodyOfItems(session, wall, "Brep", {brep});
//   return file.createProductDefinitionShape({}, {}, {body});
//
// A transaction is needed.
#pragma once

#include <span>

#include "module/export/session/ExportSession.h"

class CurveLoop;
class Element;
class Plane;

// Adds the items to the representation that there is, or makes one.
IFCAnyHandle createOrExtendShapeRepresentation(ExportSession& session, const Element& element,
                                               const IFCAnyHandle& context, const IFCLabel& identifier,
                                               const IFCLabel& type, const std::set<IFCAnyHandle>& items,
                                               const IFCAnyHandle& existing = {});

// The type says what the items are: "SweptSolid".
IFCAnyHandle createBodyOfItems(ExportSession& session, const Element& element, const char* type,
                               const std::set<IFCAnyHandle>& items, const IFCAnyHandle& existing = {});

// One extruded solid; see createExtrudedSolid, which also says when there is none. Then these are empty, too.
IFCAnyHandle createBodyShapeRepresentation(ExportSession& session, const Element& element,
                                           std::span<const CurveLoop> outlines, const Plane& plane,
                                           const XYZ& direction, double depth, const IFCAnyHandle& existing = {});
// The same as the whole shape of a product.
IFCAnyHandle createExtrusionProductDefinitionShape(ExportSession& session, const Element& element,
                                                   std::span<const CurveLoop> outlines, const Plane& plane,
                                                   const XYZ& direction, double depth);

// The table of the export says which layer a category is drawn on. Without a row for it, nothing happens. The category
// may be another than the element's own, and a subcategory.
void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation);
