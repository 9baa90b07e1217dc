// The openings of a file. Each is an entity with a body of its own, related to the element that it is cut from.
#pragma once

#include <memory>
#include <span>

#include "module/import/creation/PropertyMap.h"
#include "module/import/shapes/ProductShape.h"

// All openings of the element.
std::vector<IFCAnyHandle> getOpenings(const IFCAnyHandle& element, const ImportSession& session);
// Files call an opening that doesn't go through "RECESS".
bool isRecessOpening(const IFCAnyHandle& opening);

// An opening of a product that has no body of its own: it cuts the parts.
struct OpeningOfWhole {
    IFCAnyHandle entity;
    ProductShape shape;
    BBox extent;
    bool hasCut = false;    // any part so far
};

using OpeningsOfWholes = std::vector<std::shared_ptr<OpeningOfWhole>>;

// The openings that may cut its parts: those of the wholes around it, and then its own.
OpeningsOfWholes readOpeningsOfWhole(const IFCAnyHandle& whole, ImportSession& session, const OpeningsOfWholes& around);
// Call it when the parts are imported. Each opening should have cut one, unless a door fills it: parts may leave room
// for that.
void warnOfIdleOpenings(std::span<const std::shared_ptr<OpeningOfWhole>> openings, ImportSession& session);

// Whether anything may cut the product: its own openings, or those of the wholes around it.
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

// For the next export.
CutOpening keepOpening(const IFCAnyHandle& opening, const ProductShape& hole);
// Products that look alike share a family, but each has openings of its own, in the order of the family's.
void keepIdsAndNames(std::span<const IFCAnyHandle> openings, ImportSession& session, IFCPropertyMap& properties);

// Takes the openings of any other product out of its body.
void cutOpenings(const IFCAnyHandle& product, ImportSession& session, const OpeningsOfWholes& around,
                 ProductShape& shape);
