#include "host/elements/shells/PastMoves.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "host/document/model/Transaction.h"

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
    : line(along.copy()), joins(wall.joins_), keptEnds(wall.keptEnds_), lastMove(wall.lastMove_) {}

bool VWall::PastMoves::Standing::isStillOf(const VWall& wall) const {
    return lastMove == wall.lastMove_ && lieTogether(*line, *wall.getCurve()) && joins == wall.joins_ &&
           keptEnds == wall.keptEnds_;
}

VWall::PastMoves& VWall::PastMoves::getFor(ADocument& document) {
    constexpr int kInfoType = 1002;
    if (!getAppInfoFW(document, kInfoType)) addAppInfo(document, kInfoType, std::make_unique<PastMoves>());
    return static_cast<PastMoves&>(*getAppInfoFW(document, kInfoType));
}

void VWall::PastMoves::keep(ADocument& document, Move move) {
    const auto hasStayed = [](const auto& entry) {
        const Wall& wall = entry.second;
        return !wall.from || lieTogether(*wall.from, *wall.before.line);
    };
    if (std::ranges::all_of(move.walls, hasStayed)) return;
    PastMoves& past = getFor(document);
    ++past.lastNumber_;
    for (auto& [id, wall] : move.walls) {
        VWall& now = *document.getElementAs<VWall>(id);
        if (wall.from) now.change(), now.lastMove_ = past.lastNumber_;
        wall.after = Standing(now, *now.getCurve());
    }
    past.moves_.push_front(std::move(move));
    constexpr std::size_t kMostWalls = 20'000;    // of about a kilobyte
    std::size_t numWalls = 0;
    std::erase_if(past.moves_, [&](const Move& old) { return (numWalls += old.walls.size()) > kMostWalls; });
}

bool VWall::PastMoves::areAsAfter(const Move& move, const ADocument& document) {
    const auto isAsAfter = [&](const auto& entry) {
        const auto* const wall = document.getElementAs<VWall>(entry.first);
        return wall && entry.second.after.isStillOf(*wall);
    };
    if (!std::ranges::all_of(move.walls, isAsAfter)) return false;
    // On the same level: a storey that is raised comes near that above it.
    std::vector<std::pair<BBox, ElementId>> places;
    for (const auto& [id, then] : move.walls)
        if (then.from) places.emplace_back(then.from->getBBox(), document.getElement(id)->getAssocLevelId());
    const auto isNew = [&](const VWall* wall) {
        if (move.walls.contains(wall->getId())) return false;
        const BBox box = wall->getCurve()->getBBox();
        return std::ranges::any_of(places, [&](const auto& place) {
            return isAround(place.first, box) && place.second == wall->getAssocLevelId();
        });
    };
    return std::ranges::none_of(document.getElements<VWall>(), isNew);
}

// As it was when its user had moved the walls, and nobody had followed yet.
void VWall::PastMoves::restore(const Move& move, ADocument& document) {
    for (const auto& [id, then] : move.walls) {
        VWall& wall = *document.getElementAs<VWall>(id);
        if (!then.from && then.before.isStillOf(wall)) continue;
        wall.drawInPlace(then.before.line->copy());
        wall.joins_ = then.before.joins, wall.keptEnds_ = then.before.keptEnds, wall.lastMove_ = then.before.lastMove;
        wall.lineBefore_ = then.from;
    }
    // A door that somebody has moved since stays there, unless its wall doesn't reach so far any more.
    const auto getMiddle = [](const WallInsert& insert) { return (insert.along.from + insert.along.to) / 2; };
    for (const Insert& insert : std::ranges::reverse_view(move.inserts)) {
        WallInserts inserts(*document.getElementAs<VWall>(insert.wallId));
        for (WallInsert& now : inserts)
            if (now.id == insert.now.id &&
                (std::abs(getMiddle(now) - getMiddle(insert.now)) <= kVertexTolerance || !inserts.isInWall(now)))
                inserts.tryMoveUp(now, -insert.by, insert.overlap);
    }
}

// With those since then that had to do with it, or with one of these.
bool VWall::PastMoves::tryTakeBack(ADocument& document, std::deque<Move>::const_iterator move) {
    const std::deque<Move>& moves = getFor(document).moves_;
    std::set<ElementId> walls;
    std::vector<const Move*> since;    // the latest last
    for (auto next = move + 1; next != moves.begin();) {
        const Move& other = *--next;
        const auto isOfThese = [&](const auto& entry) { return walls.contains(entry.first); };
        if (!since.empty() && std::ranges::none_of(other.walls, isOfThese)) continue;
        since.push_back(&other);
        for (const auto& [id, wall] : other.walls) walls.insert(id);
    }
    Transaction transaction(document, "Take back a move");
    std::map<VWall*, std::map<int, LineChange>> again;
    for (const Move* past : std::ranges::reverse_view(since)) {
        const bool isLast = past == &*move;
        if (!areAsAfter(*past, document)) {
            if (isLast) return false;
            continue;    // it was undone
        }
        restore(*past, document);
        if (isLast) break;
        for (const auto& [id, then] : past->walls) {
            if (!then.from) continue;
            VWall& wall = *document.getElementAs<VWall>(id);
            const LineChange change{then.from, then.before.line};
            if (haveEndsChangedPlaces(*change.from, *change.to)) return false;
            wall.lineBefore_ = wall.curve_;    // so that it looks for no earlier moves
            if (wall.setCurve(change.from->copy())) return false;
            wall.lineBefore_ = {};
            again[&wall][then.after.lastMove] = change;
        }
    }
    for (auto& [wall, changes] : again) {
        if (!wall->lineBefore_) wall->lineBefore_ = wall->curve_;
        for (const auto& [number, change] : changes)
            if (wall->repeat(change)) return false;
        wall->movesAgain_ = std::move(changes);
    }
    transaction.commit();
    return true;
}

void VWall::PastMoves::takeBack(const VWall& moved, const GetPlace& getPlace) {
    if (!moved.getDocument() || moved.lineBefore_) return;    // one of several, or nobody has followed yet
    const auto leadsBack = [&](const Move& move) {
        const auto wall = move.walls.find(moved.getId());
        if (wall == move.walls.end() || !wall->second.from) return false;
        const GCurve &given = *wall->second.before.line, &from = *wall->second.from;
        return !lieTogether(given, from) && lieTogether(*getPlace(given), from);
    };
    const std::deque<Move>& moves = getFor(*moved.getDocument()).moves_;
    for (auto move = moves.begin(); move != moves.end(); ++move)
        if (leadsBack(*move) && tryTakeBack(*moved.getDocument(), move)) return;
}
