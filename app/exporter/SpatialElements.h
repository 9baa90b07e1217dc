// Adds geometry, properties and contents to the site, buildings and storeys.
#pragma once

#include "app/exporter/ElementClass.h"
#include "app/exporter/Output.h"

// Returns the site, building or storey whose geometry the element is, or an empty handle. An import creates the terrain
// or body of a site or building as an element with the same GlobalId, and the body of a storey as an element on its
// level.
IFCAnyHandle findRepresentedSpatialElement(const Output& output, const Element& element, const ElementClass& kind);
// Adds the element's geometry to the site, building or storey. Returns false if it has none that can be written.
bool addShapeTo(Output& output, const IFCAnyHandle& spatialElement, const Element& element);

// --- once all elements are written ---
void writePropertiesOfSpatialElements(Output& output);

// Relates products and storeys to the site, building or storey that contains them.
void relateProductsToContainers(Output& output);
