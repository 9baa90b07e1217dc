// Holes of a file: each is an entity with a body of its own, which names the element that it is cut from.
#pragma once

#include <memory>
#include <span>

#include "module/import/creation/PropertyMap.h"
#include "module/import/shapes/ProductShape.h"

// All that name the element.
std::vector<IFCAnyHandle> getOpenings(const IFCAnyHandle& element, const ImportSession& session);
// "RECESS" is the word of the file for what doesn't go through.
bool isRecessOpening(const IFCAnyHandle& opening);

// A hole of a product that has no body but that of its parts, and so goes through these.
struct OpeningOfWhole {
    IFCAnyHandle entity;
    ProductShape shape;
    BBox extent;
    bool hasCut = false;    // any part so far
};

using OpeningsOfWholes = std::vector<std::shared_ptr<OpeningOfWhole>>;

// What its parts are imported with: the openings of the wholes around it, and then its own.
OpeningsOfWholes readOpeningsOfWhole(const IFCAnyHandle& whole, ImportSession& session, const OpeningsOfWholes& around);
// Once the parts are imported. Parts may rightly leave room for a door; all others should have been cut.
void warnOfIdleOpenings(std::span<const std::shared_ptr<OpeningOfWhole>> openings, ImportSession& session);

// What cuts the product, its own openings or those of wholes around it.
bool hasOpenings(const IFCAnyHandle& product, const ImportSession& session, const OpeningsOfWholes& around);

// The openings of a wall, floor or roof whose creator is there already. What can't be read is left out,
// and the user told.
void importOpenings(const IFCAnyHandle& host, ImportSession& session, const OpeningsOfWholes& around);

// Some files have holes beside their walls. They cut nothing, and the user is told.
bool doesOpeningMeet(const ProductShape& opening, const BBox& extentOfHost, std::span<const IFCExtrusion> bodiesOfHost);
void warnOpeningMisses(int opening, ImportSession& session);

// A hole of one product, where the file puts it.
struct ProductOpening {
    IFCAnyHandle entity;
    ProductShape shape;
};
// What can't be read is left out, and the user told.
std::vector<ProductOpening> readOpenings(const IFCAnyHandle& product, ImportSession& session);
// The shape and the openings may be in any axes that they share. False when the user was told of one that cuts nothing.
bool cutOpenings(const IFCAnyHandle& product, std::span<const ProductOpening> openings, ImportSession& session,
                 ProductShape& shape);

// For who writes the product again.
CutOpening keepOpening(const IFCAnyHandle& opening, const ProductShape& hole);
// Products that look alike share a family, but each has openings of its own, in the order of the family's.
void keepIdsAndNames(std::span<const IFCAnyHandle> openings, ImportSession& session, IFCPropertyMap& properties);

// Takes the openings of any other product out of its body.
void cutOpenings(const IFCAnyHandle& product, ImportSession& session, const OpeningsOfWholes& around,
                 ProductShape& shape);
