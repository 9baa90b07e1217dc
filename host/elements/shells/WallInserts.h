// The openings of a straight wall and the components that cut it, such as doors, with the range that each takes up
// along the wall and vertically.
//
//   for (WallInsert& insert : inserts) inserts.tryMoveAlong(insert, 2);
#pragma once

#include "host/elements/shells/VWall.h"

struct WallInsert {
    ElementId id;    // the cutter or, for a separate opening, the element that fills it, or -1
    Range rangeAlongWall, heightRange;
};

class WallInserts {
public:
    explicit WallInserts(const VWall& wall);
    // Returns a plane through the document's origin, perpendicular to the wall. Positions along the wall are measured
    // from there.
    static Plane getPlaneAcross(const VWall& wall);

    auto begin() { return inserts_.begin(); }
    auto end() { return inserts_.end(); }
    // Moves an insert along the wall, towards its end if `distance` is positive, unless another insert is in the way.
    // Openings without a filling stay.
    void tryMoveAlong(WallInsert& insert, double distance);

private:
    const VWall& wall_;
    std::vector<WallInsert> inserts_;
};
