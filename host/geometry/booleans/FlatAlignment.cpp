#include "host/geometry/booleans/FlatAlignment.h"

#include <algorithm>

namespace {

// The corners of the box in which both solids are.
std::array<XYZ, 8> findCommonCorners(const BBox& a, const BBox& b) {
    std::array<XYZ, 8> corners;
    for (int i = 0; i < 8; ++i)
        for (int axis = 0; axis < 3; ++axis)
            corners[i][axis] = i >> axis & 1 ? std::min(a.max[axis], b.max[axis]) : std::max(a.min[axis], b.min[axis]);
    return corners;
}

// How far two planes are from each other at the farthest of some places.
double findGap(const FlatFace& a, const FlatFace& b, std::span<const XYZ> places) {
    const double way = vecDot(a.normal, b.normal) > 0 ? 1 : -1;
    double gap = 0;
    for (const XYZ& p : places)
        gap = std::max(gap, std::abs(vecDot(p, a.normal) - a.offset - way * (vecDot(p, b.normal) - b.offset)));
    return gap;
}

// The faces of a solid by how far their planes are from some place: those that nearly coincide are side by side.
class FacesByDistance {
public:
    FacesByDistance(FlatSolid& solid, const XYZ& place) : place_(place) {
        for (FlatFace& face : solid.faces) sorted_.emplace_back(getDistance(face), &face);
        std::ranges::sort(sorted_);
    }

    template <class Function>
    void forEachNear(const FlatFace& plane, const Function& function) const {
        const double distance = getDistance(plane);
        for (auto next = std::ranges::lower_bound(sorted_, distance - kVertexTolerance, {}, &Entry::first);
             next != sorted_.end() && next->first <= distance + kVertexTolerance; ++next)
            if (std::abs(vecDot(next->second->normal, plane.normal)) >= 0.999) function(*next->second);
    }

private:
    using Entry = std::pair<double, FlatFace*>;
    double getDistance(const FlatFace& face) const { return std::abs(vecDot(place_, face.normal) - face.offset); }

    const XYZ place_;
    std::vector<Entry> sorted_;
};

void moveInto(const FlatFace& plane, FlatFace& moved) {
    const double way = vecDot(plane.normal, moved.normal) > 0 ? 1 : -1;
    moved.normal = plane.normal * way;
    moved.offset = plane.offset * way;
}

// Whether the other face ends a gap before this one that is thinner than a vertex.
bool endsThinGap(const FlatSolid& solid, const FlatFace& face, const FlatFace& other, const PointPool& points) {
    if (vecDot(face.normal, other.normal) > 0) return false;
    BBox boxes[2];
    for (const int corner : solid.getCorners(other)) {
        const double height = vecDot(points[corner], face.normal) - face.offset;
        if (height < -points.getTolerance() || height > kVertexTolerance) return false;
        boxes[0].add(points[corner]);
    }
    for (const int corner : solid.getCorners(face)) boxes[1].add(points[corner]);
    return bboxesOverlap(boxes[0], boxes[1], kVertexTolerance);
}

bool closeThinGaps(FlatSolid& solid, const FacesByDistance& faces, const PointPool& points) {
    bool isAnyClosed = false;
    for (const FlatFace& face : solid.faces)
        faces.forEachNear(face, [&](FlatFace& other) {
            if (!endsThinGap(solid, face, other, points)) return;
            isAnyClosed = isAnyClosed || std::abs(face.offset + other.offset) > points.getTolerance();
            moveInto(face, other);
        });
    return isAnyClosed;
}

}    // namespace

bool alignPlanes(FlatSolid& solid, const BBox& solidBox, FlatSolid& tool, const BBox& toolBox,
                 const PointPool& points) {
    const std::array<XYZ, 8> places = findCommonCorners(solidBox, toolBox);
    // Planes that nearly coincide are equally far from the middle of these places.
    const FacesByDistance faces(solid, (places.front() + places.back()) / 2);
    const bool isAnyClosed = closeThinGaps(solid, faces, points);
    for (FlatFace& moved : tool.faces) {
        // All of the face must stay: a wall that goes on at an angle of one degree shares but its end
        // with the one before.
        std::vector<XYZ> all(places.begin(), places.end());
        for (const int corner : tool.getCorners(moved)) all.push_back(points[corner]);
        const FlatFace* nearest = nullptr;
        double least = kVertexTolerance;
        faces.forEachNear(moved, [&](const FlatFace& face) {
            if (const double gap = findGap(face, moved, all); gap < least) least = gap, nearest = &face;
        });
        if (nearest) moveInto(*nearest, moved);
    }
    return isAnyClosed;
}

namespace {

struct Corner {
    XYZ place, ways[3];    // it went these ways, each along the planes in which it lay already
    int numWays = 0, number = -1;

    void moveInto(const FlatFace& face, double leastAngle) {
        if (numWays == 3) return;
        XYZ way = face.normal;
        for (int i = 0; i < numWays; ++i) way -= ways[i] * vecDot(way, ways[i]);
        const double size = vecLength(way);
        if (size <= leastAngle) return;
        way = ways[numWays++] = way / size;
        place += way * ((face.offset - vecDot(place, face.normal)) / size);
    }
};

}    // namespace

void settleCorners(FlatSolid& solid, const PointPool& given, PointPool& points) {
    std::vector<Corner> corners(given.size());
    for (int i = 0; i < given.size(); ++i) corners[i].place = given[i];
    // Where more than three planes meet, those at large angles say most clearly where.
    for (const double leastAngle : {0.1, 1e-3})
        for (const FlatFace& face : solid.faces)
            for (const int number : solid.getCorners(face)) corners[number].moveInto(face, leastAngle);
    for (int& number : solid.corners) {
        Corner& corner = corners[number];
        if (corner.number < 0) corner.number = points.numberOf(corner.place);
        number = corner.number;
    }
}

void alignToFlatFaces(const Geometry& solid, Geometry& tool) {
    BBox solidBox, toolBox;
    if (solid.computeBBoxes(solidBox) || tool.computeBBoxes(toolBox)) return;
    const std::array<XYZ, 8> places = findCommonCorners(solidBox, toolBox);
    const XYZ middle = (places.front() + places.back()) / 2;
    const auto flatten = [](const Face& face) {
        const Plane& plane = face.getPlane();
        return FlatFace{plane.getNorm(), vecDot(plane.getOrigin(), plane.getNorm())};
    };
    std::vector<FlatFace> planes;
    for (const Face& face : solid.faces())
        if (face.isPlanar()) planes.push_back(flatten(face));
    for (std::size_t f = 0; f < tool.faces().size(); ++f) {
        if (!tool.faces()[f].isPlanar()) continue;
        const FlatFace from = flatten(tool.faces()[f]);
        for (const FlatFace& to : planes) {
            const double way = vecDot(to.normal, from.normal) > 0 ? 1 : -1, gap = findGap(to, from, places);
            if (std::abs(vecDot(to.normal, from.normal)) < 0.999 || gap >= kVertexTolerance || gap <= 1e-9) continue;
            const XYZ axis = vecCross(from.normal, to.normal * way);
            const double angle = vecLength(axis);    // as good as its sine, so small it is
            Trf move = angle > 1e-12 ? Trf::rotation(axis / angle, angle) : Trf();
            move.origin = middle - move.vector(middle) +
                          to.normal * (to.offset - way * from.offset - vecDot(middle, to.normal - from.normal * way));
            if (tool.transform(move)) return;
            break;
        }
    }
}
