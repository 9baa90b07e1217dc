// Exports ten storeys of walls with two windows each, with types, properties and quantities; then a tower with one wall
// on each storey, all with the same GlobalId, as careless programs write them. The time must grow in proportion to the
// number of walls.
//
//   taskset -c 0 build/release/bin/Export
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/LoadedExtension.h"
#include "app/commands/Commands.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/project/SampleFamilies.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"

namespace {

// Adds rows of walls. Each wall is 20 feet long and has two windows.
void addWalls(ADocument& document, int numWalls, int numStoreys) {
    const ElementId type = document.add(std::make_unique<BasicWallType>(1)).getId();
    const FamilySymbol& window = addDoorOrWindowFamily(document, OST_Windows, 3, 4);
    for (int storey = 0; storey < numStoreys; ++storey) {
        const ElementId level =
            document.add(std::make_unique<Level>(AString::format("Level %d", storey), storey * 10.)).getId();
        for (int i = 0; i < numWalls / numStoreys; ++i) {
            const XYZ from(i % 20 * 25., i / 20 * 10., storey * 10.);
            const ElementId wall =
                makeNewWall(document, std::make_unique<GLine>(from, from + XYZ(20, 0, 0)), type, level, 9)->getId();
            for (const double distance : {5., 15.}) {
                const Trf placement = Trf::translation(from + XYZ(distance, 0, 3));
                if (FamilyInstance::create(document, window, placement, level).setHostId(wall)) std::abort();
            }
        }
    }
}

void exportDocument(benchmark::State& state, ADocument& document) {
    const LoadedExtension module("libQuorbin.so");
    const LoadedLibrary exporter("libexporter.so");
    const std::string path = std::filesystem::temp_directory_path() / "quorbin-bench.ifc";
    constexpr InterfaceFileType kWithQuantities{22};
    for (auto _ : state) {
        const std::unique_ptr<ItfFilter> filter = module->createFilter(&document, kWithQuantities, FilterKind::Export);
        if (exporter.function<decltype(exportFile)>("exportFile")(dynamic_cast<ItfExporter&>(*filter), document,
                                                                  path.c_str()))
            state.SkipWithError("the export is incomplete");
    }
    std::filesystem::remove(path);
}

void exportBuilding(benchmark::State& state) {
    const std::unique_ptr<ADocument> document = createNewProject();
    addWalls(*document, static_cast<int>(state.range(0)), 10);
    exportDocument(state, *document);
}
BENCHMARK(exportBuilding)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond)->Iterations(1);

void exportTower(benchmark::State& state) {
    const std::unique_ptr<ADocument> document = createNewProject();
    const int numStoreys = static_cast<int>(state.range(0));
    addWalls(*document, numStoreys, numStoreys);
    for (VWall* wall : document->getElements<VWall>())
        if (wall->addParamAString(IFC_GUID, "2O2Fr$t4X7Zf8NOew3FLOH")) std::abort();
    exportDocument(state, *document);
}
BENCHMARK(exportTower)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond)->Iterations(1);

}    // namespace

BENCHMARK_MAIN();
