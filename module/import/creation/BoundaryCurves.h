// The lines around the rooms of a level, as its plan shows them. Neighbours share most of them, whole or in part; each
// stretch is drawn once, and none along a wall.
//
//   BoundaryCurves boundaries(elevation);
//   for (const CurveLoop& outline : outlines) boundaries.add(outline);
//   for (const std::unique_ptr<GCurve>& curve : boundaries.merge()) ...
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/creation/WallPlan.h"

class BoundaryCurves {
public:
    explicit BoundaryCurves(double elevation) : level_({0, 0, 1}, {0, 0, elevation}) {}

    // Draws it as seen from above. What doesn't reach the level isn't seen there.
    void add(const CurveLoop& outline);

    // Of any storey: it counts when it stands in the way on this one.
    void addWall(const CurveLoop& footprint, double bottom, double top);

    // Lines that overlap become one, and so do arcs. A full circle comes as two halves.
    std::vector<std::unique_ptr<GCurve>> merge() const;

private:
    Plane level_;
    std::vector<GLine> lines_;
    std::vector<GArc> arcs_;
    std::vector<std::unique_ptr<GCurve>> others_;
    WallPlan walls_;
};
