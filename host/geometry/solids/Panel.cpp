// The panel is its elevation, extruded from the left side to the right one. At each corner of the elevation, a rung
// crosses the panel: a straight edge or, for corners at an end of the panel, the outline of that end.
#include "host/geometry/solids/Panel.h"

#include <algorithm>

#include "host/geometry/solids/GeometryBuilder.h"

namespace {

class PanelMaker {
public:
    PanelMaker(Geometry& solid, const Plane& frame, const std::array<Panel::End, 2>& ends, int madeByElement)
        : builder_(solid), frame_(frame), ends_(ends), madeBy_(madeByElement) {}

    void addPiece(const PanelPiece& piece) {
        std::size_t numCorners = 0;
        for (const PanelLoop& loop : piece) numCorners += loop.size();
        builder_.reserve(2 * numCorners, 3 * numCorners, numCorners + 2, numCorners + 2 * piece.size());

        const int leftId = builder_.reserveId(), rightId = builder_.reserveId();
        std::vector<std::vector<EdgeUse>> leftLoops, rightLoops;
        for (const PanelLoop& loop : piece) addCrossFaces(loop, leftLoops.emplace_back(), rightLoops.emplace_back());
        const XYZ &x = frame_.getXVec(), &y = frame_.getYVec(), &toRight = frame_.getNorm();
        const double halfThickness = ends_[0].front().v;
        builder_
            .beginFace(Plane(x, -y, -toRight, frame_.getOrigin() - toRight * halfThickness), {FaceHist::Start, madeBy_})
            .setId(leftId);
        for (std::vector<EdgeUse>& uses : leftLoops) {
            std::reverse(uses.begin(), uses.end());
            builder_.addLoop(uses, &uses == &leftLoops[0]);
        }
        builder_.beginFace(Plane(x, y, toRight, frame_.getOrigin() + toRight * halfThickness), {FaceHist::End, madeBy_})
            .setId(rightId);
        for (const std::vector<EdgeUse>& uses : rightLoops) builder_.addLoop(uses, &uses == &rightLoops[0]);
    }

    void finish() { builder_.finish(); }

private:
    // The edges at a corner of the elevation, from the left side of the panel to the right one. They and their points
    // are numbered consecutively.
    struct Rung {
        int firstPoint, firstEdge, numEdges;
    };

    int addPoint(UV position, double distanceToLeft) {
        return builder_.addPoint(frame_.toXYZ(position) - frame_.getNorm() * distanceToLeft);
    }

    // Adds the edges across the panel at a corner of the elevation.
    Rung makeRung(const PanelLoop& loop, std::size_t i) {
        const PanelCorner &corner = loop[i], &before = loop[(i + loop.size() - 1) % loop.size()];
        const int end = corner.end >= 0 ? corner.end : before.end;
        Rung rung{};
        if (end < 0) {
            rung = {addPoint(corner.position, ends_[0].front().v), 0, 1};
            addPoint(corner.position, ends_[0].back().v);
        } else {
            // An end may be oblique in plan, or have steps. A sloping edge is extended to each point of the end.
            const UV otherCorner = corner.end >= 0 ? before.position : loop[(i + 1) % loop.size()].position;
            const double slope = (corner.position.v - otherCorner.v) / (corner.position.u - otherCorner.u);
            const auto extend = [&](UV p) { return UV{p.u, corner.position.v + slope * (p.u - corner.position.u)}; };
            rung = {addPoint(extend(ends_[end][0]), ends_[end][0].v), 0, static_cast<int>(ends_[end].size()) - 1};
            for (int k = 1; k <= rung.numEdges; ++k) addPoint(extend(ends_[end][k]), ends_[end][k].v);
        }
        rung.firstEdge = builder_.addEdge(rung.firstPoint, rung.firstPoint + 1);
        for (int k = 1; k < rung.numEdges; ++k) builder_.addEdge(rung.firstPoint + k, rung.firstPoint + k + 1);
        return rung;
    }

    // Adds a face for each edge of the elevation or, at an end of the panel, one for each segment of this end in plan.
    void addCrossFaces(const PanelLoop& loop, std::vector<EdgeUse>& leftLoop, std::vector<EdgeUse>& rightLoop) {
        rungs_.clear();
        for (std::size_t i = 0; i < loop.size(); ++i) rungs_.push_back(makeRung(loop, i));
        for (std::size_t i = 0; i < loop.size(); ++i) {
            const Rung &from = rungs_[i], &to = rungs_[(i + 1) % loop.size()];
            int edge = builder_.addEdge(from.firstPoint, to.firstPoint);
            leftLoop.push_back({edge, true});
            if (loop[i].end < 0) {
                edge = addFace(loop[i].hist, from, to, edge);
            } else {
                const auto part = [](const Rung& rung, int k) {
                    return Rung{rung.firstPoint + k, rung.firstEdge + k, 1};
                };
                for (int k = 0; k < from.numEdges; ++k) edge = addFace(loop[i].hist, part(from, k), part(to, k), edge);
            }
            rightLoop.push_back({edge, false});
        }
    }

    // Adds a face bounded by two rungs and two edges between them: `nearEdge`, and a new one, which is returned.
    int addFace(const FaceHist& hist, const Rung& from, const Rung& to, int nearEdge) {
        const int lastPoint = from.firstPoint + from.numEdges,
                  farEdge = builder_.addEdge(lastPoint, to.firstPoint + to.numEdges);
        const XYZ origin = builder_.getPoint(from.firstPoint);
        const XYZ x = vecNormalized(builder_.getPoint(to.firstPoint) - origin);
        const XYZ normal = vecNormalized(vecCross(x, builder_.getPoint(lastPoint) - origin));
        uses_.assign(1, {nearEdge, false});
        for (int k = 0; k < to.numEdges; ++k) uses_.push_back({to.firstEdge + k, false});
        uses_.push_back({farEdge, true});
        for (int k = from.numEdges; k-- > 0;) uses_.push_back({from.firstEdge + k, true});
        builder_.beginFace(Plane(x, vecCross(normal, x), normal, origin), hist);
        builder_.addLoop(uses_, true);
        return farEdge;
    }

    GeometryBuilder builder_;
    const Plane& frame_;
    const std::array<Panel::End, 2>& ends_;
    const int madeBy_;
    std::vector<Rung> rungs_;
    std::vector<EdgeUse> uses_;
};

// Returns the largest distance of an end along the panel or, if `sign` is negative, the smallest.
double findFarthest(const Panel::End& end, double sign) {
    double distance = sign * end.front().u;
    for (const UV p : end) distance = std::max(distance, sign * p.u);
    return sign * distance;
}

}    // namespace

Panel::Panel(const Plane& frame, std::array<End, 2> ends, double bottom, double top, int madeByElement)
    : frame_(frame), ends_(std::move(ends)),
      whole_{{findFarthest(ends_[0], 1), bottom}, {findFarthest(ends_[1], -1), top}, madeByElement} {}

bool Panel::cut(UV a, UV b, int madeByElement) {
    constexpr std::size_t kMaxCells = 4'000'000;    // of the grid formed by the sides of all cuts
    if (!pieces_.empty() || lines_[0].size() * lines_[1].size() > kMaxCells) return false;
    PanelRect cut{{std::min(a.u, b.u), std::min(a.v, b.v)}, {std::max(a.u, b.u), std::max(a.v, b.v)}, madeByElement};
    // Returns whether a side of the cut lies in an oblique end, where one side of the panel is longer than the other.
    const auto isInEnd = [&](double position, int end) {
        const double inwards = end == 0 ? 1 : -1, innerLimit = end == 0 ? whole_.low.u : whole_.high.u;
        return inwards * position > inwards * findFarthest(ends_[end], -inwards) + kVertexTolerance &&
               inwards * position <= inwards * innerLimit + kVertexTolerance;
    };
    for (const double position : {cut.low.u, cut.high.u})
        if (isInEnd(position, 0) || isInEnd(position, 1)) return false;

    // Cuts that nearly reach the border, or cross it, end there.
    const auto snap = [](double& position, double low, double high) {
        if (position <= low + kVertexTolerance) position = low;
        if (position >= high - kVertexTolerance) position = high;
    };
    for (UV* corner : {&cut.low, &cut.high}) {
        snap(corner->u, whole_.low.u, whole_.high.u);
        snap(corner->v, whole_.low.v, whole_.high.v);
    }
    if (!(cut.low.u < cut.high.u && cut.low.v < cut.high.v)) return true;
    cuts_.push_back(cut);
    const auto addLine = [](std::vector<double>& lines, double position) {
        const auto at = std::lower_bound(lines.begin(), lines.end(), position);
        if (at == lines.end() || *at != position) lines.insert(at, position);
    };
    for (const UV corner : {cut.low, cut.high}) {
        addLine(lines_[0], corner.u);
        addLine(lines_[1], corner.v);
    }
    return true;
}

void Panel::make(Geometry& solid) const {
    PanelMaker maker(solid, frame_, ends_, whole_.madeBy);
    if (pieces_.empty())
        for (const PanelPiece& piece : cutRectangles(whole_, cuts_)) maker.addPiece(piece);
    for (const PanelPiece& piece : pieces_) maker.addPiece(piece);
    maker.finish();
}
