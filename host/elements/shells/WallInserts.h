// What stands in a straight wall, and the part of it that it takes: along the line, and upwards.
//
//   for (WallInsert& insert : inserts) inserts.tryMoveUp(insert, 2);
#pragma once

#include "host/elements/shells/VWall.h"

struct WallInsert {
    ElementId id;
    Span along, upwards;
};

class WallInserts {
public:
    explicit WallInserts(const VWall& wall);
    static Plane getAcross(const VWall& wall);    // by which places along the line are measured

    bool isInWall(const WallInsert& insert) const;    // and not beyond an end of the line
    auto begin() { return inserts_.begin(); }
    auto end() { return inserts_.end(); }
    // How far others reach into its place, or into the one further along the line.
    double getOverlap(const WallInsert& insert, double by = 0) const;
    // Along the line, unless another one would reach further than `overlap` into its new place. What has no place of
    // its own stays.
    bool tryMoveUp(WallInsert& insert, double by, double overlap = 0);

private:
    const VWall& wall_;
    std::vector<WallInsert> inserts_;
};
