// A map from points to values. A value is found by every point within a tolerance of the one it was set for.
//
//   PointMap<int> vertices(kVertexTolerance);
//   if (const int* vertex = vertices.find(corner)) return *vertex;
//   vertices.set(corner, mesh.addVertex(corner));
//
// Space is divided into cells much larger than the tolerance. Most searches look into a single cell, and those close to
// its border into adjacent cells as well.
#pragma once

#include <array>
#include <span>
#include <unordered_map>

#include "host/geometry/curves/XYZ.h"

template <class Value>
class PointMap {
public:
    // Coordinates that differ by no more than the tolerance are equal.
    explicit PointMap(double tolerance) : tolerance_(std::max(tolerance, kMinTolerance)) {}

    // Returns null if there is no such point.
    Value* find(const XYZ& point) {
        const Cell low = cellOf(point - margin()), high = cellOf(point + margin());
        const std::array<double, 2> x = {low[0], high[0]}, y = {low[1], high[1]}, z = {low[2], high[2]};
        for (const double cellX : distinct(x))
            for (const double cellY : distinct(y))
                for (const double cellZ : distinct(z))
                    if (Value* value = findIn({cellX, cellY, cellZ}, point)) return value;
        return nullptr;
    }

    // Adds the point, or replaces its value if it is known.
    void set(const XYZ& point, const Value& value) {
        if (Value* known = find(point)) *known = value;
        else entries_.emplace(cellOf(point), Entry{point, value});
    }

private:
    static constexpr double kMinTolerance = 1e-12;
    static constexpr double kCellSize = 16;    // in tolerances
    // Keeps the many coordinates that are 0 away from the borders between cells.
    static constexpr double kShift = 0.3819660112501051;

    // Whole numbers, stored as doubles because they may be larger than any integer.
    using Cell = std::array<double, 3>;
    struct CellHash {
        std::size_t operator()(const Cell& cell) const {
            std::size_t hash = 0;
            for (const double number : cell) hash = (hash ^ std::hash<double>()(number)) * 0x9e3779b97f4a7c15;
            return hash ^ hash >> 32;
        }
    };
    struct Entry {
        XYZ point;
        Value value;
    };

    static std::span<const double> distinct(const std::array<double, 2>& cells) {
        return std::span(cells).first(cells[0] == cells[1] ? 1 : 2);
    }

    Value* findIn(const Cell& cell, const XYZ& point) {
        const auto [first, last] = entries_.equal_range(cell);
        for (auto entry = first; entry != last; ++entry) {
            if (vecAlmostEqual(entry->second.point, point, tolerance_)) return &entry->second.value;
        }
        return nullptr;
    }

    XYZ margin() const { return XYZ(1, 1, 1) * tolerance_; }
    Cell cellOf(const XYZ& point) const {
        const auto toCellNumber = [&](double v) { return std::floor(v / (tolerance_ * kCellSize) + kShift); };
        return {toCellNumber(point.x), toCellNumber(point.y), toCellNumber(point.z)};
    }

    double tolerance_;
    std::unordered_multimap<Cell, Entry, CellHash> entries_;
};
