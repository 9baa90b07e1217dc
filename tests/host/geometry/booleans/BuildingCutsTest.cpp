// Cuts that are typical of buildings, such as windows in walls and notches in beams. Faces of the tools often nearly
// coincide with those of the body.
#include <gmock/gmock.h>

#include <random>

#include "host/geometry/booleans/HolesInRoundWalls.h"
#include "host/geometry/solids/CutBudget.h"
#include "host/geometry/solids/PolygonShell.h"
#include "host/geometry/solids/Solids.h"
#include "tests/host/geometry/solids/SolidChecks.h"

namespace {

// EXPECT_EQ is used because ASSERT_EQ returns without a value, which only works in functions that
// return void. After a failure, the caller still gets a solid.
std::unique_ptr<Geometry> extrude(const XYZ& direction, double depth, const std::vector<XYZ>& corners) {
    auto solid = std::make_unique<Geometry>();
    EXPECT_EQ(solid->extrudeCurveLoops({{CurveLoop::polygon(corners)}}, direction, depth), 0);
    return solid;
}

// Makes a wall and tools to cut it, in the wall's own coordinates, and a placement to move both
// by. All choices come from one seeded generator, so a seed identifies a whole sequence of cuts.
// Every pick advances that generator: an additional or reordered pick changes all the cases after
// it.
class RandomCutGenerator {
public:
    explicit RandomCutGenerator(unsigned seed) : random_(seed) {}

    std::unique_ptr<Geometry> makeWall() { return box({}, {kLength, kThickness, kHeight}); }

    std::unique_ptr<Geometry> makeTool() {
        // The tool starts at y = 0 or -1 and ends at 0.75 or 1.75, before any perturbation. Each
        // of its ends is therefore either flush with a side of the wall or a foot outside it.
        const double x = pickBelow(17), z = pickBelow(8), y = -pickBelow(2), depth = kThickness - y + pickBelow(2);
        switch (pickBelow(5)) {
            case 0:
                // A window or niche 3 wide and 1 to 5 high. With z = 7 and a height of 5 it ends
                // at 12, above the top of the wall, and becomes a notch.
                return box({perturb(x), perturb(y), perturb(z)},
                           {perturb(x + 3), perturb(y + depth), perturb(z + 1 + pickBelow(5))});
            case 1:
                // Takes off everything above a sloping line, as under a roof. The upper corners
                // are at 40, well above the wall. All corners share the same y, because perturbing
                // it would make the outline non-planar.
                return extrude(kY, perturb(depth),
                               {{perturb(0), y, perturb(z)},
                                {perturb(kLength), y, perturb(pickBelow(12))},
                                {kLength, y, 40},
                                {0, y, 40}});
            case 2:
                // A slot along the whole length. It can split the wall into two pieces, one above
                // the other.
                return box({perturb(0), perturb(y), perturb(z)}, {perturb(kLength), perturb(depth), perturb(z + 0.75)});
            // A sloping slab that extends beyond the wall on all sides. It rises 5 over 10 in y
            // and is 1 thick, measured vertically.
            case 3: return extrude(kZ, 1, {{-2, -4, z}, {kLength + 2, -4, z}, {kLength + 2, 6, z + 5}, {-2, 6, z + 5}});
            default: break;
        }
        std::vector<XYZ> roundOutline;
        for (int i = 0; i < 40; ++i)
            roundOutline.emplace_back(x + std::cos(i * kPi / 20), perturb(y), z + std::sin(i * kPi / 20));
        // Each corner got its own perturbed y above. They all take the first one, so that the
        // outline is planar again.
        for (XYZ& p : roundOutline) p.y = roundOutline[0].y;
        return extrude(kY, perturb(depth), roundOutline);
    }

    // Puts the solids up to about 267,000 away from the origin and turns them by multiples of kPi
    // / 7, so that few coordinates are round numbers and rounding errors are larger than near the
    // origin.
    Trf makePlacement() {
        return Trf::concatTrf(Trf::translation({1e4 * pickBelow(9) / 7, -1e5 * pickBelow(9) / 3, 10}),
                              Trf::rotation(kZ, pickBelow(8) * kPi / 7));
    }

private:
    static constexpr double kLength = 20, kThickness = 0.75, kHeight = 10;

    // Returns 0 to below - 1. The result is signed because callers negate it, and -1 would wrap
    // around in an unsigned type.
    int pickBelow(unsigned below) { return static_cast<int>(random_() % below); }
    // Two times out of three the value stays exact, so that faces really coincide. Otherwise it
    // moves up or down by 1e-4 to 1e-9, which makes them nearly coincide.
    double perturb(double value) {
        return pickBelow(3) ? value : value + (pickBelow(2) ? 1 : -1) * std::pow(10, -4 - pickBelow(6));
    }

    std::mt19937 random_;
};

// Checks that the triangles of all faces together form a closed surface and enclose the same
// volume as the solid itself. An empty solid passes, since a cut may remove everything.
void expectWatertight(const Geometry& solid) {
    if (solid.isEmpty()) return;
    const FacetedTopology& facets = solid.getFacets();
    EXPECT_FALSE(solid.isGeometryOpen());
    EXPECT_TRUE(facets.getBoundaries().empty());
    // The tolerance is the volume of a layer 1e-5 thick over the whole surface.
    EXPECT_NEAR(facets.getVolume(), solid.getVolume(), 1e-5 * solid.getArea());
    for (const Face& face : solid.faces())
        for (const Triangle& t : face.getTriangles()) {
            const XYZ a = facets.points[t[0]],
                      areaVector = vecCross(facets.points[t[1]] - a, facets.points[t[2]] - a) / 2;
            // The dot product is the triangle's area, negative if it is turned over. Slivers may
            // be slightly negative, because rounding decides their direction.
            EXPECT_GT(vecDot(areaVector, face.getOutwardNormal()), -1e-4) << "a triangle faces the wrong way";
        }
}

// Returns the solid, rotated by an angle, as if it came from a file with four decimals.
std::unique_ptr<Geometry> rotateAndRoundCoordinates(const Geometry& solid, double angle) {
    constexpr double kPrecision = 1e-4;
    PolygonShell shell;
    for (const Face& face : solid.faces()) {
        std::vector<PolygonShell::Ring> rings(face.numLoops());
        for (int l = 0; l < face.numLoops(); ++l)
            for (const XYZ& corner : face.getLoop(l).getPoints()) {
                // In units of kPrecision, rounding to whole numbers gives four decimals. A corner
                // is rotated and rounded in the same way for each face that it belongs to, so
                // neighbouring faces still meet there.
                const XYZ p = Trf::rotation(kZ, angle).point(corner) / kPrecision;
                rings[l].push_back(shell.addPoint(XYZ(std::round(p.x), std::round(p.y), std::round(p.z)) * kPrecision));
            }
        EXPECT_EQ(shell.addFace(std::move(rings)), 0);
    }
    return shell.makeGeometry();
}

// Returns a solid that cuts notches into a wall of 20 x 1 x 10. They are joined by a plate that reaches 0.06 mm into
// the side of the wall.
std::unique_ptr<Geometry> makeJoinedNotches(std::mt19937& random, int count) {
    // Picks one of 10,000 evenly spaced values, including `from` but not `to`.
    const auto pick = [&](double from, double to) { return from + (to - from) * (random() % 10000) / 1e4; };
    auto notches = box({0, 1 - 2e-4, 0}, {20, 1.2, 10});
    for (int i = 0; i < count; ++i) {
        // At most, a notch reaches x = 17 + 3 = 20 and z = 8 + 2 = 10, so it stays within the
        // outline of the plate. It starts inside the wall and ends at y = 1.2, flush with the back
        // of the plate, so it always overlaps the plate and the union is one piece.
        const double x = pick(0, 17), y = pick(0.2, 0.8), z = pick(0, 8);
        const auto notch = box({x, y, z}, {x + pick(0.5, 3), 1.2, z + pick(0.3, 2)});
        EXPECT_EQ(booleanSolidsCopySecondOperand(*notches, *notch, BooleanType::Union), kSolidOk);
    }
    return notches;
}

}    // namespace

TEST(BuildingCuts, HaveConsistentVolumesEvenWithNearlyCoplanarFaces) {
    for (unsigned seed = 0; seed < 100; ++seed) {
        RandomCutGenerator generator(seed);
        const Trf placement = generator.makePlacement();
        auto wall = generator.makeWall();
        ASSERT_EQ(wall->transform(placement), 0);
        // Each step cuts what the previous one left, so later tools also meet the faces of earlier
        // cuts. The loop ends early when nothing is left.
        for (int step = 0; step < 5 && !wall->isEmpty(); ++step) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", step " << step);
            // A boolean operation replaces its first operand with the result, so each of the three
            // needs its own copy of the wall. The tool is not changed and serves for all of them.
            const auto tool = generator.makeTool(), united = wall->copy(), difference = wall->copy(),
                       intersection = wall->copy();
            ASSERT_EQ(tool->transform(placement), 0);
            ASSERT_EQ(booleanSolidsCopySecondOperand(*united, *tool, BooleanType::Union), kSolidOk);
            ASSERT_EQ(booleanSolidsCopySecondOperand(*difference, *tool, BooleanType::Difference), kSolidOk);
            ASSERT_EQ(booleanSolidsCopySecondOperand(*intersection, *tool, BooleanType::Intersection), kSolidOk);
            const double tolerance = 1e-4 * (wall->getArea() + tool->getArea());    // 1e-4 ft on all faces
            // Two identities replace a known result: the union and the intersection together have
            // the volume of both operands, and the difference and the intersection together have
            // that of the wall. They hold for any shape, so random tools need no expected values.
            EXPECT_NEAR(united->getVolume() + intersection->getVolume(), wall->getVolume() + tool->getVolume(),
                        tolerance);
            EXPECT_NEAR(difference->getVolume() + intersection->getVolume(), wall->getVolume(), tolerance);
            for (const Geometry* result : {united.get(), difference.get(), intersection.get()})
                expectWatertight(*result);
            *wall = *difference;
        }
    }
}

TEST(BuildingCuts, KeepAdjacentMaterialsApart) {
    const ElementId brick(7), plaster(8);
    const auto paint = [](Geometry& solid, ElementId material) {
        for (Face& face : solid.faces()) face.setMaterialId(material);
    };
    const auto areaOf = [](const Geometry& solid, ElementId material) {
        double area = 0;
        for (const Face& face : solid.faces())
            if (face.getMaterialId() == material) area += face.getArea();
        return area;
    };
    // A box of 4 x 4 x 4, and one of 3 x 4 x 4 that touches or overlaps it. Where they overlap, the first one's
    // material is visible.
    struct Case {
        const char* name;
        double nextWallX;
        ElementId nextWallMaterial;
        std::size_t faces;
        double brickArea, plasterArea;
    };
    // With one material, the boxes merge into one of 7 x 4 x 4 with 6 faces. Otherwise each part
    // has an end of 16 and four sides, and the seam is inside the solid and counts for neither. In
    // the last case the second box starts at 3, but its plaster only shows from 4 to 6, hence four
    // sides of 2 * 4 = 8.
    const Case cases[] = {
        {"of one material", 4, brick, 6, 2 * 16 + 4 * 28, 0},
        {"end to end", 4, plaster, 10, 16 + 4 * 16, 16 + 4 * 12},
        {"into each other", 3, plaster, 10, 16 + 4 * 16, 16 + 4 * 8},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto wall = box({}, {4, 4, 4}), nextWall = box({c.nextWallX, 0, 0}, {c.nextWallX + 3, 4, 4});
        paint(*wall, brick);
        paint(*nextWall, c.nextWallMaterial);
        ASSERT_EQ(booleanSolidsCopySecondOperand(*wall, *nextWall, BooleanType::Union), kSolidOk);
        expectValidSolid(*wall);
        EXPECT_EQ(wall->faces().size(), c.faces);
        EXPECT_NEAR(areaOf(*wall, brick), c.brickArea, 1e-9);
        EXPECT_NEAR(areaOf(*wall, plaster), c.plasterArea, 1e-9);
        // The areas expected below are for a wall with a seam at x = 4, which this case does not
        // have.
        if (c.nextWallMaterial == brick) continue;
        // An opening across the seam, and then a slice off the top.
        ASSERT_EQ(booleanSolidsCopySecondOperand(*wall, *box({3.5, -1, 1}, {4.5, 9, 2}), BooleanType::Difference),
                  kSolidOk);
        ASSERT_EQ(booleanSolidsCopySecondOperand(*wall, *box({-1, -1, 3}, {9, 9, 9}), BooleanType::Difference),
                  kSolidOk);
        expectValidSolid(*wall);
        // The brick part is now 3 high. It keeps its end of 4 * 3 = 12, its bottom of 16, and two
        // sides of 12 less the 0.5 * 1 that the opening takes from each. The new top and the
        // inside of the opening do not count, as the tools were not painted.
        EXPECT_NEAR(areaOf(*wall, brick), 12 + 16 + 2 * (12 - 0.5), 1e-9);
    }
}

// The wall is half a ring, one foot thick. findHolesInRoundWalls() finds windows, but not doors or overlapping windows.
TEST(BuildingCuts, CutWindowsInCurvedWalls) {
    constexpr double kInnerRadius = 10, kOuterRadius = 11;
    CurveLoop footprint;
    footprint.append(std::make_unique<GArc>(XYZ(), kOuterRadius, kX, kY, 0, kPi));
    footprint.append(std::make_unique<GLine>(XYZ(-kOuterRadius, 0, 0), XYZ(-kInnerRadius, 0, 0)));
    // The outer arc runs counter-clockwise, so the inner one has to run back. With -kY as its
    // second axis, the angles from -kPi to 0 lead from (-10, 0) through (0, 10) to (10, 0).
    footprint.append(std::make_unique<GArc>(XYZ(), kInnerRadius, kX, -kY, -kPi, 0));
    footprint.append(std::make_unique<GLine>(XYZ(kInnerRadius, 0, 0), XYZ(kOuterRadius, 0, 0)));
    struct RadialRange {
        double from = 8, to = 13;
    };
    const auto makeWindow = [](double angle, double width, double bottom, double top, double sideOffset = 0,
                               const RadialRange& radialRange = {}) {
        // The tool is a box whose depth follows the radius at `angle`. By default it goes from 8
        // to 13, past both faces of the wall. A sideOffset moves it sideways without turning it,
        // so it then meets the wall obliquely.
        const XYZ outwards(std::cos(angle), std::sin(angle), 0), left = vecCross(kZ, outwards);
        const XYZ from = outwards * radialRange.from + left * (sideOffset - width / 2) + kZ * bottom;
        return extrude(
            outwards, radialRange.to - radialRange.from,
            {from, from + left * width, from + left * width + kZ * (top - bottom), from + kZ * (top - bottom)});
    };
    // Returns the volume that a window cuts out of the wall.
    const auto getCutVolume = [](double width, double height, double sideOffset = 0,
                                 const RadialRange& radialRange = {}) {
        // Divides the width into 1000 strips and adds up their lengths within the wall. The sides
        // of a window are parallel, so this is not a sector of the ring.
        double area = 0;
        constexpr int kSteps = 1000;
        for (int i = 0; i < kSteps; ++i) {
            const double x = sideOffset + ((i + 0.5) / kSteps - 0.5) * width;
            const double inner = std::sqrt(kInnerRadius * kInnerRadius - x * x),
                         outer = std::sqrt(kOuterRadius * kOuterRadius - x * x);
            // The strip lies between the two arcs, limited to the range of the tool. For a range
            // of 10 to 11, the strip at x = 0 is 1 long, but near x = 1 it goes from 10 to 10.954.
            // A strip that misses the wall counts as zero.
            area += std::max(0., std::min(outer, radialRange.to) - std::max(inner, radialRange.from)) * width / kSteps;
        }
        return area * height;
    };
    const double wallVolume = kPi / 2 * (kOuterRadius * kOuterRadius - kInnerRadius * kInnerRadius) * 9;
    struct Case {
        const char* name;
        std::vector<std::unique_ptr<Geometry>> tools;
        double cutVolume;
        std::size_t faces, numFoundHoles;
    };
    std::vector<Case> cases(5);
    // The wall has 6 faces, and each window adds its 4 sides.
    cases[0] = {"all around", {}, 12 * getCutVolume(1, 4), 6 + 12 * 4, 12};
    // The windows are in the middle of twelve equal sectors, so they touch neither each other nor
    // the ends of the wall.
    for (int i = 0; i < 12; ++i) cases[0].tools.push_back(makeWindow((i + 0.5) * kPi / 12, 1, 3, 7));
    cases[1] = {"beside its middle", {}, getCutVolume(2, 4, 3), 6 + 4, 1};
    cases[1].tools.push_back(makeWindow(1, 2, 3, 7, 3));
    // The door starts below the wall, so only 7 of its 8 feet cut anything, and it adds three
    // faces because it has no sill.
    cases[2] = {"with a door", {}, getCutVolume(1, 4) + getCutVolume(3, 7), 6 + 4 + 3, 1};
    cases[2].tools.push_back(makeWindow(2, 3, -1, 7));
    cases[2].tools.push_back(makeWindow(1, 1, 3, 7));
    // From 2 to 6 and from 4 to 8 make one opening of height 6. The overlap must be removed only
    // once.
    cases[3] = {"into each other", {}, getCutVolume(1, 6), 6 + 4, 0};
    cases[3].tools.push_back(makeWindow(1, 1, 2, 6));
    cases[3].tools.push_back(makeWindow(1, 1, 4, 8));
    // The niches: one as deep as the wall, one from each side, and one that breaks through only in its middle.
    cases[4] = {"niches", {}, 0, 6 + 5 + 5 + 5 + 6, 4};
    for (const RadialRange& radialRange :
         {RadialRange{10, 11}, RadialRange{10.5, 12}, RadialRange{9, 10.6}, RadialRange{9.97, 12}}) {
        // The niches are half a radian apart and only about 0.2 wide, so they do not overlap and
        // their volumes can be added. A niche adds four sides and a back. The last one starts at
        // 9.97, beyond the inner face in its middle but not near its sides, so its back consists
        // of two strips and it adds six faces.
        cases[4].tools.push_back(
            makeWindow(0.5 + 0.5 * static_cast<double>(cases[4].tools.size()), 2, 3, 7, 0, radialRange));
        cases[4].cutVolume += getCutVolume(2, 4, 0, radialRange);
    }
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto wall = prism({footprint}, 9);
        std::vector<const Geometry*> tools;
        for (const auto& tool : c.tools) tools.push_back(tool.get());
        // The search comes before subtractAll(), which changes the wall.
        EXPECT_EQ(findHolesInRoundWalls(*wall, tools).size(), c.numFoundHoles);
        EXPECT_TRUE(subtractAll(*wall, tools).empty());
        expectValidSolid(*wall);
        EXPECT_NEAR(wall->getVolume(), wallVolume - c.cutVolume, 1e-3 * c.cutVolume);
        EXPECT_GE(wall->faces().size(), c.faces);
    }
}

// As in files with solid timber walls, many faces of the cuts are coplanar with those of other cuts or of the wall,
// except for rounding errors.
TEST(BuildingCuts, RemoveTheSameVolumeAtEveryAngle) {
    constexpr int kCellsPerAxis = 6;
    std::mt19937 random(1);
    for (int wall = 0; wall < 60; ++wall) {
        // The lines of a grid, in millimetres. The wall fills the grid, and each tool is a box of whole cells.
        std::array<std::array<double, kCellsPerAxis + 1>, 3> lines{};
        for (std::size_t axis = 0; axis < 3; ++axis)
            for (int i = 0; i < kCellsPerAxis; ++i) {
                // The cells are 10 to 109.9 mm along the thickness of the wall...
                const auto tenths = random() % (axis == 1 ? 500 : 10000);
                lines[axis][i + 1] = lines[axis][i] + 10 + static_cast<double>(tenths) / 10;
            }
        struct Cells {
            std::array<int, 3> from, to;
        };
        std::vector<Cells> tools(8);
        // A tool starts at any cell and is one to three cells long on each axis. The remainder is
        // taken before the division by 2, so from = 0 gives an end of 1 to 3, and from = 5 always
        // gives 6. No tool leaves the grid.
        for (auto& [from, to] : tools)
            for (std::size_t axis = 0; axis < 3; ++axis)
                from[axis] = random() % kCellsPerAxis,
                to[axis] = from[axis] + 1 + random() % (kCellsPerAxis - from[axis]) / 2;
        // Adds up the cells that are in no tool, so cells shared by several tools are left out
        // just once. The number of a cell encodes its position: 44 = 2 + 1 * 6 + 1 * 36 is the
        // cell at {2, 1, 1}.
        double remainingVolume = 0;
        for (int cell = 0; cell < kCellsPerAxis * kCellsPerAxis * kCellsPerAxis; ++cell) {
            const std::array<int, 3> position{cell % kCellsPerAxis, cell / kCellsPerAxis % kCellsPerAxis,
                                              cell / kCellsPerAxis / kCellsPerAxis};
            const auto isIn = [&](const Cells& tool) {
                return std::ranges::all_of(std::array{0, 1, 2}, [&](int axis) {
                    return position[axis] >= tool.from[axis] && position[axis] < tool.to[axis];
                });
            };
            if (std::ranges::any_of(tools, isIn)) continue;
            remainingVolume += (lines[0][position[0] + 1] - lines[0][position[0]]) *
                               (lines[1][position[1] + 1] - lines[1][position[1]]) *
                               (lines[2][position[2] + 1] - lines[2][position[2]]);
        }
        // Turning the wall and its tools together does not change the volume, so one expected
        // value serves for all angles.
        for (const double angle : {0., 0.05, 0.3, kPi / 4, 2.}) {
            SCOPED_TRACE(testing::Message() << "wall " << wall << " at " << angle);
            const auto makeBox = [&](const Cells& cells) {
                const auto [x, y, z] = lines;
                std::vector<XYZ> corners;
                for (const auto& [i, j] : {std::pair(cells.from[0], cells.from[1]),
                                           {cells.to[0], cells.from[1]},
                                           {cells.to[0], cells.to[1]},
                                           {cells.from[0], cells.to[1]}}) {
                    const XYZ p = Trf::rotation(kZ, angle).point({x[i], y[j], z[cells.from[2]]});
                    // Rounds x and y to a thousandth of a millimetre after the rotation, and
                    // converts to feet. Each corner moves a little on its own, so sides that lay
                    // in one plane of the grid now differ slightly in position and angle.
                    corners.push_back(XYZ(std::round(p.x * 1000), std::round(p.y * 1000), p.z * 1000) / 304'800);
                }
                return prism({CurveLoop::polygon(corners)}, (z[cells.to[2]] - z[cells.from[2]]) / 304.8);
            };
            const auto solid = makeBox({{0, 0, 0}, {kCellsPerAxis, kCellsPerAxis, kCellsPerAxis}});
            std::vector<std::unique_ptr<Geometry>> toolSolids;
            std::vector<const Geometry*> toolPointers;
            // toolSolids owns the tools. The pointers stay valid while it grows, because only the
            // unique_ptrs move, not the solids.
            for (const Cells& tool : tools) toolPointers.push_back(toolSolids.emplace_back(makeBox(tool)).get());
            EXPECT_TRUE(subtractAll(*solid, toolPointers).empty());
            expectWatertight(*solid);
            EXPECT_NEAR(solid->getVolume(), remainingVolume / std::pow(304.8, 3), 1e-4 * solid->getArea());
        }
    }
}

// Some programs write all cuts of a wall as one solid, and round the coordinates of its corners.
TEST(BuildingCuts, RemoveTheSameVolumeIfJoinedByAThinFilm) {
    std::mt19937 random(1);
    for (int i = 0; i < 30; ++i) {
        const auto wall = box({0, 0, 0}, {20, 1, 10}), tool = makeJoinedNotches(random, 12);
        // The wall and the tool together fill a box of 20 x 1.2 x 10, because the plate covers
        // everything from the wall's side to y = 1.2. What the tool does not fill of that box is
        // what remains of the wall.
        const double remainingVolume = 20 * 10 * 1.2 - tool->getVolume();
        for (const double angle : {0.1, 0.5, 1.1}) {
            SCOPED_TRACE(testing::Message() << "wall " << i << " at " << angle);
            // The wall and the tool are rounded separately. The plate overlaps the wall by 2e-4,
            // just two steps of the rounding, so their nearly parallel faces are very close to
            // each other.
            const auto solid = rotateAndRoundCoordinates(*wall, angle);
            ASSERT_EQ(booleanSolidsCopySecondOperand(*solid, *rotateAndRoundCoordinates(*tool, angle),
                                                     BooleanType::Difference),
                      kSolidOk);
            expectWatertight(*solid);
            EXPECT_NEAR(solid->getVolume(), remainingVolume, 1e-4 * solid->getArea());
        }
    }
}

// The solid also contains many oblique laths elsewhere. They once used up the time for the cut.
TEST(BuildingCuts, SpendNoTimeOnDistantFaces) {
    constexpr double kAngle = 0.5;
    constexpr int kLaths = 200;
    std::mt19937 random(1);
    const auto solid = rotateAndRoundCoordinates(*box({0, 0, 0}, {20, 1, 10}), kAngle),
               tool = makeJoinedNotches(random, 3);
    const double remainingVolume = 20 * 10 * 1.2 - tool->getVolume();
    for (int i = 0; i < kLaths; ++i) {
        const auto lath = box({0, 0, 0}, {100, 0.05, 0.1});
        ASSERT_EQ(lath->transform(Trf::concatTrf(Trf::translation({100 + 0.2 * i, 0, 0}), Trf::rotation(kZ, 0.8))), 0);
        // The laths are added without a boolean operation. Each has a volume of 100 * 0.05 * 0.1 =
        // 0.5, which the expected volume at the end includes.
        solid->addGeometry(*lath);
    }
    const CutBudget budget;
    // Uses up 2.9 seconds of the budget in advance and requires that this is still within it. The
    // cut has to succeed with what is left, so work on the laths would make it fail.
    ASSERT_TRUE(CutBudget::spend(std::chrono::milliseconds(2900)));
    ASSERT_EQ(
        booleanSolidsCopySecondOperand(*solid, *rotateAndRoundCoordinates(*tool, kAngle), BooleanType::Difference),
        kSolidOk);
    EXPECT_NEAR(solid->getVolume(), remainingVolume + kLaths * 0.5, 0.05);
}

// The notches are half a foot wide and a foot deep, in a beam along x or along y.
TEST(BuildingCuts, NotchAnEdgeHundredsOfTimes) {
    constexpr int kNotchCount = 300;
    for (const bool isRotated : {false, true}) {
        SCOPED_TRACE(isRotated);
        const auto makeBlock = [&](double from, double to, double halfWidth, double bottom, double height) {
            std::vector<XYZ> corners{{from, -halfWidth, bottom},
                                     {to, -halfWidth, bottom},
                                     {to, halfWidth, bottom},
                                     {from, halfWidth, bottom}};
            // A quarter turn, written without sines so that the coordinates stay exact. It keeps
            // the corners in the same direction of rotation, unlike swapping x and y.
            for (XYZ& p : corners) p = isRotated ? XYZ(-p.y, p.x, p.z) : p;
            return prism({CurveLoop::polygon(corners)}, height);
        };
        const auto beam = makeBlock(0, kNotchCount, 0.5, 0, 3);
        std::vector<std::unique_ptr<Geometry>> notches;
        std::vector<const Geometry*> tools;
        for (int i = 0; i < kNotchCount; ++i)
            tools.push_back(notches.emplace_back(makeBlock(i + 0.25, i + 0.75, 1, 2, 2)).get());
        EXPECT_TRUE(subtractAll(*beam, tools).empty());
        expectValidSolid(*beam);
        // Each foot of the beam has a volume of 3, and its notch removes 0.5 * 1 * 1.
        EXPECT_NEAR(beam->getVolume(), kNotchCount * (3 - 0.5), 1e-6);
        // Each notch adds its three sides, and one more piece of the top.
        EXPECT_EQ(beam->faces().size(), 6 + kNotchCount * 4);
    }
}

// A steel section of 150 x 300 mm. The notch ends at the inner face of the flange, at an angle of 1.7e-6 rad to it.
// If triangles replaced the rounded corners, the section would have many more faces.
TEST(BuildingCuts, NotchSteelAtNearlyCoplanarFaces) {
    const auto mm = [](double x, double y) { return XYZ(x, y, 0) / 304.8; };
    CurveLoop section, notch;
    const auto addLines = [&](CurveLoop& loop, const std::vector<XYZ>& corners) {
        for (std::size_t i = 1; i < corners.size(); ++i)
            loop.append(std::make_unique<GLine>(corners[i - 1], corners[i]));
    };
    // `turn` is negative for clockwise arcs. A GArc gets a range from 0 to the size of the turn,
    // so the direction is expressed by reversing the second axis. The first arc of the section
    // starts at (18.5, -139) and turns by -kPi / 2 to (3.5, -124), where the next line begins.
    const auto addArc = [&](CurveLoop& loop, double x, double y, double radius, double startAngle, double turn) {
        const XYZ startDirection(std::cos(startAngle), std::sin(startAngle), 0),
            perpendicular(-startDirection.y, startDirection.x, 0);
        loop.append(std::make_unique<GArc>(mm(x, y), radius / 304.8, startDirection,
                                           turn < 0 ? -perpendicular : perpendicular, 0, std::abs(turn)));
    };
    addLines(section, {mm(-75, -150), mm(75, -150), mm(75, -139), mm(18.5, -139)});
    addArc(section, 18.5, -124, 15, -kPi / 2, -kPi / 2);
    addLines(section, {mm(3.5, -124), mm(3.5, 124)});
    addArc(section, 18.5, 124, 15, kPi, -kPi / 2);
    addLines(section, {mm(18.5, 139), mm(75, 139), mm(75, 150), mm(-75, 150), mm(-75, 139), mm(-18.5, 139)});
    addArc(section, -18.5, 124, 15, kPi / 2, -kPi / 2);
    addLines(section, {mm(-3.5, 124), mm(-3.5, -124)});
    addArc(section, -18.5, -124, 15, 0, -kPi / 2);
    addLines(section, {mm(-18.5, -139), mm(-75, -139), mm(-75, -150)});
    const auto beam = prism({section}, 2000 / 304.8);

    addLines(notch, {mm(0, 0), mm(40, 0)});
    addArc(notch, 40, 20, 20, -kPi / 2, kPi / 2);
    addLines(notch, {mm(60, 20), mm(0, 20), mm(0, 0)});
    const auto tool = prism({notch}, 60 / 304.8);
    constexpr double kTilt = 1.7e-6;
    // The notch's x runs along the beam from -5 to 55 mm, its y from 119 to 139 mm, and its depth
    // through the web from 30 to -30 mm. Over a length of 60 mm, the tilt moves its upper face by
    // only 0.0001 mm from the flange.
    ASSERT_EQ(tool->transform({{0, kTilt, 1}, {0, 1, -kTilt}, {-1, 0, 0}, XYZ(30, 119, -5) / 304.8}), 0);

    const double before = beam->getVolume();
    ASSERT_EQ(booleanSolidsCopySecondOperand(*beam, *tool, BooleanType::Difference), kSolidOk);
    // The notch cuts the web, which is 7 mm thick, and the fillets between web and flange.
    const double webVolume = 7 * (55 * 20 - (1 - kPi / 4) * 400), filletVolume = 2 * (1 - kPi / 4) * 225 * 55;
    // The web loses 55 x 20 mm less the rounded corner of the notch, which has a radius of 20.
    // Each fillet has a section of (1 - kPi / 4) * 15 * 15. That corner also spares a little of
    // the fillets, about 50 cubic millimetres, which the tolerance covers.
    EXPECT_NEAR((before - beam->getVolume()) * std::pow(304.8, 3), webVolume + filletVolume, 100);
    // The beam starts with 18 faces: 12 flat sides, 4 rounded ones and 2 ends.
    EXPECT_LE(beam->faces().size(), 25u);
    expectValidSolid(*beam);
}

// A bar with a rounded edge. The tool is a skin of 0.05 mm on two of its sides, which turns the edge into a chamfer.
TEST(BuildingCuts, RemoveTheSameVolumeWhicheverFaceIsFirst) {
    const auto mm = [](double x, double y) { return XYZ(x, y, 0) / 304.8; };
    CurveLoop section;
    section.append(std::make_unique<GLine>(mm(0, 0), mm(30, 0)));
    section.append(std::make_unique<GArc>(mm(30, 5), 5 / 304.8, -kY, kX, 0, kPi / 2));
    for (const auto& [from, to] : {std::pair(mm(35, 5), mm(35, 30)), {mm(35, 30), mm(0, 30)}, {mm(0, 30), mm(0, 0)}})
        section.append(std::make_unique<GLine>(from, to));
    // The last two corners are the ends of the rounded edge. The skin goes straight from one to
    // the other, so its chord cuts off what the arc has outside it.
    std::vector<XYZ> skin = {mm(0, 0), mm(0, -0.05), mm(35.05, -0.05), mm(35.05, 30), mm(35, 30), mm(35, 5), mm(30, 0)};
    for (std::size_t first = 0; first < skin.size(); ++first) {
        SCOPED_TRACE(first);
        PolygonShell shell;
        PolygonShell::Ring low, high;
        for (const XYZ& p : skin) low.push_back(shell.addPoint(p)), high.push_back(shell.addPoint(p + kZ));
        for (std::size_t i = 0; i < skin.size(); ++i) {
            const std::size_t next = (i + 1) % skin.size();
            // The skin runs counter-clockwise, so this order makes the sides face outwards. The
            // lower face needs the reverse order to face down.
            ASSERT_EQ(shell.addFace({{low[i], low[next], high[next], high[i]}}), 0);
        }
        ASSERT_EQ(shell.addFace({{low.rbegin(), low.rend()}}), 0);
        ASSERT_EQ(shell.addFace({high}), 0);
        // The cut changes the beam, so each round needs a new one.
        const auto beam = prism({section}, 1);
        const double before = beam->getVolume();
        ASSERT_EQ(booleanSolidsCopySecondOperand(*beam, *shell.makeGeometry(), BooleanType::Difference), kSolidOk);
        // Between an arc of radius 5 and its chord there are 25 * (kPi / 4 - 1 / 2), about 7.13
        // square millimetres. The bar is one foot long, so its volume in cubic feet equals its
        // section in square feet, and two factors of 304.8 suffice.
        EXPECT_NEAR((before - beam->getVolume()) * 304.8 * 304.8, 25 * (kPi / 4 - 0.5), 1e-3);
        // Makes the next corner the first one. The shape stays the same, but its points and faces
        // are numbered differently, and the result must not depend on that.
        std::ranges::rotate(skin, skin.begin() + 1);
    }
}
