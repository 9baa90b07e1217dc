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

    auto begin() { return inserts_.begin(); }
    auto end() { return inserts_.end(); }
    // Along the line, unless another one is in its new place. What has no place of its own stays.
    void tryMoveUp(WallInsert& insert, double by);

private:
    const VWall& wall_;
    std::vector<WallInsert> inserts_;
};
