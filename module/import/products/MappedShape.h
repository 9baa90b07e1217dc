// Reads products whose whole body consists of mapped shapes, which a file can store once and show many times. Products
// that show the same shapes can become instances of one family:
//
//   const std::optional<MappedShape> mapped = findMappedShape(door, session);
//   if (!mapped) return kNotImported;                          // the door can't share its shape
//   ProductShape shape;
//   if (Err err = readMappedShape(*mapped, session, shape)) return err;
//
// The caller must not have a placement on the import's transform stack.
#pragma once

#include <optional>

#include "module/import/shapes/ProductShape.h"

struct FamilyKey;

struct MappedShape {
    IFCAnyHandle item, representation;    // an IfcMappedItem, and what it shows
    XYZ scales{1, 1, 1};                  // applied first, along the shape's own axes
    Trf trf;                              // applied next: rotates and moves it into the model

    // Adds what distinguishes the shape from others, including its colour, but not its position.
    void addTo(FamilyKey& key, ImportSession& session) const;
};

// Whether to accept mirrored shapes, such as a left chair made from a right one. Their x scale is negative. Usually No
// for doors and windows, because the sides of a door have a meaning.
enum class MirroredShapes { No, Yes };

// Returns the mapped shapes that the product's body consists of. The list is empty if the body also has other shapes,
// if there are more than 1000, or if one of them isn't accepted, for example because it is skewed.
std::vector<MappedShape> findMappedShapes(const IFCAnyHandle& product, ImportSession& session,
                                          MirroredShapes mirrored = MirroredShapes::No);
// Returns the shape if there is only one and it is neither mirrored nor skewed.
std::optional<MappedShape> findMappedShape(const IFCAnyHandle& product, ImportSession& session);

// Reads the shape in its own axes, with the scales applied.
Err readMappedShape(const MappedShape& mapped, ImportSession& session, ProductShape& shape,
                    BodyUse use = BodyUse::Shown);
