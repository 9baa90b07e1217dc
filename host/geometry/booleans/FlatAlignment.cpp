#include "host/geometry/booleans/FlatAlignment.h"

#include <algorithm>
#include <functional>

#include "host/geometry/polygons/NearPairs.h"

namespace {

std::array<XYZ, 8> findIntersectionCorners(const BBox& a, const BBox& b) {
    std::array<XYZ, 8> corners;
    for (int i = 0; i < 8; ++i)
        for (int axis = 0; axis < 3; ++axis)
            corners[i][axis] = i >> axis & 1 ? std::min(a.max[axis], b.max[axis]) : std::max(a.min[axis], b.min[axis]);
    return corners;
}

// Returns the largest distance between two planes, measured at each of the points.
double findGap(const FlatFace& a, const FlatFace& b, std::span<const XYZ> points) {
    const double sign = vecDot(a.normal, b.normal) > 0 ? 1 : -1;
    double gap = 0;
    for (const XYZ& p : points)
        gap = std::max(gap, std::abs(vecDot(p, a.normal) - a.offset - sign * (vecDot(p, b.normal) - b.offset)));
    return gap;
}

// Moves a face into the plane of another one, without reversing it.
void moveInto(const FlatFace& plane, FlatFace& face) {
    const double sign = vecDot(plane.normal, face.normal) > 0 ? 1 : -1;
    face.normal = plane.normal * sign;
    face.offset = plane.offset * sign;
}

// Moves a face into the nearest of the planes, if the two are less than kVertexTolerance apart at all of the points.
// `minCosine` limits the angle between the two.
void moveIntoNearest(std::span<const FlatFace* const> planes, double minCosine, std::span<const XYZ> points,
                     FlatFace& face) {
    const FlatFace* nearest = nullptr;
    double smallestGap = kVertexTolerance;
    for (const FlatFace* const plane : planes) {
        if (std::abs(vecDot(plane->normal, face.normal)) < minCosine) continue;
        if (const double gap = findGap(*plane, face, points); gap < smallestGap) smallestGap = gap, nearest = plane;
    }
    if (nearest) moveInto(*nearest, face);
}

// Whether the two faces bound a gap thinner than kVertexTolerance.
bool areSidesOfThinGap(const FlatSolid& solid, const FlatFace& face, const FlatFace& other, const PointPool& points) {
    return vecDot(face.normal, other.normal) <= -0.999 && std::ranges::all_of(solid.getCorners(other), [&](int corner) {
               const double height = vecDot(points[corner], face.normal) - face.offset;
               return height >= -points.getTolerance() && height <= kVertexTolerance;
           });
}

// Moves the faces on both sides of each gap thinner than kVertexTolerance into one plane.
void closeThinGaps(FlatSolid& solid, const PointPool& points) {
    std::vector<BBox> boxes(solid.faces.size());
    for (std::size_t f = 0; f < boxes.size(); ++f)
        for (const int corner : solid.getCorners(solid.faces[f])) boxes[f].add(points[corner]);
    bool isAnyClosed = false;
    for (const auto& [a, b] : findNearPairs(boxes))
        for (const auto& [f, o] : {std::pair(a, b), {b, a}}) {
            const FlatFace& face = solid.faces[f];
            FlatFace& other = solid.faces[o];
            if (!areSidesOfThinGap(solid, face, other, points)) continue;
            isAnyClosed = isAnyClosed || std::abs(face.offset + other.offset) > points.getTolerance();
            moveInto(face, other);
        }
    // The faces on both sides of a closed gap are still there, and must be removed even if the tool is elsewhere.
    if (isAnyClosed)
        for (FlatFace& face : solid.faces) face.mayChange = true;
}

}    // namespace

void alignPlanes(FlatSolid& solid, const BBox& solidBox, FlatSolid& tool, const BBox& toolBox,
                 const PointPool& points) {
    closeThinGaps(solid, points);
    const std::array<XYZ, 8> corners = findIntersectionCorners(solidBox, toolBox);
    // Planes that nearly coincide are almost equally far from the middle of these corners.
    const XYZ middle = (corners.front() + corners.back()) / 2;
    const auto getDistance = [&](const FlatFace& face) { return std::abs(vecDot(middle, face.normal) - face.offset); };
    std::vector<std::pair<double, const FlatFace*>> facesByDistance;
    for (const FlatFace& face : solid.faces) facesByDistance.emplace_back(getDistance(face), &face);
    std::ranges::sort(facesByDistance);
    std::vector<const FlatFace*> planes;
    for (FlatFace& toolFace : tool.faces) {
        // The whole face must be near the plane. The sides of two walls that meet at an angle of one degree are near
        // each other only where the walls meet.
        std::vector<XYZ> measuredPoints(corners.begin(), corners.end());
        for (const int corner : tool.getCorners(toolFace)) measuredPoints.push_back(points[corner]);
        const double distance = getDistance(toolFace);
        planes.clear();
        for (auto next = std::ranges::lower_bound(facesByDistance, distance - kVertexTolerance, {},
                                                  &std::pair<double, const FlatFace*>::first);
             next != facesByDistance.end() && next->first <= distance + kVertexTolerance; ++next)
            planes.push_back(next->second);
        moveIntoNearest(planes, 0.999, measuredPoints, toolFace);
    }
}

void mergePlanes(FlatSolid& solid, FlatSolid& tool, const PointPool& points) {
    struct SizedFace {
        FlatFace* face;
        double size;
        std::vector<XYZ> corners;
    };
    std::vector<SizedFace> faces;    // in the order in which they get their planes
    for (FlatSolid* const operand : {&solid, &tool}) {
        const auto firstOfOperand = static_cast<std::ptrdiff_t>(faces.size());
        for (FlatFace& face : operand->faces) {
            if (!face.mayChange) continue;
            XYZ twiceArea;
            for (int l = face.firstLoop; l < face.endLoop; ++l) twiceArea += findTwiceArea(operand->getLoop(l), points);
            SizedFace& sizedFace = faces.emplace_back(&face, vecLength(twiceArea));
            for (const int corner : operand->getCorners(face)) sizedFace.corners.push_back(points[corner]);
        }
        std::ranges::stable_sort(faces.begin() + firstOfOperand, faces.end(), std::greater(), &SizedFace::size);
    }
    std::vector<BBox> boxes(faces.size());
    for (std::size_t i = 0; i < faces.size(); ++i)
        for (const XYZ& corner : faces[i].corners) boxes[i].add(corner);
    std::vector<std::vector<const FlatFace*>> nearbyEarlierFaces(faces.size());    // for each face
    forEachNearPair(boxes, kVertexTolerance,
                    [&](int first, int second) { nearbyEarlierFaces[second].push_back(faces[first].face); });
    constexpr double kMinCosine = 0.5;    // the normal of a sliver is unreliable
    for (std::size_t i = 0; i < faces.size(); ++i)
        moveIntoNearest(nearbyEarlierFaces[i], kMinCosine, faces[i].corners, *faces[i].face);
}

namespace {

// A corner that is moved into the planes of its faces, one after the other. Each move is parallel to the planes reached
// before, so that it doesn't leave them.
struct Corner {
    XYZ position, directions[3];    // the directions of the moves so far
    int numDirections = 0, newNumber = -1;

    void moveInto(const FlatFace& face, double minAngle) {
        if (numDirections == 3) return;
        XYZ direction = face.normal;
        for (int i = 0; i < numDirections; ++i) direction -= directions[i] * vecDot(direction, directions[i]);
        const double size = vecLength(direction);
        if (size <= minAngle) return;
        direction = directions[numDirections++] = direction / size;
        position += direction * ((face.offset - vecDot(position, face.normal)) / size);
    }
};

}    // namespace

void alignCorners(FlatSolid& solid, const PointPool& oldPoints, PointPool& points) {
    std::vector<Corner> corners(oldPoints.size());
    for (int i = 0; i < oldPoints.size(); ++i) corners[i].position = oldPoints[i];
    // Where more than three planes meet, those at large angles define the corner best.
    for (const double minAngle : {0.1, 1e-3})
        for (const FlatFace& face : solid.faces)
            for (const int number : solid.getCorners(face)) corners[number].moveInto(face, minAngle);
    for (int& number : solid.corners) {
        Corner& corner = corners[number];
        if (corner.newNumber < 0) corner.newNumber = points.findOrAdd(corner.position);
        number = corner.newNumber;
    }
}

void alignToFlatFaces(const Geometry& solid, Geometry& tool) {
    BBox solidBox, toolBox;
    if (solid.computeBBoxes(solidBox) || tool.computeBBoxes(toolBox)) return;
    const std::array<XYZ, 8> corners = findIntersectionCorners(solidBox, toolBox);
    const XYZ middle = (corners.front() + corners.back()) / 2;
    const auto getFlatFace = [](const Face& face) {
        const Plane& plane = face.getPlane();
        return FlatFace{plane.getNorm(), vecDot(plane.getOrigin(), plane.getNorm())};
    };
    const auto areParallel = [](const XYZ& a, const XYZ& b) { return std::abs(vecDot(a, b)) >= 0.999; };
    struct FacePair {
        double gap;
        FlatFace solidFace;
        std::size_t toolFaceIndex;
    };
    std::vector<FacePair> pairs;
    for (std::size_t f = 0; f < tool.faces().size(); ++f)
        for (const Face& face : solid.faces()) {
            if (!face.isPlanar() || !tool.faces()[f].isPlanar()) continue;
            const FlatFace solidFace = getFlatFace(face), toolFace = getFlatFace(tool.faces()[f]);
            if (!areParallel(solidFace.normal, toolFace.normal)) continue;
            if (const double gap = findGap(solidFace, toolFace, corners); gap < kVertexTolerance)
                pairs.push_back({gap, solidFace, f});
        }
    // Both sides of a thin tool may be near a face. In each direction, only the nearest pair moves the tool.
    std::ranges::stable_sort(pairs, {}, &FacePair::gap);
    std::vector<XYZ> settledDirections;    // normals of the faces to which the tool has been aligned
    for (const auto& [gap, solidFace, f] : pairs) {
        if (std::ranges::any_of(settledDirections,
                                [&](const XYZ& normal) { return areParallel(normal, solidFace.normal); }))
            continue;
        settledDirections.push_back(solidFace.normal);
        if (gap <= 1e-9) continue;
        const FlatFace toolFace = getFlatFace(tool.faces()[f]);
        const double sign = vecDot(solidFace.normal, toolFace.normal) > 0 ? 1 : -1;
        const XYZ axis = vecCross(toolFace.normal, solidFace.normal * sign);
        const double angle = vecLength(axis);    // its sine, which is almost the same for small angles
        Trf move = angle > 1e-12 ? Trf::rotation(axis / angle, angle) : Trf();
        move.origin = middle - move.vector(middle) +
                      solidFace.normal * (solidFace.offset - sign * toolFace.offset -
                                          vecDot(middle, solidFace.normal - toolFace.normal * sign));
        if (tool.transform(move)) return;
    }
}
