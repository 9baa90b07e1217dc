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

    auto begin() { return inserts_.begin(); }
    auto end() { return inserts_.end(); }
    // Along the line, when there is room among the others. What has no place of its own stays.
    bool tryMoveUp(WallInsert& insert, double by);

private:
    const VWall& wall_;
    std::vector<WallInsert> inserts_;
};
