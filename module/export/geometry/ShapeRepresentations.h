// The shapes of products: representations made of items, and noted for the layer that the element is drawn on.
//
//   const IFCAnyHandle body = createBodyOfItems(session, wall, "Brep", {brep});
//   return file.createProductDefinitionShape({}, {}, {body});
//
// A transaction is needed.
#pragma once

#include "module/export/session/ExportSession.h"

class Element;

IFCAnyHandle createShapeRepresentation(ExportSession& session, const Element& element, const IFCAnyHandle& context, const IFCLabel& identifier,
                                       const IFCLabel& type, const std::set<IFCAnyHandle>& items);

// The type says what the items are: "SweptSolid".
IFCAnyHandle createBodyOfItems(ExportSession& session, const Element& element, const char* type, const std::set<IFCAnyHandle>& items);

// The table of the export says which layer a category is drawn on. Without a row for it, nothing happens. The category may be another than
// the element's own, and a subcategory.
void registerShapeForPresentationLayer(ExportSession& session, const Element& element, ElementId category,
                                       const IFCAnyHandle& representation);
