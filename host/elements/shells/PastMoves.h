// How walls stood before and after each of the last moves. Who moves a wall back to where it set out takes back first
// what had followed. Then nothing is left to follow, and all stand as if it had stayed: to follow it the other way
// round would lead elsewhere, and of a file's walls hardly one would stand as before. Of several walls that were moved
// together, those that don't come back are settled as if they had been moved alone.
//
// Walls around it may have been moved since. These moves are taken back first, and done again one upon the other when
// the document is regenerated. So whoever changes his mind about one of ten moves has what the other nine make.
//
// This goes by how the walls around stand, and by nothing else. Where one of them has been joined or drawn since, they
// follow as ever; another height, type or door makes no difference. So undoing something needs no care here.
#pragma once

#include <deque>
#include <functional>
#include <map>

#include "host/document/model/ADocument.h"
#include "host/elements/shells/WallInserts.h"

// In plan, whatever level they are on.
bool lieTogether(const GCurve& one, const GCurve& other);
bool haveEndsChangedPlaces(const GCurve& before, const GCurve& now);
// Which way a wall has gone as a whole before its line got longer, shorter or round. A straight one turns about
// the end that stays, or else about the one that goes less far.
Trf findWay(const GCurve& before, const GCurve& now);
// Whether a wall may follow what happens in the box.
bool isAround(const BBox& box, const BBox& wall);

class VWall::PastMoves final : public AppInfo {
public:
    ~PastMoves() override;

    // How a wall stands among others, as far as it changes to follow these.
    struct Standing {
        AnyCurve line;
        std::array<WallJoin, 2> joins;
        std::array<KeptEnd, 2> keptEnds;
        int lastMove = 0;    // which tells whether that was undone

        Standing() = default;
        Standing(const VWall& wall, const GCurve& along);
        bool isStillOf(const VWall& wall) const;
    };
    struct Wall {
        Standing before;
        AnyCurve from;    // the line that it had before its user moved it; null if he didn't
        Standing after;
    };
    struct Insert {
        ElementId wallId;
        WallInsert now;
        double by;         // which it has moved up
        double overlap;    // of others with its place before
    };
    struct Move {
        std::map<ElementId, Wall> walls;    // all that stood around
        std::vector<Insert> inserts;
    };

    // Once all have followed.
    static void keep(ADocument& document, Move move);
    // If the wall is about to go back. `getPlace` tells where it will lie, from the line that its user gave it.
    using GetPlace = std::function<std::unique_ptr<GCurve>(const GCurve& given)>;
    static void takeBack(const VWall& wall, const GetPlace& getPlace);

private:
    static PastMoves& getFor(ADocument& document);
    static bool areAsAfter(const Move& move, const ADocument& document);
    static void restore(const Move& move, ADocument& document);
    static bool tryTakeBack(ADocument& document, std::deque<Move>::const_iterator move);
    std::deque<Move> moves_;    // the latest first
    int lastNumber_ = 0;
};
