// Lists the products of an imported file with their elements, and measures elements.
#pragma once

#include <optional>
#include <vector>

#include "ImporterIFC.h"
#include "host/geometry/curves/BBox.h"

struct ImportedProduct {
    IFCAnyHandle entity;
    const Element* element;
    int stepId;    // the entity's number, such as 15 for #15
    // Whether its geometry belongs to other products in the list, such as the panels of a curtain wall.
    bool isShownByParts = false;
};

// Returns the products that were imported, sorted by number, without openings, grids, and storeys without a shape.
std::vector<ImportedProduct> findImportedProducts(const ImporterIFC& importer);

// The size of an element's solids and meshes.
struct BodySize {
    double volume = 0;    // in cubic metres; 0 if no body is closed
    BBox box;             // in metres
};
// `trf` leads from the document to the coordinate system of the results.
BodySize measureBody(const Element& element, const Trf& trf);
// Returns the centre in metres, or nothing if the element has no volume.
std::optional<XYZ> findCentreOfMass(const Element& element, const Trf& trf);
