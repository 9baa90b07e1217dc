// A building of ten storeys with 10,000 walls, four to a room, with mitred and butted corners, and two openings each.
//
//   taskset -c 0 build/release/bin/Walls
#include <benchmark/benchmark.h>

#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"

namespace {

constexpr int kStoreys = 10, kRoomsPerStorey = 250;
constexpr double kLength = 20, kHeight = 9, kWidth = 1;

struct Building {
    ADocument document;
    std::vector<VWall*> walls;

    Building() {
        const ElementId type = document.add(std::make_unique<BasicWallType>(kWidth)).getId();
        for (int storey = 0; storey < kStoreys; ++storey) {
            const AString name = AString::format("Level %d", storey);
            const ElementId level = document.add(std::make_unique<Level>(name, storey * 10.)).getId();
            for (int room = 0; room < kRoomsPerStorey; ++room)
                addRoom(room % 25 * 30., room / 25 * 30., storey * 10., type, level);
        }
    }

    void addRoom(double x, double y, double z, ElementId type, ElementId level) {
        const XYZ corners[] = {{x, y, z}, {x + kLength, y, z}, {x + kLength, y + kLength, z}, {x, y + kLength, z}};
        const std::size_t first = walls.size();
        for (int i = 0; i < 4; ++i) {
            const XYZ from = corners[i], to = corners[(i + 1) % 4], along = (to - from) / kLength;
            VWall* wall = makeNewWall(document, std::make_unique<GLine>(from, to), type, level, kHeight);
            const auto pointAt = [&](double distance, double up) { return from + along * distance + XYZ(0, 0, up); };
            OpeningBase::createRectOpening(document, pointAt(4, 0), pointAt(7, 7), wall->getId());
            OpeningBase::createRectOpening(document, pointAt(10, 3), pointAt(14, 7), wall->getId());
            walls.push_back(wall);
        }
        for (int i = 0; i < 4; ++i) {
            const WallEnd ends[] = {{walls[first + i]->getId(), 1}, {walls[first + (i + 1) % 4]->getId(), 0}};
            (void)joinWalls(document, {i % 2 ? WallJoinType::Mitre : WallJoinType::Butt, {ends[0], ends[1]}});
        }
    }

    // Returns whether all walls exist and, judging by their volume, all openings are cut.
    bool isComplete() const {
        double volume = 0;
        for (const VWall* wall : walls) volume += wall->getGeometry()->getFacets().getVolume();
        const double volumeOfWall = (kLength * kHeight - 3 * 7 - 4 * 4) * kWidth;
        return std::abs(volume - volumeOfWall * static_cast<double>(walls.size())) < 1e-3 && walls.size() == 10'000;
    }
};

void makeTriangles(const Building& building) {
    for (const VWall* wall : building.walls)
        benchmark::DoNotOptimize(wall->getGeometry()->getFacets().triangles.size());
}

void MakeDocument(benchmark::State& state) {
    for (auto _ : state) Building building;
}
BENCHMARK(MakeDocument)->Unit(benchmark::kMillisecond);

void MakeSolidsAndTriangles(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto building = std::make_unique<Building>();
        state.ResumeTiming();
        makeTriangles(*building);
        state.PauseTiming();
        if (!building->isComplete()) state.SkipWithError("the volume of the walls is wrong");
        building.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(MakeSolidsAndTriangles)->Unit(benchmark::kMillisecond);

// Changes one wall, and then gets the triangles of all walls, as a view does.
void ChangeOneWall(benchmark::State& state) {
    Building building;
    makeTriangles(building);
    double height = kHeight;
    for (auto _ : state) {
        building.walls[5000]->setHeight(height += 0.001);
        makeTriangles(building);
    }
    building.walls[5000]->setHeight(kHeight);
    if (!building.isComplete()) state.SkipWithError("the volume of the walls is wrong");
}
BENCHMARK(ChangeOneWall)->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
