// Which walls meet, and how, according to the file. Each of the two walls tells of the joint when it is imported; the
// host's walls are joined when all of them are there. Their ends stay as the file has drawn them: joints matter once
// somebody moves a wall. When a file tells of no joint at all, the host looks for them.
#pragma once

#include <array>
#include <optional>

#include "IFCAnyHandle.h"
#include "host/elements/shells/WallJoin.h"
#include "host/geometry/curves/CurveLoop.h"

class ImportSession;

// Two walls by their numbers in the file, and the ends of their paths that meet: 0 the start, 1 the end.
struct IFCWallPairJoin {
    int first = -1, second = -1;
    bool firstEnd = false, secondEnd = false;

    void reverse() { std::swap(first, second), std::swap(firstEnd, secondEnd); }
    friend auto operator<=>(const IFCWallPairJoin&, const IFCWallPairJoin&) = default;
};

struct IFCWallPairData {
    std::array<int, 2> ends{-1, -1};    // of the lines of the host's walls
    WallJoinType type = WallJoinType::Butt;
    AnyCurve wallCurve, connectionCurve;    // of the wall that told first
    bool complete = false;                  // both have
};

// What a relation says of one of its walls.
struct IFCToldWallEnd {
    int wall = -1;                 // by its number in the file
    std::optional<int> end = {};   // of the host's wall: 0 the start, 1 the end, -1 somewhere along it; without value when the file leaves it open
};

class IFCWallJoinHints {
public:
    // The line runs through the middle of the wall; `isFlipped` when it runs against the wall's path.
    void add(const IFCAnyHandle& wall, const GCurve& line, const CurveLoop& outline, bool isFlipped, ImportSession& session);
    // Joins the walls of the import with each other.
    void apply(ImportSession& session) const;

private:
    // `side` is 0 for the first wall of the relation, 1 for the second.
    void addSide(const IFCAnyHandle& relation, int side, const GCurve& line, const CurveLoop& outline, bool isFlipped, ImportSession& session);
    bool joinTold(const std::array<IFCToldWallEnd, 2>& sides, ImportSession& session) const;

    std::vector<int> walls_;    // by their numbers in the file
    std::map<int, std::array<IFCToldWallEnd, 2>> told_;      // by the number of the relation
    std::map<IFCWallPairJoin, IFCWallPairData> hints_;
};

// How a wall meets the line along which it is connected. `end` is the end of the wall, or -1 when that isn't known yet;
// `first` says whether the wall comes before the other one. Fails when it doesn't meet the line near one end.
struct WallJoinSide {
    const GCurve* line;
    const GCurve* connection;
};
Err classifyWallJoinEnd(const WallJoinSide& wall, const WallJoinSide& other, int& end, WallJoinType& type, bool& first);
