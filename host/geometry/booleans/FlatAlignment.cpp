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

// The point in three planes; of several planes, in the three that meet at the largest angles.
bool findMeeting(const std::vector<const FlatFace*>& planes, XYZ& point) {
    double best = 1e-3;
    for (std::size_t i = 0; i < planes.size(); ++i)
        for (std::size_t j = i + 1; j < planes.size(); ++j) {
            const FlatFace &a = *planes[i], &b = *planes[j];
            const XYZ ab = vecCross(a.normal, b.normal);
            for (std::size_t k = j + 1; k < planes.size(); ++k) {
                const FlatFace& c = *planes[k];
                const double size = vecDot(ab, c.normal);
                if (std::abs(size) <= best) continue;
                best = std::abs(size);
                point = (vecCross(b.normal, c.normal) * a.offset + vecCross(c.normal, a.normal) * b.offset + ab * c.offset) / size;
            }
        }
    return best > 1e-3;
}

}  // namespace

void alignPlanes(const FlatSolid& solid, const BBox& solidBox, FlatSolid& tool, const BBox& toolBox, PointPool& points) {
    const std::array<XYZ, 8> places = findCommonCorners(solidBox, toolBox);
    // Planes that nearly coincide are equally far from the middle of these places.
    const XYZ middle = (places.front() + places.back()) / 2;
    const auto getDistance = [&](const FlatFace& face) { return std::abs(vecDot(middle, face.normal) - face.offset); };
    std::vector<std::pair<double, const FlatFace*>> byDistance;
    for (const FlatFace& face : solid.faces) byDistance.emplace_back(getDistance(face), &face);
    std::ranges::sort(byDistance);
    std::vector<FlatFace> aligned = tool.faces;
    std::vector<bool> isMoved(tool.faces.size(), false);
    for (std::size_t f = 0; f < aligned.size(); ++f) {
        const FlatFace* nearest = nullptr;
        double least = kVertexTolerance;
        const double distance = getDistance(tool.faces[f]);
        for (auto next = std::ranges::lower_bound(byDistance, distance - kVertexTolerance, {}, &std::pair<double, const FlatFace*>::first);
             next != byDistance.end() && next->first <= distance + kVertexTolerance; ++next) {
            const FlatFace& face = *next->second;
            if (std::abs(vecDot(face.normal, aligned[f].normal)) < 0.999) continue;
            if (const double gap = findGap(face, tool.faces[f], places); gap < least) least = gap, nearest = &face;
        }
        constexpr double kSamePlane = 1e-8;
        if (!nearest || least <= kSamePlane) continue;
        const double way = vecDot(nearest->normal, aligned[f].normal) > 0 ? 1 : -1;
        aligned[f].normal = nearest->normal * way;
        aligned[f].offset = nearest->offset * way;
        isMoved[f] = true;
    }
    if (std::none_of(isMoved.begin(), isMoved.end(), [](bool moved) { return moved; })) return;

    // Corners of moved faces go where their planes meet now.
    struct Corner { std::vector<const FlatFace*> planes; bool isMoved = false; int becomes = -1; };
    std::vector<Corner> corners(points.size());
    for (std::size_t f = 0; f < aligned.size(); ++f)
        for (int i = tool.loopStarts[aligned[f].firstLoop]; i < tool.loopStarts[aligned[f].endLoop]; ++i) {
            Corner& corner = corners[tool.corners[i]];
            corner.planes.push_back(&aligned[f]);
            corner.isMoved = corner.isMoved || isMoved[f];
        }
    std::vector<int> moved = tool.corners;
    for (int& number : moved) {
        Corner& corner = corners[number];
        if (!corner.isMoved) continue;
        if (corner.becomes < 0) {
            XYZ point;
            if (!findMeeting(corner.planes, point)) return;
            for (const FlatFace* plane : corner.planes)
                if (std::abs(vecDot(point, plane->normal) - plane->offset) > 1e-7) return;    // it would bend the others
            corner.becomes = points.numberOf(point);
        }
        number = corner.becomes;
    }
    tool.corners = std::move(moved);
    tool.faces = std::move(aligned);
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
            move.origin = middle - move.vector(middle) + to.normal * (to.offset - way * from.offset - vecDot(middle, to.normal - from.normal * way));
            if (tool.transform(move)) return;
            break;
        }
    }
}
