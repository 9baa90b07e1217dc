// A cache of the solid kernel's cuts. Buildings may have hundreds of equal connections, such as the same notch in the
// same beam. Normally, all of them use the result of the first cut, or its failure.
//
//   const CutKey key(first, tools, type);
//   if (const std::optional<CachedCut> cached = findCachedCut(key, limit)) …
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <span>

#include "host/geometry/solids/Solids.h"

// The type of a boolean and the shapes of its solid and tools, independent of their common position. It includes which
// faces look the same, but not their materials.
class CutKey {
public:
    CutKey(const Geometry& first, std::span<const Geometry* const> tools, BooleanType type);

    const Trf& getFrame() const { return frame_; }    // a coordinate system that moves with the first solid
    // Returns whether the kernel would make the same cut, ignoring differences too small for it.
    bool matches(const CutKey& other) const;
    std::size_t getMemory() const { return points_.size() * sizeof(XYZ) + numbers_.size() * sizeof(int); }

private:
    void addSolid(const Geometry& solid);

    // The type of the boolean, which faces look the same, and how faces, edges and points are connected.
    std::vector<int> numbers_;
    std::vector<XYZ> points_;
    Trf frame_;
};

struct CachedCut {
    Err err;
    std::shared_ptr<const Geometry> result;    // null after a failure
    Trf frame;                                 // CutKey::getFrame of the solid that was cut
    std::chrono::microseconds limit;           // the computing time that the kernel was given
};

// Returns the cached cut, if any. Ignores cuts that ran out of time if there is more time now.
std::optional<CachedCut> findCachedCut(const CutKey& key, std::chrono::microseconds limit);
// Adds a cut to the cache, and discards the oldest ones if necessary.
void addToCutCache(CutKey key, CachedCut cut);
