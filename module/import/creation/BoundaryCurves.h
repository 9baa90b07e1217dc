// The room boundaries on a level, as seen from above. Adjacent rooms may share them, fully or partly. Each stretch is
// drawn once, but not along walls.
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

    // Adds the outline as seen from above, unless it is completely above or below the level, or smaller than 9 mm in
    // plan.
    void add(const CurveLoop& outline);

    // Adds a wall of any storey. It is ignored unless more than a foot of its height is in the six feet above the
    // level. Elevations are in feet.
    void addWall(const CurveLoop& footprint, double bottom, double top);

    // Returns the boundaries without those along walls (see WallPlan::leaveOutCovered). Overlapping lines are merged,
    // and so are overlapping arcs. A full circle is returned as two halves.
    std::vector<std::unique_ptr<GCurve>> merge() const;

private:
    Plane level_;
    std::vector<GLine> lines_;
    std::vector<GArc> arcs_;
    std::vector<std::unique_ptr<GCurve>> others_;
    WallPlan walls_;
};
