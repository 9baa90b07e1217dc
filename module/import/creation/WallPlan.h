// The walls in the plan of a level. Curves that lie on a wall aren't visible, and needn't be drawn.
//
//   WallPlan walls;
//   walls.add(footprint);
//   for (const std::unique_ptr<GCurve>& curve : walls.leaveOutCovered(std::move(curves))) ...
#pragma once

#include <map>

#include "host/geometry/curves/CurveLoop.h"
#include "host/geometry/polygons/Polygon2d.h"

class WallPlan {
public:
    void add(const CurveLoop& footprint);

    // Removes the parts of lines that lie in a wall or along its face, and other curves if they are covered completely.
    // A line stays whole if more than a hundred pieces would be left.
    std::vector<std::unique_ptr<GCurve>> leaveOutCovered(std::vector<std::unique_ptr<GCurve>> curves) const;

private:
    struct Wall {
        Polygon2d outline;
        BBox box;
    };

    std::vector<const Polygon2d*> findWallsNear(const GCurve& curve) const;

    std::multimap<double, Wall> walls_;    // by their smallest x
    double maxExtentAlongX_ = 0;           // the largest extent of a wall along x
};
