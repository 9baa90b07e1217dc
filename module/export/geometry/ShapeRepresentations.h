// Creates shape representations from items, and assigns them to the layer of their element.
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

// Adds the items to the existing representation, or creates one.
IFCAnyHandle createOrExtendShapeRepresentation(ExportSession& session, const Element& element,
                                               const IFCAnyHandle& context, const IFCLabel& identifier,
                                               const IFCLabel& representationType, const std::set<IFCAnyHandle>& items,
                                               const IFCAnyHandle& existing = {});

// Like the function above, for a body. `representationType` describes the items, such as "SweptSolid".
IFCAnyHandle createBodyOfItems(ExportSession& session, const Element& element, const char* representationType,
                               const std::set<IFCAnyHandle>& items, const IFCAnyHandle& existing = {});

// Creates a body of one extruded solid, or adds the solid to the existing body. Returns an empty handle if
// createExtrudedSolid fails.
IFCAnyHandle createBodyShapeRepresentation(ExportSession& session, const Element& element,
                                           std::span<const CurveLoop> outlines, const Plane& plane,
                                           const XYZ& direction, double depth, const IFCAnyHandle& existing = {});
// Creates an IfcProductDefinitionShape whose only representation is a body of one extruded solid.
IFCAnyHandle createExtrusionProductDefinitionShape(ExportSession& session, const Element& element,
                                                   std::span<const CurveLoop> outlines, const Plane& plane,
                                                   const XYZ& direction, double depth);

// Assigns the representation to the layer that the export table has for the category, if any. The category may differ
// from the element's own, and may be a subcategory.
void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation);
