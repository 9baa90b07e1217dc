// The walls of a level as its plan shows them. What lies on them can't be told from them, and needn't be drawn.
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

    // Lines lose what lies in a wall or along its face. Any other curve stays whole unless all of it lies there.
    std::vector<std::unique_ptr<GCurve>> leaveOutCovered(std::vector<std::unique_ptr<GCurve>> curves) const;

private:
    struct Wall {
        Polygon2d outline;
        BBox box;
    };

    std::vector<const Polygon2d*> findNear(const GCurve& curve) const;

    std::multimap<double, Wall> walls_;    // by their least x
    double widest_ = 0;                    // along x
};
