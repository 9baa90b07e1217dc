// Plates and walls with thousands of holes, such as perforated sheets, gratings and facades. The time must grow in
// proportion to the number of holes.
//
//   build/release/bin/Holes
#include <benchmark/benchmark.h>

#include "host/document/model/ADocument.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "host/geometry/solids/Solids.h"

namespace {

// Outlines of a wall along x and of its holes. The holes are in rows of a hundred, with one every four feet.
CurveLoop makeRectangle(double x, double z, double width, double height) {
    return CurveLoop::polygon({{x, 0, z}, {x + width, 0, z}, {x + width, 0, z + height}, {x, 0, z + height}});
}
CurveLoop makeHole(int i) { return makeRectangle(4 * (i % 100) + 1, 4 * (i / 100) + 1, 2, 2); }
CurveLoop makeOutline(int numHoles) { return makeRectangle(0, 0, 400, numHoles / 25.); }

void expectHoles(benchmark::State& state, const Geometry& plate, int numHoles) {
    if (std::abs(plate.getFacets().getVolume() - 12. * numHoles) > 1e-3 * numHoles)
        state.SkipWithError("holes are missing");
}

void CutHoles(benchmark::State& state) {
    const int numHoles = static_cast<int>(state.range(0));
    std::vector<std::unique_ptr<Geometry>> holes;
    std::vector<const Geometry*> tools;
    Geometry wall;
    const CurveLoop outline = makeOutline(numHoles);
    if (wall.extrudeCurveLoops({&outline, 1}, {0, 1, 0}, 1)) std::abort();
    for (int i = 0; i < numHoles; ++i) {
        CurveLoop loop = makeHole(i);
        loop.move({0, -1, 0});
        tools.push_back(holes.emplace_back(std::make_unique<Geometry>()).get());
        if (holes.back()->extrudeCurveLoops({&loop, 1}, {0, 1, 0}, 3)) std::abort();
    }
    for (auto _ : state) {
        Geometry solid(wall);
        if (!subtractAll(solid, tools).empty()) state.SkipWithError("a cut failed");
        expectHoles(state, solid, numHoles);
    }
}
BENCHMARK(CutHoles)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

void ExtrudeSketchWithHoles(benchmark::State& state) {
    const int numHoles = static_cast<int>(state.range(0));
    ADocument document;
    std::vector<CurveLoop> loops{makeOutline(numHoles)};
    for (int i = 0; i < numHoles; ++i) loops.push_back(makeHole(i));
    const Plane plane({0, -1, 0}, {});
    const Sketch* sketch = createSketchForCurveLoops(document, loops, &plane);
    for (auto _ : state) {
        std::vector<CurveLoop> drawn;
        if (checkSketch(sketch) || sketch->getCurveLoops(drawn)) return state.SkipWithError("the sketch is invalid");
        Geometry plate;
        for (const std::vector<CurveLoop>& part : groupCurveLoops(std::move(drawn), {0, 1, 0}))
            if (plate.extrudeCurveLoops(part, {0, 1, 0}, 1)) return state.SkipWithError("the plate can't be extruded");
        expectHoles(state, plate, numHoles);
    }
}
BENCHMARK(ExtrudeSketchWithHoles)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

// Adds openings as separate elements, which users can move.
void AddOpenings(benchmark::State& state) {
    const int numHoles = static_cast<int>(state.range(0));
    for (auto _ : state) {
        ADocument document;
        const ElementId type = document.add(std::make_unique<BasicWallType>(1)).getId();
        const ElementId level = document.add(std::make_unique<Level>("Ground", 0)).getId();
        const VWall* wall =
            makeNewWall(document, std::make_unique<GLine>(XYZ(), XYZ(400, 0, 0)), type, level, numHoles / 25.);
        for (int i = 0; i < numHoles; ++i) {
            const BBox hole = makeHole(i).getBBox();
            OpeningBase::createRectOpening(document, hole.min, hole.max, wall->getId());
        }
        expectHoles(state, *wall->getGeometry(), numHoles);
    }
}
BENCHMARK(AddOpenings)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
