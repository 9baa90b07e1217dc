// Compares the openings of doors and windows, wherever these are.
#pragma once

#include <optional>

#include "host/geometry/curves/Surface.h"

class HostElementCreator;
struct FamilyKey;
struct ProductShape;

// Returns the middle plane of the host, in the product's coordinates, if all openings go straight through it. These are
// then equal for hosts of any thickness. Returns nothing if the host isn't known yet.
std::optional<Plane> findMiddleOfHost(const ProductShape& openings, const Trf& product, const HostElementCreator* host);

// Adds the openings. If they go through the host, whose `middle` is then given, only their front outlines count.
void addOpeningsTo(FamilyKey& key, const ProductShape& openings, const Plane* middle);
