/*
 * Draws a profile's corner points as a closed loop of lines and arcs. The roundings of all corners
 * are worked out first, in the profile's own coordinates, because each side runs from the end of
 * one rounding to the start of the next. Then arcs and sides are appended in turn, converted with
 * the import's info.
 */
#include "module/import/shapes/profiles/ProfileOutline.h"

#include "module/import/shapes/curves/Points.h"

namespace {

// The arc of a corner, and where it starts and ends on the two sides. Without a radius both are the corner itself.
struct RoundedCorner {
    XYZ start, end, center;
    double turn = 0;    // angle of the arc, positive counter-clockwise
};

Err roundCorner(const ProfileCorner& before, const ProfileCorner& corner, const ProfileCorner& after,
                RoundedCorner& rounded) {
    const XYZ at(corner.x, corner.y, 0);
    XYZ in = at - XYZ(before.x, before.y, 0), out = XYZ(after.x, after.y, 0) - at;
    if (vecUnit(in) || vecUnit(out)) return 1;
    rounded = {at, at, at, 0};
    const double turn = std::atan2(vecCross(in, out).z, vecDot(in, out));
    // A negative or NaN radius counts as none, and a corner that goes almost straight on needs no
    // arc.
    if (!(corner.radius > 0) || std::abs(turn) < 1e-6) return 0;
    // Coming along x to (10, 0) and turning left by 90 degrees with radius 2, the length is 2 *
    // tan(45 degrees) = 2: the arc runs from (8, 0) to (10, 2) about (8, 2).
    const double tangentLength = corner.radius * std::tan(std::abs(turn) / 2);
    rounded.start = at - in * tangentLength;
    rounded.end = at + out * tangentLength;
    rounded.center = rounded.start + XYZ(-in.y, in.x, 0) * (turn > 0 ? corner.radius : -corner.radius);
    rounded.turn = turn;
    return 0;
}

}    // namespace

Err makeCurveLoop(const ProfileOutline& outline, const ItfImportInfo& info, CurveLoop& loop) {
    const std::size_t count = outline.size();
    std::vector<RoundedCorner> corners(count);
    for (std::size_t i = 0; i < count; ++i) {
        const ProfileCorner &before = outline[(i + count - 1) % count], &after = outline[(i + 1) % count];
        if (Err err = roundCorner(before, outline[i], after, corners[i])) return err;
    }

    CurveLoop drawn;
    for (std::size_t i = 0; i < count; ++i) {
        const RoundedCorner &corner = corners[i], &next = corners[(i + 1) % count];
        if (corner.turn != 0) {
            // v is u rotated a quarter towards the turn, so the angle runs from 0 upwards for
            // right turns too.
            const XYZ u = corner.start - corner.center, v = XYZ(-u.y, u.x, 0) * (corner.turn > 0 ? 1 : -1);
            std::unique_ptr<GCurve> arc =
                GEllipse::fromConjugateRadii(info.transformPointIfNecessary(corner.center), toFeet(info, u),
                                             toFeet(info, v), true, 0, std::abs(corner.turn));
            if (!arc) return 1;
            if (!arc->isTooShort()) drawn.append(std::move(arc));
        }
        // The rounding of corners may use up a whole side, such as the end of a leg of an L-shaped profile.
        const XYZ start = info.transformPointIfNecessary(corner.end), end = info.transformPointIfNecessary(next.start);
        if (vecDist(start, end) <= kVertexTolerance) continue;
        const XYZ side(outline[(i + 1) % count].x - outline[i].x, outline[(i + 1) % count].y - outline[i].y, 0);
        // Overlapping roundings would draw the side backwards: with tangents of 2 and 2 on a side
        // of 3, it would run from 2 to 1.
        if (vecDot(next.start - corner.end, side) < 0) return 1;
        drawn.append(std::make_unique<GLine>(start, end));
    }
    for (int i = 0; i < drawn.numCurves(); ++i) drawn[i].setId(i);
    if (!drawn.isValid()) return 1;
    loop = std::move(drawn);
    return 0;
}
