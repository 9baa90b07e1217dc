// Finds the faces that the result of a boolean has in one plane. Each solid has a cross-section just below the plane,
// and one just above it. Wherever the result is solid on one side of the plane and empty on the other, it has a face.
// Faces that touch, coincide or end in the plane need no special cases. The module also uses this class, to compare
// outlines and to divide those that cross themselves.
//
//   PlaneOverlay overlay(points);
//   overlay.beginPlane(normal);
//   overlay.addSegment(a, b, kFirstBelow | kFirstAbove);    // a segment of a cross-section's boundary
//   if (Err err = overlay.run(BooleanType::Difference)) return err;
//   for (const auto& loops : overlay.getFaces(true)) …     // those whose outside is where the normal points
#pragma once

#include <limits>
#include <span>

#include "host/geometry/curves/BBox.h"
#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/Solids.h"

// The cross-sections of both solids, below and above the plane.
enum SectionLayer { kFirstBelow = 1, kFirstAbove = 2, kSecondBelow = 4, kSecondAbove = 8 };

class PlaneOverlay {
public:
    explicit PlaneOverlay(PointPool& points) : points_(points), tolerance_(points.getTolerance()) {}

    // Starts a new plane. If only the faces within a box are wanted, fewer sections are needed.
    void beginPlane(const XYZ& normal,
                    const BBox& wantedBox = {XYZ(-1, -1, -1) * kMaxCoordinate, XYZ(1, 1, 1) * kMaxCoordinate});
    // Whether the wanted faces may depend on a part of a cross-section that lies in this box.
    bool needsSectionIn(const BBox& box) const;
    // Adds a segment of the boundary of one or more cross-sections (SectionLayer). The inside lies to its left, if the
    // normal points at the viewer.
    void addSegment(int from, int to, int layers);
    // Finds the faces. Fails when the cuts of an element have taken too long (CutBudget.h): of thousands of segments,
    // each may cross all others.
    [[nodiscard]] Err run(BooleanType type);

    using Loop = std::vector<int>;
    // Returns the loops of each face whose outside lies above the plane, or below it. The outer one comes first and
    // runs counter-clockwise about the outward normal, the holes clockwise.
    std::vector<std::vector<Loop>> getFaces(bool facingUp) const;
    std::size_t countSegments() const { return segments_.size(); }

private:
    // For each cross-section, the number of times that it contains a point or, for a segment, how many more times it
    // contains the left side than the right one.
    struct LayerCounts {
        int counts[4] = {};
    };
    struct Segment {
        int from, to;          // point numbers, the lower one first
        LayerCounts change;    // across the segment
    };
    // The coordinates that remain when the plane is projected along an axis: 0 for x, 1 for y and 2 for z.
    struct View {
        int u, v;
    };
    class BoundaryCounter;
    static constexpr double kMaxCoordinate = std::numeric_limits<double>::max();

    UV at(int point) const { return at(point, view_); }
    UV at(int point, View view) const { return {points_[point][view.u], points_[point][view.v]}; }
    bool isWanted(const Segment& segment) const {
        return wantedBox_.contains(points_[segment.from], 0) && wantedBox_.contains(points_[segment.to], 0);
    }
    void mergeSegments();
    Err splitSegments();
    void intersect(std::size_t a, std::size_t b);
    Err findLeftSides(std::vector<LayerCounts>& leftCounts) const;
    LayerCounts findLeftCounts(std::size_t segment, BoundaryCounter& alongU, BoundaryCounter& alongV) const;
    std::vector<Loop> traceLoops(const std::vector<std::pair<int, int>>& sides, View view) const;

    PointPool& points_;
    const double tolerance_;
    View view_{0, 1}, viewFromBelow_{1, 0};
    BBox wantedBox_;
    std::vector<Segment> segments_;
    std::vector<std::vector<int>> crossings_;    // for each segment, the points where others cross it
    // Sides of the faces whose outside lies above the plane, and of the others. As seen from outside, the face is to
    // the left.
    std::vector<std::pair<int, int>> upwardSides_, downwardSides_;
};
