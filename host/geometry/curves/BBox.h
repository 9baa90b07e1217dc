// An axis-aligned box; empty until something is added.
#pragma once

#include <limits>

#include "host/geometry/curves/XYZ.h"

struct BBox {
    XYZ min{kInfinite, kInfinite, kInfinite};
    XYZ max{-kInfinite, -kInfinite, -kInfinite};

    bool isEmpty() const { return !(min.x <= max.x && min.y <= max.y && min.z <= max.z); }

    void add(const XYZ& p) {
        for (int i = 0; i < 3; ++i) {
            if (p[i] < min[i]) min[i] = p[i];
            if (p[i] > max[i]) max[i] = p[i];
        }
    }
    void add(const BBox& other) {
        if (other.isEmpty()) return;
        add(other.min);
        add(other.max);
    }

    bool contains(const XYZ& p, double tolerance = kTolerance) const {
        for (int i = 0; i < 3; ++i)
            if (!(p[i] >= min[i] - tolerance && p[i] <= max[i] + tolerance)) return false;
        return true;
    }
    XYZ getCenter() const { return (min + max) * 0.5; }

private:
    static constexpr double kInfinite = std::numeric_limits<double>::infinity();
};

// Whether the gap between two boxes is at most the tolerance along each axis. With a negative tolerance, they must
// overlap by as much.
inline bool bboxesOverlap(const BBox& a, const BBox& b, double tolerance = kTolerance) {
    for (int i = 0; i < 3; ++i)
        if (!(a.min[i] <= b.max[i] + tolerance && b.min[i] <= a.max[i] + tolerance)) return false;
    return true;
}
