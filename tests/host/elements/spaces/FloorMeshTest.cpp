#include "host/elements/spaces/FloorMesh.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>

namespace {

constexpr double kFloorSize = 100;

using Lines = std::vector<FloorMesh::DrawnLine>;

void addLine(Lines& lines, UV from, UV to) { lines.push_back({{from, to}, LineKind::Bound}); }

// Lines through the middle of the floor, each turned by `angle` against the one before.
void addStar(Lines& lines, int count, double angle) {
    for (int i = 0; i < count; ++i) {
        const double u = 40 * std::cos(i * angle), v = 40 * std::sin(i * angle), middle = kFloorSize / 2;
        addLine(lines, {middle - u, middle - v}, {middle + u, middle + v});
    }
}

}    // namespace

// Some of these floors can't be divided, but none may take minutes.
TEST(FloorMesh, TerminatesForDifficultLines) {
    struct Case {
        const char* name;
        std::function<void(Lines&)> addLines;
        bool isBuilt;
        double offset = 0;
        UV room{50, 51};
    };
    const Case cases[] = {
        {"through one point", [](Lines& lines) { addStar(lines, 800, M_PI / 800); }, true},
        {"nearly coincident", [](Lines& lines) { addStar(lines, 800, 1e-6); }, true},
        {"in a strip",
         [](Lines& lines) {
             for (int i = 0; i < 150; ++i) addLine(lines, {10, 50 + i * 6e-4}, {90, 50 + i * 71 % 150 * 6e-4});
         },
         true},
        {"in a fine hatch",
         [](Lines& lines) {
             for (double position = 1; position < 99; position += 0.1)
                 addLine(lines, {1, position}, {99, position}), addLine(lines, {position, 1}, {position, 99});
         },
         false},
        {"far from a room", [](Lines& lines) { addStar(lines, 10, 0.3); }, true, 1e7, {0, 0}},
        {"without a position",
         [](Lines& lines) {
             addLine(lines, {std::numeric_limits<double>::quiet_NaN(), 0}, {5, 5});
         },
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Lines lines{{{{0, 0}, {kFloorSize, 0}, {kFloorSize, kFloorSize}, {0, kFloorSize}}, LineKind::Bound}};
        c.addLines(lines);
        for (auto& [outline, kind] : lines)
            for (UV& corner : outline) corner = {corner.u + c.offset, corner.v + c.offset};
        FloorMesh mesh;
        ASSERT_EQ(!mesh.build(lines, {&c.room, 1}), c.isBuilt);
        double area = 0;
        for (int i = 0; i < mesh.size(); ++i) area += mesh.getArea(i);
        EXPECT_NEAR(area, c.isBuilt ? kFloorSize * kFloorSize : 0, 1e-3);
    }
}
