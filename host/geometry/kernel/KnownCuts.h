// Buildings have hundreds of equal connections: the same beam with the same notch, somewhere else. What the solid
// kernel made of the first, or that it gave it up, holds for all of them.
//
//   const CutKey key(first, tools, type);
//   if (const std::optional<KnownCut> known = findKnownCut(key, limit)) …
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <span>

#include "host/geometry/solids/Solids.h"

// How solids and tools look from the first solid. Which materials they have makes no difference, but which
// faces look alike.
class CutKey {
public:
    CutKey(const Geometry& first, std::span<const Geometry* const> tools, BooleanType type);

    const Trf& getFrame() const { return frame_; }    // of the first solid; turns and moves with it
    // Differences that the kernel wouldn't see count for nothing.
    bool isLike(const CutKey& other) const;
    std::size_t getMemory() const { return places_.size() * sizeof(XYZ) + numbers_.size() * sizeof(int); }

private:
    void addSolid(const Geometry& solid);

    std::vector<int> numbers_;    // how faces, edges and points belong together
    std::vector<XYZ> places_;
    Trf frame_;
};

struct KnownCut {
    Err err;
    std::shared_ptr<const Geometry> result;    // null after a failure
    Trf frame;                                 // of the solid that it was made of
    std::chrono::microseconds limit;           // that the kernel had
};

// One that was given up for want of time is nothing to go by when there is more time now.
std::optional<KnownCut> findKnownCut(const CutKey& key, std::chrono::microseconds limit);
// The oldest make room for it.
void rememberCut(CutKey key, KnownCut cut);
