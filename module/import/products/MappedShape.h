// A product whose whole body consists of shapes that the file holds once and shows many times. Such products become
// instances of one family:
//
//   const std::optional<MappedShape> mapped = findMappedShape(door, session);
//   if (!mapped) return kNotImported;                          // it has a body of its own
//   ProductShape shape;
//   if (Err err = readMappedShape(*mapped, session, shape)) return err;
//
// No placement may be on the import's stack.
#pragma once

#include <optional>

#include "module/import/shapes/ProductShape.h"

struct FamilyKey;

struct MappedShape {
    IFCAnyHandle item, representation;    // what shows the shape, and the shape
    XYZ scales{1, 1, 1};                  // how much longer it becomes along its own axes,
    Trf trf;                              // and where it goes then, in the model: a rotation and a place

    // What tells it from other shapes, wherever they are. An item may be painted unlike others of its shape.
    void addTo(FamilyKey& key, ImportSession& session) const;
};

// Left and right chairs are two shapes, the second with a negative scale. Doors and columns know what their sides are.
enum class MirroredShapes { No, Yes };

// Nothing for every other body, and for one that becomes oblique.
std::vector<MappedShape> findMappedShapes(const IFCAnyHandle& product, ImportSession& session,
                                          MirroredShapes mirrored = MirroredShapes::No);
// Nothing either when there are several.
std::optional<MappedShape> findMappedShape(const IFCAnyHandle& product, ImportSession& session);

// In the shape's own axes, already scaled.
Err readMappedShape(const MappedShape& mapped, ImportSession& session, ProductShape& shape,
                    BodyUse use = BodyUse::Shown);
