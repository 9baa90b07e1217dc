// Adds geometry, properties and contents to sites, buildings and storeys.
#pragma once

#include "app/exporter/ElementClass.h"
#include "app/exporter/Output.h"

// Returns the site, building or storey that the element represents, or an empty handle. An import turns terrain, and
// the bodies of sites, buildings and storeys, into elements.
IFCAnyHandle findRepresentedSpatialElement(const Output& output, const Element& element, const ElementClass& kind);
// Adds the element's geometry to the site, building or storey. Returns false if it has none that can be written.
bool addShapeTo(Output& output, const IFCAnyHandle& spatialElement, const Element& element);

// --- once all elements are written ---
void writePropertiesOfSpatialElements(Output& output);

// Relates products and storeys to the site, building or storey that contains them.
void relateProductsToContainers(Output& output);
