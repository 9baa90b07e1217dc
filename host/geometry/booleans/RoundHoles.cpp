// Where no edge is near, such a hole is four flat faces between two round ones. Their edges are arcs on the cylinders, and
// lines.
#include "host/geometry/booleans/RoundHoles.h"

#include <algorithm>

#include "host/geometry/polygons/NearPairs.h"
#include "host/geometry/solids/GeometryBuilder.h"

namespace {

constexpr double kClear = 0.02;    // more than triangles stray from a curve

struct Box {
    struct Axis {
        XYZ way;
        double half = 0;                     // how far it reaches from the centre
        const Face* ends[2] = {};            // where the way comes from, and where it leads
    };
    Axis axes[3];
    XYZ center;

    Err read(const Geometry& solid) {
        if (solid.faces().size() != 6 || solid.points().size() != 8) return 1;
        for (const XYZ& p : solid.points()) center += p / 8;
        int found = 0;
        for (const Face& face : solid.faces()) {
            if (!face.isPlanar()) return 1;
            const XYZ normal = face.getOutwardNormal();
            Axis* axis = std::find_if(axes, axes + found, [&](const Axis& known) { return vecsAreParallel(known.way, normal); });
            if (axis == axes + found) {
                if (found == 3) return 1;
                axes[found++] = {normal, vecDot(face.getPlane().getOrigin() - center, normal)};
            }
            const Face*& end = axis->ends[vecDot(axis->way, normal) > 0];
            if (end) return 1;
            end = &face;
        }
        const auto isSquare = [&](int a, int b) { return std::abs(vecDot(axes[a].way, axes[b].way)) < 1e-9; };
        return isSquare(0, 1) && isSquare(1, 2) && isSquare(0, 2) ? 0 : 1;
    }

    double getReach(const XYZ& way) const {
        double reach = 0;
        for (const Axis& axis : axes) reach += axis.half * std::abs(vecDot(axis.way, way));
        return reach;
    }
    bool isApartFrom(const Box& other) const {
        const auto isApartAlong = [&](const Axis& axis) {
            return std::abs(vecDot(other.center - center, axis.way)) > getReach(axis.way) + other.getReach(axis.way) + kClear;
        };
        return std::ranges::any_of(axes, isApartAlong) || std::ranges::any_of(other.axes, isApartAlong);
    }
};

// Seen from the cylinders' axis: out through the wall, aside, and along the axis.
struct Hole {
    Box::Axis out, aside, along;
    XYZ middle;                           // of the cylinders, at the height of the box's centre
    double from = 0, to = 0;              // where the box begins and ends, on the way out
    double left = 0, right = 0;
    struct Wall { std::size_t face; double radius; } walls[2] = {};    // the inner one, and the outer one

    bool isSeen() const { return along.half > 0; }
    static double getDepth(double radius, double place) { return std::sqrt(radius * radius - place * place); }
    XYZ getPoint(double radius, double place, double height) const { return middle + out.way * getDepth(radius, place) + aside.way * place + along.way * height; }
    XYZ getCorner(int wall, int side, int end) const { return getPoint(walls[wall].radius, side ? right : left, end ? along.half : -along.half); }
    // The part of a circle between two places beside its middle.
    static double getSegment(double radius, double place) { return (place * getDepth(radius, place) + radius * radius * std::asin(place / radius)) / 2; }
    double getVolume() const {
        double area = 0;
        for (const int wall : {0, 1}) area += (wall ? 1 : -1) * (getSegment(walls[wall].radius, right) - getSegment(walls[wall].radius, left));
        return area * 2 * along.half;
    }
};

class HoleFinder {
public:
    explicit HoleFinder(const Geometry& solid) : solid_(solid) {
        for (const Face& face : solid.faces()) {
            BBox box;
            for (int l = 0; l < face.numLoops(); ++l)
                for (const XYZ& p : face.getLoop(l).getPoints()) box.add(p);
            boxes_.push_back(box);
        }
        for (const Edge& edge : solid.edges()) edges_.push_back(edge.getEdgePntXyz());
    }

    Err find(const Box& box, const BBox& reach, Hole& hole) const { return comesNearEdges(box) || findWalls(box, reach, hole) ? 1 : 0; }

private:
    bool comesNearEdges(const Box& box) const {
        return std::ranges::any_of(edges_, [&](const std::vector<XYZ>& edge) {
            for (std::size_t i = 1; i < edge.size(); ++i) {
                const XYZ from = edge[i - 1] - box.center, to = edge[i] - box.center;
                if (std::ranges::none_of(box.axes, [&](const Box::Axis& axis) {
                        const auto [low, high] = std::minmax({vecDot(from, axis.way), vecDot(to, axis.way)});
                        return low > axis.half + kClear || high < -axis.half - kClear;
                    })) return true;
            }
            return false;
        });
    }

    // Nothing but two round walls about one axis may be there.
    Err findWalls(const Box& box, const BBox& reach, Hole& hole) const {
        int walls = 0;
        for (std::size_t f = 0; f < boxes_.size(); ++f) {
            if (!bboxesOverlap(boxes_[f], reach, kClear)) continue;
            const Face& face = solid_.faces()[f];
            if (face.isPlanar()) {
                if (std::abs(face.getPlane().signedDistance(box.center)) < box.getReach(face.getPlane().getNorm()) + kClear) return 1;
                continue;
            }
            const auto* const round = dynamic_cast<const CylSurf*>(&face.getSurface());
            if (!round || (!hole.isSeen() && lookFromAxis(box, *round, hole))) return 1;
            const XYZ offset = round->getCenter() - hole.middle;
            if (!vecsAreParallel(round->getAxis(), hole.along.way) || vecLength(offset - hole.along.way * vecDot(offset, hole.along.way)) > kVertexTolerance) return 1;
            // A ring has other faces, whose boxes reach here, too.
            if (std::max(std::abs(hole.left), std::abs(hole.right)) > 0.95 * round->getRadius()) return 1;    // it would hardly leave the wall again
            if (!isOnWall(hole.getPoint(round->getRadius(), (hole.left + hole.right) / 2, 0), face, *round)) continue;
            if (walls == 2) return 1;
            hole.walls[walls++] = {f, round->getRadius()};
        }
        if (walls != 2) return 1;
        if (hole.walls[0].radius > hole.walls[1].radius) std::swap(hole.walls[0], hole.walls[1]);
        return goesThrough(hole) ? 0 : 1;
    }

    // Whether an odd number of edges lies behind it, along the axis. None is near.
    static bool isOnWall(const XYZ& place, const Face& face, const CylSurf& round) {
        const XYZ &axis = round.getAxis(), fromAxis = place - round.getCenter();
        const XYZ out = vecNormalized(fromAxis - axis * vecDot(fromAxis, axis)), aside = vecCross(axis, out);
        bool isWithin = false;
        for (int l = 0; l < face.numLoops(); ++l) {
            const std::vector<XYZ> loop = face.getLoop(l).getPoints();
            for (std::size_t i = 0; i < loop.size(); ++i) {
                const XYZ from = loop[i] - place, to = loop[(i + 1) % loop.size()] - place;
                const double left = vecDot(from, aside), right = vecDot(to, aside);
                if ((left < 0) == (right < 0)) continue;
                const XYZ crossing = from + (to - from) * (left / (left - right));
                const bool isOnThisSide = vecDot(crossing, out) > -round.getRadius();
                isWithin ^= isOnThisSide && vecDot(crossing, axis) > 0;
            }
        }
        return isWithin;
    }

    static Err lookFromAxis(const Box& box, const CylSurf& round, Hole& hole) {
        const Box::Axis* const along = std::ranges::find_if(box.axes, [&](const Box::Axis& axis) { return vecsAreParallel(axis.way, round.getAxis()); });
        if (along == std::end(box.axes)) return 1;
        hole.along = *along;
        hole.middle = round.getCenter() + along->way * vecDot(box.center - round.getCenter(), along->way);
        const XYZ toBox = box.center - hole.middle;
        Box::Axis others[2];
        std::ranges::copy_if(box.axes, others, [&](const Box::Axis& axis) { return &axis != along; });
        const bool isFirst = std::abs(vecDot(toBox, others[0].way)) > std::abs(vecDot(toBox, others[1].way));
        hole.out = others[!isFirst], hole.aside = others[isFirst];
        // So that they make a right-handed frame.
        if (vecDot(toBox, hole.out.way) < 0) turn(hole.out);
        if (vecDot(vecCross(hole.out.way, hole.aside.way), hole.along.way) < 0) turn(hole.aside);
        const double out = vecDot(toBox, hole.out.way), aside = vecDot(toBox, hole.aside.way);
        hole.from = out - hole.out.half, hole.to = out + hole.out.half;
        hole.left = aside - hole.aside.half, hole.right = aside + hole.aside.half;
        return 0;
    }

    static void turn(Box::Axis& axis) {
        axis.way = -axis.way;
        std::swap(axis.ends[0], axis.ends[1]);
    }

    // Out of both walls, not into the far side of the ring, and with the solid between the walls.
    bool goesThrough(const Hole& hole) const {
        const double aside = std::max(std::abs(hole.left), std::abs(hole.right)), least = hole.left < 0 && hole.right > 0 ? 0 : std::min(std::abs(hole.left), std::abs(hole.right));
        const double inner = Hole::getDepth(hole.walls[0].radius, aside);
        if (hole.from > inner - kClear || hole.from < kClear - inner || hole.to < Hole::getDepth(hole.walls[1].radius, least) + kClear) return false;
        return solid_.faces()[hole.walls[0].face].isReversed() && !solid_.faces()[hole.walls[1].face].isReversed();
    }

    const Geometry& solid_;
    std::vector<BBox> boxes_;    // of the faces
    std::vector<std::vector<XYZ>> edges_;
};

// Adds the sides of a hole. The round walls get theirs later, all at once.
void addSides(Geometry& solid, const Hole& hole, std::vector<GeometryBuilder::Hole>& holes) {
    GeometryBuilder builder(solid);
    int points[2][2][2], across[2][2], upright[2][2], arcs[2][2];    // by wall, side and end, but for one of them
    for (const int wall : {0, 1})
        for (const int side : {0, 1})
            for (const int end : {0, 1}) points[wall][side][end] = builder.addPoint(hole.getCorner(wall, side, end));
    for (const int a : {0, 1})
        for (const int b : {0, 1}) {
            across[a][b] = builder.addEdge(points[0][a][b], points[1][a][b]);
            upright[a][b] = builder.addEdge(points[a][b][0], points[a][b][1]);
            const double radius = hole.walls[a].radius;
            const XYZ middle = hole.middle + hole.along.way * (b ? hole.along.half : -hole.along.half);
            arcs[a][b] = builder.addEdge(points[a][0][b], points[a][1][b],
                                         std::make_shared<GArc>(middle, radius, hole.out.way, hole.aside.way, std::asin(hole.left / radius), std::asin(hole.right / radius)));
        }
    // Each of the box's sides, seen from within the hole.
    const auto addSide = [&](const Face& toolSide, const XYZ& normal, const XYZ& x, const XYZ& origin, std::initializer_list<EdgeUse> uses) {
        builder.beginFaceLike(toolSide, Plane(x, vecCross(normal, x), normal, origin));
        builder.addLoop({uses.begin(), uses.size()}, true);
    };
    const XYZ &out = hole.out.way, &aside = hole.aside.way, &along = hole.along.way;
    addSide(*hole.along.ends[0], along, out, hole.getCorner(0, 0, 0), {{across[0][0], false}, {arcs[1][0], false}, {across[1][0], true}, {arcs[0][0], true}});
    addSide(*hole.along.ends[1], -along, out, hole.getCorner(0, 0, 1), {{arcs[0][1], false}, {across[1][1], false}, {arcs[1][1], true}, {across[0][1], true}});
    addSide(*hole.aside.ends[0], aside, out, hole.getCorner(0, 0, 0), {{upright[0][0], false}, {across[0][1], false}, {upright[1][0], true}, {across[0][0], true}});
    addSide(*hole.aside.ends[1], -aside, out, hole.getCorner(0, 1, 0), {{across[1][0], false}, {upright[1][1], false}, {across[1][1], true}, {upright[0][1], true}});
    builder.finish();
    holes.push_back({hole.walls[0].face, {{arcs[0][0], false}, {upright[0][1], false}, {arcs[0][1], true}, {upright[0][0], true}}});
    holes.push_back({hole.walls[1].face, {{upright[1][0], false}, {arcs[1][1], false}, {upright[1][1], true}, {arcs[1][0], true}}});
}

struct Candidate {
    std::size_t tool;
    Box box;
    BBox reach;
};

// Boxes with which no other tool meets.
std::vector<Candidate> findSeparateBoxes(std::span<const Geometry* const> tools) {
    std::vector<Candidate> all(tools.size());
    std::vector<BBox> reaches(tools.size());
    std::vector<bool> isSeparate(tools.size());
    for (std::size_t i = 0; i < tools.size(); ++i) {
        isSeparate[i] = !tools[i]->computeBBoxes(reaches[i]) && !all[i].box.read(*tools[i]);
        all[i].tool = i, all[i].reach = reaches[i];
    }
    for (const auto& [a, b] : findNearPairs(reaches, kClear))
        if (!isSeparate[a] || !isSeparate[b] || !all[a].box.isApartFrom(all[b].box)) isSeparate[a] = isSeparate[b] = false;
    std::erase_if(all, [&](const Candidate& candidate) { return !isSeparate[candidate.tool]; });
    return all;
}

}  // namespace

std::vector<std::size_t> findRoundHoles(const Geometry& solid, std::span<const Geometry* const> tools) {
    const auto isRound = [](const Face& face) { return face.getSurface().getType() == SurfaceType::Cylinder; };
    std::vector<std::size_t> found;
    if (std::ranges::count_if(solid.faces(), isRound) < 2) return found;
    const HoleFinder finder(solid);
    for (const Candidate& candidate : findSeparateBoxes(tools)) {
        Hole hole;
        if (finder.find(candidate.box, candidate.reach, hole) == 0) found.push_back(candidate.tool);
    }
    return found;
}

std::vector<std::size_t> cutRoundHoles(Geometry& solid, std::span<const Geometry* const> tools) {
    std::vector<bool> isCut(tools.size());
    std::vector<Hole> found;
    const HoleFinder finder(solid);
    for (const Candidate& candidate : findSeparateBoxes(tools)) {
        Hole hole;
        if (finder.find(candidate.box, candidate.reach, hole)) continue;
        found.push_back(hole);
        isCut[candidate.tool] = true;
    }
    double volume = solid.getVolume();
    std::vector<GeometryBuilder::Hole> holes;
    for (const Hole& hole : found) {
        addSides(solid, hole, holes);
        volume -= hole.getVolume();
    }
    if (!holes.empty()) {
        GeometryBuilder(solid).addHoles(std::move(holes));
        GeometryBuilder::setVolume(solid, volume);
    }
    std::vector<std::size_t> left;
    for (std::size_t i = 0; i < tools.size(); ++i)
        if (!isCut[i]) left.push_back(i);
    return left;
}
