#include "host/elements/shells/PastMoves.h"

#include <algorithm>
#include <ranges>

VWall::PastMoves::~PastMoves() = default;

bool lieTogether(const GCurve& one, const GCurve& other) {
    return std::ranges::all_of(std::array{0., 0.5, 1.}, [&](double share) {
        const XYZ apart = one.evaluate(share, true).point - other.evaluate(share, true).point;
        return std::hypot(apart.x, apart.y) <= kVertexTolerance;
    });
}

bool isAround(const BBox& box, const BBox& wall) {
    constexpr double kReach = 6.5;    // two metres: files join walls whose lines end far from each other
    return bboxesOverlap(wall, box, kReach);
}

VWall::PastMoves::Standing::Standing(const VWall& wall, const GCurve& along)
    : line(along.copy()), joins(wall.joins_), keptEnds(wall.keptEnds_) {}

bool VWall::PastMoves::Standing::isStillOf(const VWall& wall) const {
    return lieTogether(*line, *wall.getCurve()) && joins == wall.joins_ && keptEnds == wall.keptEnds_;
}

std::deque<VWall::PastMoves::Move>& VWall::PastMoves::getFor(ADocument& document) {
    constexpr int kInfoType = 1002;
    if (!getAppInfoFW(document, kInfoType)) addAppInfo(document, kInfoType, std::make_unique<PastMoves>());
    return static_cast<PastMoves&>(*getAppInfoFW(document, kInfoType)).moves_;
}

void VWall::PastMoves::keep(ADocument& document, Move move) {
    for (auto& [id, wall] : move.walls) {
        const VWall& now = *document.getElementAs<VWall>(id);
        wall.after = Standing(now, *now.getCurve());
    }
    std::deque<Move>& moves = getFor(document);
    moves.push_front(std::move(move));
    constexpr std::size_t kMostWalls = 20'000;    // of about a kilobyte
    std::size_t numWalls = 0;
    std::erase_if(moves, [&](const Move& past) { return (numWalls += past.walls.size()) > kMostWalls; });
}

bool VWall::PastMoves::areAsAfter(const Move& move, const ADocument& document) {
    const auto isAsAfter = [&](const auto& entry) {
        const auto* const wall = document.getElementAs<VWall>(entry.first);
        return wall && entry.second.after.isStillOf(*wall);
    };
    const auto isNew = [&](const VWall* wall) {
        return !move.walls.contains(wall->getId()) && std::ranges::any_of(move.walls, [&](const auto& entry) {
            const AnyCurve& from = entry.second.from;
            return from && isAround(from->getBBox(), wall->getCurve()->getBBox());
        });
    };
    return std::ranges::all_of(move.walls, isAsAfter) && std::ranges::none_of(document.getElements<VWall>(), isNew);
}

void VWall::PastMoves::takeBack(const VWall& moved, const GetPlace& getPlace) {
    if (!moved.getDocument() || moved.lineBefore_) return;    // one of several, or nobody has followed yet
    ADocument& document = *moved.getDocument();
    const auto leadsBack = [&](const Move& move) {
        const auto wall = move.walls.find(moved.getId());
        if (wall == move.walls.end() || !wall->second.from) return false;
        const GCurve &given = *wall->second.before.line, &from = *wall->second.from;
        return !lieTogether(given, from) && lieTogether(*getPlace(given), from) && areAsAfter(move, document);
    };
    const std::deque<Move>& moves = getFor(document);
    const auto move = std::ranges::find_if(moves, leadsBack);
    if (move == moves.end()) return;

    for (const Insert& insert : std::ranges::reverse_view(move->inserts)) {
        WallInserts inserts(*document.getElementAs<VWall>(insert.wallId));
        for (WallInsert& now : inserts)
            if (now.id == insert.now.id && std::abs(now.along.from - insert.now.along.from) <= kVertexTolerance)
                inserts.tryMoveUp(now, -insert.by, insert.overlap);
    }
    for (const auto& [id, then] : move->walls) {
        VWall& wall = *document.getElementAs<VWall>(id);
        if (!then.from && then.before.isStillOf(wall)) continue;
        wall.drawInPlace(then.before.line->copy());
        wall.joins_ = then.before.joins, wall.keptEnds_ = then.before.keptEnds;
        wall.lineBefore_ = then.from;
    }
}
