// The position of an imported wall is taken from its outline, because the offset that a file gives between axis and
// layers is often wrong. The outermost edges along the wall are its sides. The edges between them are its ends, which
// may be mitred or stepped.
#include "module/import/products/LocationLine.h"

#include <algorithm>
#include <array>

#include "host/elements/shells/VWall.h"

namespace {

// Returns the distance of a point from the line in plan, positive on its left.
double distanceToLeft(const GCurve& line, const XYZ& point) {
    const XYZ atLineHeight(point.x, point.y, line.pointAt(line.getEndParam(0)).z);
    double parameter = 0;
    if (line.projectPoint(atLineHeight, parameter)) return 0;
    const CurvePoint nearest = line.evaluate(parameter);
    return vecDot(atLineHeight - nearest.point, vecCross({0, 0, 1}, nearest.tangent));
}

// The distances of the start, middle and end of an edge from the reference line, positive on its left.
using Distances = std::array<double, 3>;

Distances getDistances(const GCurve& edge, const GCurve& line) {
    Distances distances;
    for (int i = 0; i < 3; ++i) distances[i] = distanceToLeft(line, edge.evaluate(i / 2., true).point);
    return distances;
}

bool areAllAt(const Distances& distances, double distance) {
    return std::all_of(distances.begin(), distances.end(),
                       [=](double d) { return std::abs(d - distance) < kVertexTolerance / 2; });
}

std::unique_ptr<GCurve> getLongestSide(const CurveLoop& outline) {
    const auto isShorter = [](const GCurve& a, const GCurve& b) { return a.approxLength() < b.approxLength(); };
    const GCurve& longest = *std::max_element(outline.begin(), outline.end(), isShorter);
    return longest.curveType() == CurveType::Line ? longest.copy() : nullptr;
}

// Returns false for curved edges, and for long ones along the wall, which are inner sides of corners. Short ones are
// steps in an end.
bool canBeAtEnd(const GCurve& edge, const Distances& distances, double thickness) {
    return edge.curveType() == CurveType::Line &&
           !(areAllAt(distances, distances[0]) && edge.approxLength() > thickness);
}

// Checks that the outline has one side, an end, the other side, and an end again.
bool hasTwoSides(const CurveLoop& outline, const std::vector<Distances>& distances, double left, double right) {
    std::vector<char> parts;
    for (std::size_t i = 0; i < distances.size(); ++i) {
        const char part = areAllAt(distances[i], left) ? 'L' : areAllAt(distances[i], right) ? 'R' : 'E';
        if (part == 'E' && !canBeAtEnd(outline[static_cast<int>(i)], distances[i], left - right)) return false;
        if (parts.empty() || parts.back() != part) parts.push_back(part);
    }
    if (parts.size() > 1 && parts.front() == parts.back()) parts.pop_back();
    return parts.size() == 4 && std::ranges::count(parts, 'L') == 1 && std::ranges::count(parts, 'R') == 1;
}

}    // namespace

Err findLocationLine(const CurveLoop& outline, const GCurve* axis, LocationLine& line) {
    if (outline.isEmpty() || outline.isOpen()) return 1;
    const std::unique_ptr<GCurve> referenceLine = axis ? axis->copy() : getLongestSide(outline);
    if (!referenceLine) return 1;
    std::vector<Distances> distances;
    double left = -1e300, right = 1e300;
    for (const GCurve& edge : outline) {
        const auto [least, most] = std::ranges::minmax(distances.emplace_back(getDistances(edge, *referenceLine)));
        left = std::max(left, most), right = std::min(right, least);
    }
    if (left - right <= kVertexTolerance || !hasTwoSides(outline, distances, left, right)) return 1;
    line.curve = referenceLine->offset(-(left + right) / 2);
    line.thickness = left - right;
    return VWall::isValidLocationLine(line.curve.get()) ? 0 : 1;    // a wall that the host refuses would be lost
}
