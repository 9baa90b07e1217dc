/*
 * Adds outlines to a BoundaryCurves for elevation 10 and checks the number, total length and
 * height of the curves that merge() returns. The helpers wrap a single line, arc or ellipse in a
 * loop of its own, so that a table row can state its outlines briefly. One test runs the table
 * with a fresh BoundaryCurves for each row, and the other adds a whole grid of rooms to a single
 * one. Lengths are compared as well as counts, since a wrongly merged curve could still give the
 * right count.
 */
#include "module/import/creation/BoundaryCurves.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

constexpr double kElevation = 10;

CurveLoop makeOpenLoop(const GCurve& curve) {
    CurveLoop loop(true);
    loop.append(curve);
    return loop;
}
CurveLoop line(double x, double y, double toX, double toY, double z = kElevation) {
    return makeOpenLoop(GLine({x, y, z}, {toX, toY, z}));
}
CurveLoop arc(double startAngle, double endAngle, double radius = 5) {
    return makeOpenLoop(GArc({1, 2, kElevation}, radius, {1, 0, 0}, {0, 1, 0}, startAngle, endAngle));
}
// Covers the same points as arc() with these angles, but runs the other way. The y axis is
// flipped, so angle -t here is the point at angle t there: clockwiseArc(1, 3) goes from -3 to -1,
// which is from 3 back to 1.
CurveLoop clockwiseArc(double startAngle, double endAngle) {
    return makeOpenLoop(GArc({1, 2, kElevation}, 5, {1, 0, 0}, {0, -1, 0}, -endAngle, -startAngle));
}
CurveLoop ellipse(double startAngle, double endAngle) {
    return makeOpenLoop(GEllipse({0, 0, kElevation}, 5, 3, {1, 0, 0}, {0, 1, 0}, startAngle, endAngle));
}
// Has the centre and radius of arc(), so the two overlap wherever both are added.
const CurveLoop kCircle = makeOpenLoop(GArc({1, 2, kElevation}, 5, {1, 0, 0}, {0, 1, 0}));

double getLength(const std::vector<std::unique_ptr<GCurve>>& curves) {
    // The start value is `0.` because std::accumulate sums in the type of that argument, and an
    // integer would cut off the fractions.
    return std::accumulate(curves.begin(), curves.end(), 0.,
                           [](double sum, const auto& curve) { return sum + curve->approxLength(); });
}

TEST(BoundaryCurves, DrawEachStretchOnce) {
    const double r = 5, farAway = 2e4;
    struct Case {
        const char* name;
        std::vector<CurveLoop> outlines;
        std::size_t curves;
        double length;
    };
    // Stretches that overlap on one line or circle become one curve: 0 to 10 and 5 to 15 give a
    // single curve of 15, while lines that only touch at 10 stay two. "Aslant and rounded" spans 0
    // to 50 and about 5 to 100 along the direction (3, 4), hence 100. "Arcs past the start" works
    // because angle 7 is also 7 - 2 * pi = 0.717, beyond 0.5, so the union runs from 6 to 2 + 2 *
    // pi. Of "an upright side" only the lower edge from (0, 0) to (8, 6) lies on the level, with
    // length 10.
    const Case cases[] = {
        {"overlapping", {line(0, 0, 10, 0), line(5, 0, 15, 0)}, 1, 15},
        {"there and back", {line(0, 0, 10, 0), line(10, 0, 0, 0)}, 1, 10},
        {"north and south", {line(0, 0, 1e-7, 10), line(1e-7, 10, -1e-7, 0)}, 1, 10},
        {"one inside", {line(3, 0, 4, 0), line(0, 0, 10, 0), line(8, 0, 9, 0)}, 1, 10},
        {"joined by a third", {line(0, 0, 4, 0), line(6, 0, 10, 0), line(3, 0, 7, 0)}, 1, 10},
        {"end to end", {line(0, 0, 10, 0), line(10, 0, 15, 0)}, 2, 15},
        {"beside each other", {line(0, 0, 10, 0), line(0, 1, 10, 1)}, 2, 20},
        {"aslant and rounded",
         {line(farAway, farAway, farAway + 30, farAway + 40),
          line(farAway + 3.00001, farAway + 4, farAway + 60, farAway + 80.00001)},
         1,
         100},
        {"rounded apart", {line(0, 0, 10, 0), line(5, 0.004, 15, 0.004)}, 1, 15},
        {"aslant in millimetres", {line(0, 0, 30, 40), line(3.0016, 4, 5.9984, 8)}, 1, 50},
        {"in a wing askew", {line(0, 0, 100, 0), line(0, 50, 20, 50.002), line(15, 50.0015, 60, 50.006)}, 2, 160},
        {"crossing", {line(0, 0, 10, 0), line(5, -5, 5, 5)}, 2, 20},
        {"arcs", {arc(0, 2), arc(1, 3)}, 1, 3 * r},
        {"arcs from both sides", {arc(0, 2), clockwiseArc(1, 3)}, 1, 3 * r},
        {"arcs past the start", {arc(6, 7), arc(0.5, 2)}, 1, (2 + 2 * kPi - 6) * r},
        {"arcs of two circles", {arc(0, 2), arc(0, 2, 6)}, 2, 22},
        {"arcs all round", {arc(0, 3), arc(2, 5), arc(4, 7)}, 2, 2 * kPi * r},
        {"a circle after an arc", {arc(0.5, 2), kCircle}, 2, 2 * kPi * r},
        {"a circle before an arc", {kCircle, arc(6, 7)}, 2, 2 * kPi * r},
        {"ellipses", {ellipse(0, 1), ellipse(0, 1)}, 1, ellipse(0, 1)[0].approxLength()},
        {"an upright side",
         {CurveLoop::polygon({{0, 0, kElevation}, {8, 6, kElevation}, {8, 6, 18}, {0, 0, 18}})},
         1,
         10},
        {"above the level", {line(0, 0, 10, 0, kElevation + 0.1)}, 0, 0},
        {"hardly above the level", {line(0, 0, 10, 0, kElevation + 1e-6)}, 1, 10},
        {"slivers",
         {CurveLoop::polygon({{0, 0, kElevation}, {0.002, 0, kElevation}, {0.002, 0, 18}, {0, 0, 18}})},
         0,
         0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // Made anew for each row, so that no curves carry over from the row before.
        BoundaryCurves boundaries(kElevation);
        for (const CurveLoop& outline : c.outlines) boundaries.add(outline);
        const std::vector<std::unique_ptr<GCurve>> merged = boundaries.merge();
        EXPECT_EQ(merged.size(), c.curves);
        EXPECT_NEAR(getLength(merged), c.length, 1e-3);
        // This is stricter than the test for lying on the level. The line that is 1e-6 too high is
        // accepted, but has to come back at the elevation itself.
        for (const auto& curve : merged) EXPECT_NEAR(curve->getEnd(0).z, kElevation, 1e-9);
    }
}

// A grid of square rooms.
TEST(BoundaryCurves, AreSharedByNeighbours) {
    constexpr int kRoomsPerSide = 20;
    BoundaryCurves boundaries(kElevation);
    for (int i = 0; i < kRoomsPerSide * kRoomsPerSide; ++i) {
        // Integer arithmetic turns the index into a column and a row: room 45 is in column 5 and
        // row 2, so its corner is at (50, 20).
        const double x = i % kRoomsPerSide * 10, y = i / kRoomsPerSide * 10;
        boundaries.add(CurveLoop::polygon(
            {{x, y, kElevation}, {x + 10, y, kElevation}, {x + 10, y + 10, kElevation}, {x, y + 10, kElevation}}));
    }
    // There are 21 grid lines in each direction, each 200 long, which makes 8400. Without merging,
    // the 400 rooms of perimeter 40 would give 16000. The number of curves is left open.
    EXPECT_NEAR(getLength(boundaries.merge()), 2 * (kRoomsPerSide + 1) * kRoomsPerSide * 10., 1e-3);
}

}    // namespace
