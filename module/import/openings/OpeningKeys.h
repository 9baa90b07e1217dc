// Adds openings to the key of a door's or window's family, so that products with equal openings share a family.
#pragma once

#include <optional>

#include "host/geometry/curves/Surface.h"

class HostElementCreator;
struct FamilyKey;
struct ProductShape;

// Returns the middle plane of the host, in the product's coordinates, if all openings go straight through it. Their
// depth then doesn't matter, so products in hosts of different thickness can share a family. Returns nothing if the
// host isn't known yet.
std::optional<Plane> findMiddlePlaneIfCutThrough(const ProductShape& openings, const Trf& productPlacement,
                                                 const HostElementCreator* host);

// Adds the corners of the openings. `middle` is the result of findMiddlePlaneIfCutThrough. If it is given, the depth of
// the openings is ignored.
void addOpeningsTo(FamilyKey& key, const ProductShape& openings, const Plane* middle);
