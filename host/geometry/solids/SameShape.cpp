// Two solids have the same shape if their marks coincide in some position. The marks are the corners and the middles of
// edges. The centre of all marks and two distant ones define a coordinate system. In the other solid, each pair of
// marks at equal distances is tried as the counterpart of these two, until all other marks agree.
#include "host/geometry/solids/SameShape.h"

#include <algorithm>

#include "host/geometry/polygons/PointPool.h"

namespace {

std::vector<XYZ> listMarks(const Geometry& solid) {
    std::vector<XYZ> marks(solid.points().begin(), solid.points().end());
    for (const Edge& edge : solid.edges()) marks.push_back(edge.convertToCrv()->evaluate(0.5, true).point);
    return marks;
}

XYZ findMiddle(const std::vector<XYZ>& marks) {
    XYZ sum;
    for (const XYZ& mark : marks) sum += mark;
    return sum / static_cast<double>(marks.size());
}

double distanceToLine(const XYZ& point, const XYZ& from, const XYZ& direction) {
    return vecLength(vecCross(point - from, direction)) / vecLength(direction);
}

// Makes a coordinate system around the middle, from a point on its x axis and another one in its xy plane.
Err makeFrame(const XYZ& middle, const XYZ& onXAxis, const XYZ& inXyPlane, Trf& frame) {
    frame.x = onXAxis - middle, frame.z = vecCross(frame.x, inXyPlane - middle), frame.origin = middle;
    if (vecUnit(frame.x) || vecUnit(frame.z)) return 1;
    frame.y = vecCross(frame.z, frame.x);
    return 0;
}

bool areEqualSizes(double a, double b) { return std::abs(a - b) <= 1e-5 * std::max(std::abs(a), std::abs(b)); }

}    // namespace

Err areGeometriesEqual(const Geometry& a, const Geometry& b, Trf& aToB) {
    const bool haveEqualCounts = a.faces().size() == b.faces().size() && a.edges().size() == b.edges().size() &&
                                 a.points().size() == b.points().size();
    if (a.isEmpty() || !haveEqualCounts) return 1;
    if (!areEqualSizes(a.getArea(), b.getArea()) || !areEqualSizes(a.getVolume(), b.getVolume())) return 1;
    const std::vector<XYZ> marks = listMarks(a), otherMarks = listMarks(b);
    const XYZ middle = findMiddle(marks), otherMiddle = findMiddle(otherMarks);
    const auto areEqualDistances = [](double a, double b) { return std::abs(a - b) <= 2 * kVertexTolerance; };

    const XYZ firstMark = *std::ranges::max_element(marks, {}, [&](const XYZ& p) { return vecDist(p, middle); });
    const XYZ secondMark = *std::ranges::max_element(
        marks, {}, [&](const XYZ& p) { return distanceToLine(p, middle, firstMark - middle); });
    Trf toFrame;
    if (makeFrame(middle, firstMark, secondMark, toFrame) || toFrame.invert()) return 1;

    PointPool otherPool(kVertexTolerance * 2);
    for (const XYZ& mark : otherMarks) otherPool.findOrAdd(mark);
    const int numOtherMarks = otherPool.size();
    for (const XYZ& first : otherMarks) {
        if (!areEqualDistances(vecDist(first, otherMiddle), vecDist(firstMark, middle))) continue;
        for (const XYZ& second : otherMarks) {
            Trf frame;
            if (!areEqualDistances(vecDist(second, otherMiddle), vecDist(secondMark, middle)) ||
                !areEqualDistances(vecDist(second, first), vecDist(secondMark, firstMark)) ||
                makeFrame(otherMiddle, first, second, frame))
                continue;
            const Trf move = Trf::concatTrf(frame, toFrame);
            PointPool extendedPool = otherPool;
            if (std::ranges::any_of(
                    marks, [&](const XYZ& mark) { return extendedPool.findOrAdd(move.point(mark)) >= numOtherMarks; }))
                continue;
            aToB = move;
            return 0;
        }
    }
    return 1;
}
