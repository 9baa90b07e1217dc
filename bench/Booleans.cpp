// Boolean operations on walls: openings one after the other, gables, and mitred ends; and on a solid of many faces.
#include <benchmark/benchmark.h>

#include "host/geometry/solids/Solids.h"

namespace {

Geometry extrude(const std::vector<XYZ>& corners, const XYZ& direction, double depth) {
    Geometry solid;
    const CurveLoop outline = CurveLoop::polygon(corners);
    if (solid.extrudeCurveLoops({&outline, 1}, direction, depth)) std::abort();
    return solid;
}

// A vertical box along x that is a foot thick.
Geometry makeBox(double x, double z, double width, double height) {
    return extrude({{x, 0, z}, {x + width, 0, z}, {x + width, 0, z + height}, {x, 0, z + height}}, {0, 1, 0}, 1);
}

void cut(benchmark::State& state, Geometry& wall, const Geometry& tool) {
    if (booleanSolidsCopySecondOperand(wall, tool, BooleanType::Difference)) state.SkipWithError("a cut failed");
}

void CutOpenings(benchmark::State& state) {
    const int openingsPerWall = static_cast<int>(state.range(0)), numWalls = 10'000 / openingsPerWall;
    for (auto _ : state)
        for (int w = 0; w < numWalls; ++w) {
            Geometry wall = makeBox(0, 0, 4. * openingsPerWall, 10);
            for (int i = 0; i < openingsPerWall; ++i) cut(state, wall, makeBox(4 * i + 1, i % 2 ? 3 : 0, 2, 4));
            if (wall.getFacets().triangles.empty()) state.SkipWithError("a wall has no triangles");
        }
    state.SetItemsProcessed(state.iterations() * 10'000);
}
BENCHMARK(CutOpenings)->ArgName("in each wall")->Arg(1)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond);

void ClipGables(benchmark::State& state) {
    for (auto _ : state)
        for (int w = 0; w < 100; ++w) {
            Geometry wall = makeBox(0, 0, 20, 12);
            cut(state, wall, extrude({{-2, -3, 6}, {10, -3, 12}, {10, -3, 40}, {-2, -3, 40}}, {0, 1, 0}, 9));
            cut(state, wall, extrude({{10, -3, 12}, {22, -3, 6}, {22, -3, 40}, {10, -3, 40}}, {0, 1, 0}, 9));
            if (wall.faces().size() != 7) state.SkipWithError("a gable has the wrong number of faces");
        }
    state.SetItemsProcessed(state.iterations() * 200);
}
BENCHMARK(ClipGables)->Unit(benchmark::kMillisecond);

// Cuts 400 walls, each at both mitred ends and along both slopes of a roof.
void ClipMitredWalls(benchmark::State& state) {
    for (auto _ : state)
        for (int w = 0; w < 400; ++w) {
            Geometry wall = makeBox(0, 0, 30, 12);
            cut(state, wall, extrude({{0, 0, -1}, {1, 1, -1}, {-9, 1, -1}, {-9, 0, -1}}, {0, 0, 1}, 99));
            cut(state, wall, extrude({{30, 0, -1}, {39, 0, -1}, {39, 1, -1}, {29, 1, -1}}, {0, 0, 1}, 99));
            for (const double slope : {-0.5, 0.5}) {
                const double z = slope < 0 ? 18 : 3;
                cut(state, wall,
                    extrude({{-9, -9, z - 9 * slope}, {39, -9, z + 39 * slope}, {39, -9, 99}, {-9, -9, 99}}, {0, 1, 0},
                            20));
            }
        }
    state.SetItemsProcessed(state.iterations() * 1600);
}
BENCHMARK(ClipMitredWalls)->Unit(benchmark::kMillisecond);

// Cuts a small opening into a round solid that is given by many flat faces, as in many files.
void CutSolidWithManyFaces(benchmark::State& state) {
    const int numCorners = static_cast<int>(state.range(0));
    std::vector<XYZ> corners;
    for (int i = 0; i < numCorners; ++i)
        corners.emplace_back(50 * std::cos(2 * kPi * i / numCorners), 50 * std::sin(2 * kPi * i / numCorners), 0);
    const Geometry drum = extrude(corners, {0, 0, 1}, 10),
                   tool = extrude({{45, -1, 2}, {55, -1, 2}, {55, 1, 2}, {45, 1, 2}}, {0, 0, 1}, 4);
    for (auto _ : state) {
        Geometry solid(drum);
        cut(state, solid, tool);
    }
}
BENCHMARK(CutSolidWithManyFaces)->ArgName("faces")->Arg(100)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
