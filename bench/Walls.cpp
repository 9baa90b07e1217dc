// A building of ten storeys with 10,000 walls, four to a room, with mitred and butted corners, and two openings each.
//
//   taskset -c 0 build/release/bin/Walls
#include <benchmark/benchmark.h>

#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"

namespace {

constexpr int kStoreys = 10, kRoomsPerStorey = 250;
constexpr double kWallLength = 20, kWallHeight = 9, kWallWidth = 1;

struct Building {
    ADocument document;
    std::vector<VWall*> walls;

    Building() {
        const ElementId wallType = document.add(std::make_unique<BasicWallType>(kWallWidth)).getId();
        for (int storey = 0; storey < kStoreys; ++storey) {
            const AString name = AString::format("Level %d", storey);
            const ElementId level = document.add(std::make_unique<Level>(name, storey * 10.)).getId();
            for (int room = 0; room < kRoomsPerStorey; ++room)
                addRoom(room % 25 * 30., room / 25 * 30., storey * 10., wallType, level);
        }
    }

    void addRoom(double x, double y, double z, ElementId wallType, ElementId level) {
        const XYZ corners[] = {
            {x, y, z}, {x + kWallLength, y, z}, {x + kWallLength, y + kWallLength, z}, {x, y + kWallLength, z}};
        const std::size_t firstWall = walls.size();
        for (int i = 0; i < 4; ++i) {
            const XYZ from = corners[i], to = corners[(i + 1) % 4], along = (to - from) / kWallLength;
            VWall* wall = makeNewWall(document, std::make_unique<GLine>(from, to), wallType, level, kWallHeight);
            const auto pointAt = [&](double distance, double up) { return from + along * distance + XYZ(0, 0, up); };
            OpeningBase::createRectOpening(document, pointAt(4, 0), pointAt(7, 7), wall->getId());
            OpeningBase::createRectOpening(document, pointAt(10, 3), pointAt(14, 7), wall->getId());
            walls.push_back(wall);
        }
        for (int i = 0; i < 4; ++i) {
            const WallEnd ends[] = {{walls[firstWall + i]->getId(), 1}, {walls[firstWall + (i + 1) % 4]->getId(), 0}};
            (void)joinWalls(document, {i % 2 ? WallJoinType::Mitre : WallJoinType::Butt, {ends[0], ends[1]}});
        }
    }

    // Returns whether all walls exist and, judging by their volume, all openings are cut.
    bool isComplete() const {
        double volume = 0;
        for (const VWall* wall : walls) volume += wall->getGeometry()->getFacets().getVolume();
        const double volumeOfWall = (kWallLength * kWallHeight - 3 * 7 - 4 * 4) * kWallWidth;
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
    double height = kWallHeight;
    for (auto _ : state) {
        building.walls[5000]->setHeight(height += 0.001);
        makeTriangles(building);
    }
    building.walls[5000]->setHeight(kWallHeight);
    if (!building.isComplete()) state.SkipWithError("the volume of the walls is wrong");
}
BENCHMARK(ChangeOneWall)->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
