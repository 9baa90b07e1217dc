// Which doors and windows cut the same hole, wherever they stand.
#pragma once

#include <optional>

#include "host/geometry/curves/Surface.h"

class HostElementCreator;
struct FamilyKey;
struct ProductShape;

// The middle of the host, seen by the product, when all its holes go straight through there. Such holes are the same in
// hosts of any thickness. Nothing for a host that isn't known yet.
std::optional<Plane> findMiddleOfHost(const ProductShape& holes, const Trf& product, const HostElementCreator* host);

// Of holes that go right through, only what is seen from the front counts.
void addHolesTo(FamilyKey& key, const ProductShape& holes, const Plane* middle);
