// A triangle mesh of a floor plan. Lines are split where they meet, and no triangle crosses one.
#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "host/elements/spaces/PlanOutline.h"
#include "host/geometry/polygons/FacetedTopology.h"

// In feet, about a millimetre. Points closer than this are merged, because corners of walls often don't quite meet.
inline constexpr double kMergeDistance = 0.003;

// The kind of line that an edge of the mesh belongs to. If a bound and an outline coincide, the bound counts.
enum class LineKind { None, Outline, Bound };    // a bound separates rooms, as a wall does

class FloorMesh {
public:
    struct DrawnLine {
        PlanOutline outline;
        LineKind kind;
    };
    struct Neighbour {
        int triangle = -1;                   // -1 at the edge of the mesh
        LineKind border = LineKind::None;    // the line between both triangles
    };

    using Edges = std::map<std::pair<int, int>, LineKind>;    // by the indexes of their end points, the lower one first

    // Builds the mesh. Extra points within it become corners. Fails if there is nothing to triangulate, or if the lines
    // have invalid coordinates, cross too often, or extend over more than ten million feet.
    Err build(std::span<const DrawnLine> drawnLines, std::span<const UV> extraPoints);

    int size() const { return static_cast<int>(triangles_.size()); }
    // Returns the neighbour beyond each of the triangle's sides.
    const std::array<Neighbour, 3>& getNeighbours(int triangle) const { return neighbours_[triangle]; }
    double getArea(int triangle) const;
    UV getMiddle(int triangle) const;
    // Returns one triangle for each extra point given to `build`: one that touches the point, or -1 if none does.
    // Considers only triangles for which `isWanted` is true.
    std::vector<int> findTrianglesAtExtraPoints(const std::vector<bool>& isWanted) const;

    // Returns the boundaries of the area that these triangles cover: first the outer ones, then holes.
    PlanArea toArea(const std::vector<int>& triangles) const;

private:
    std::array<UV, 3> getCorners(int triangle) const;
    void connectTriangles(const Edges& edges);

    std::vector<UV> points_;
    std::vector<int> extraPointIndexes_;    // in points_; -1 for those outside the mesh
    std::vector<Triangle> triangles_;
    std::vector<std::array<Neighbour, 3>> neighbours_;
};
