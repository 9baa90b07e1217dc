/*
 * Builds small solids and checks how ExtrusionExporter::calculateExtrusionData takes them apart
 * into extrusions. The helpers make the solids by extruding polygons, subtracting boxes and
 * revolving a profile. The test gathers them in a table with the loops, size and direction to
 * expect, and runs each through the same checks. The first extrusion found stands for the body,
 * and those after it for openings that run in another direction.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ExtrusionExporter.h"
#include "host/geometry/solids/Solids.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"

namespace {

// The direction needs no unit length: {3, 0, 4} with a depth of 5 moves the profile by (3, 0, 4),
// not by five times that.
std::unique_ptr<Geometry> extrude(std::initializer_list<XYZ> profile, const XYZ& direction, double depth) {
    auto solid = std::make_unique<Geometry>();
    const CurveLoop loop = CurveLoop::polygon(profile);
    EXPECT_EQ(solid->extrudeCurveLoops({&loop, 1}, direction, depth), 0);
    return solid;
}

std::unique_ptr<Geometry> box(const XYZ& min, const XYZ& max) {
    return extrude({min, {max.x, min.y, min.z}, {max.x, max.y, min.z}, {min.x, max.y, min.z}}, kUp, max.z - min.z);
}

std::unique_ptr<Geometry> cut(std::unique_ptr<Geometry> solid, std::initializer_list<const Geometry*> tools) {
    for (const Geometry* tool : tools)
        EXPECT_EQ(booleanSolidsCopySecondOperand(*solid, *tool, BooleanType::Difference), 0);
    return solid;
}

// At its ends the arc is at x = 0.5 + 2.5 * 0.6 = 2 and z = 2 -/+ 2.5 * 0.8, that is 0 and 4, so
// it meets both lines and the profile closes. Halfway up, x is 3.
std::unique_ptr<Geometry> cask() {
    CurveLoop profile;
    profile.append(GLine({0, 0, 0}, {2, 0, 0}));
    // The side bulges by 1 between ends that are 4 apart.
    profile.append(GArc({0.5, 0, 2}, 2.5, kX, kUp, -std::asin(0.8), std::asin(0.8)));
    profile.append(GLine({2, 0, 4}, {0, 0, 4}));
    profile.append(GLine({0, 0, 4}, {0, 0, 0}));
    auto solid = std::make_unique<Geometry>();
    EXPECT_EQ(createRevolvedSolid({}, kUp, {&profile, 1}, 0, 2 * kPi, *solid), 0);
    return solid;
}

TEST(Extrusions, AreFoundInSolids) {
    // Both holes stick out of the box of 5 x 6 x 7 at either end, so they go right through it.
    // They don't meet, as one takes x from 1 to 2 and the other from 3 to 4. The niche stops at y
    // = 1, inside the box.
    const auto verticalHole = box({1, 1, -1}, {2, 2, 9}), horizontalHole = box({3, -1, 1}, {4, 9, 2}),
               niche = box({3, -1, 1}, {4, 1, 2});
    // A slab of 4 x 3 in plan, 1 thick, with vertical sides, which rises by 3 over its length.
    const auto slopedSlab = extrude({{0, 0, 0}, {4, 0, 3}, {4, 3, 3}, {0, 3, 0}}, kUp, 1.25);
    struct Case {
        const char* name;
        std::unique_ptr<Geometry> solid;
        int directionsToTry;
        std::vector<int> loops;    // how many the body and each separate opening have; empty if it is no extrusion
        double size = 0;           // the distance between the planes of the body's ends
        XYZ direction;
    };
    std::vector<Case> cases;
    // A Case owns its solid and can't be copied, which rules out a braced list for the vector.
    const auto add = [&](Case c) { cases.push_back(std::move(c)); };
    add({"a box", box({}, {5, 6, 7}), 0, {1}, 7, kUp});
    add({"a hole upwards", cut(box({}, {5, 6, 7}), {verticalHole.get()}), 0, {2}, 7, kUp});
    add({"a hole sideways", cut(box({}, {5, 6, 7}), {horizontalHole.get()}), 0, {2}, 6, {0, 1, 0}});
    add({"one upwards and one sideways",
         cut(box({}, {5, 6, 7}), {verticalHole.get(), horizontalHole.get()}),
         0,
         {2, 1},
         7,
         kUp});
    add({"a niche", cut(box({}, {5, 6, 7}), {niche.get()}), 0, {}});
    add({"a cask", cask(), 0, {}});
    add({"a sloped slab", slopedSlab->copy(), IFCDirectionsToTry::Z, {1}, 1, kUp});
    add({"a beam, only upright", extrude({{0, 0, 0}, {0, 1, 0}, {0, 0, 1}}, kX, 9), IFCDirectionsToTry::Z, {}});
    add({"a beam", extrude({{0, 0, 0}, {0, 1, 0}, {0, 0, 1}}, kX, 9), 0, {1}, 9, kX});
    add({"a pipe off the x axis",
         extrude({{0, 0, 0}, {0, 0, 1}, {-0.6, 0.8, 0}}, {0.8, 0.6, 0}, 9),
         0,
         {1},
         9,
         {0.8, 0.6, 0}});
    // The ends are 5 apart along the direction, but their planes only 5 * 0.8 = 4.
    add({"a leaning prism",
         extrude({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {3, 0, 4}, 5),
         IFCDirectionsToTry::Z,
         {1},
         4,
         {0.6, 0, 0.8}});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const std::vector<IFCExtrusionData> extrusions =
            ExtrusionExporter::calculateExtrusionData({false, false, c.directionsToTry, {}, 2, false}, c.solid.get());
        std::vector<int> loopCounts;
        for (const IFCExtrusionData& extrusion : extrusions)
            loopCounts.push_back(static_cast<int>(extrusion.getLoops().size()));
        EXPECT_EQ(loopCounts, c.loops);
        // Keeps extrusions[0] from being read in an empty vector, also when a body was expected
        // and the check above has failed.
        if (extrusions.empty()) continue;
        EXPECT_NEAR(extrusions[0].getScaledExtrusionSize(), 2 * c.size, 1e-9);
        EXPECT_THAT(extrusions[0].getExtrusionDirection(), Near(c.direction));
        // The opening is as long as the box is deep, 6, and not 10 like the tool that cut it.
        for (const IFCExtrusionData& opening : std::span(extrusions).subspan(1)) {
            EXPECT_NEAR(opening.getScaledExtrusionSize(), 2 * 6, 1e-9);
            EXPECT_EQ(opening.getExtrusionBasis(), IFCExtrusionBasis::BasisY);
        }
    }
}

}    // namespace
