// Measures how long it takes to read an attribute by name, and to create an entity.
#include <benchmark/benchmark.h>

#include "IFCFileModelOptions.h"
#include "IFCFileOwner.h"
#include "IFCLabel.h"
#include "IFCTransaction.h"

namespace {

OwnerReturn<IFCFileOwner> createModel() {
    IFCFileModelOptions options;
    options.setSchemaFile(SOURCE_DIR "/EDM/IFC2X3_TC1.exp");
    options.setSchemaName("IFC2x3");
    return IFCFileOwner::create(options);
}

// Reads an attribute of a million entities, which don't fit into the processor's caches.
void ReadAttribute(benchmark::State& state) {
    const OwnerReturn<IFCFileOwner> file = createModel();
    std::vector<IFCAnyHandle> solids(1'000'000);
    for (std::size_t i = 0; i < solids.size(); ++i) {
        solids[i] = file->createInstance("IfcExtrudedAreaSolid");
        solids[i].set("Depth", static_cast<double>(i));
    }

    const AString name = "Depth";
    for (auto _ : state) {
        double sum = 0.0;
        for (const IFCAnyHandle& solid : solids) {
            EDMReal depth;
            solid.get(name, depth);
            sum += depth.value;
        }
        if (sum != 499'999.5 * 1e6) state.SkipWithError("wrong sum");
    }
    state.SetItemsProcessed(state.iterations() * solids.size());
    file->close();
}
BENCHMARK(ReadAttribute)->Unit(benchmark::kMillisecond);

void CreateEntity(benchmark::State& state) {
    const OwnerReturn<IFCFileOwner> file = createModel();
    IFCTransaction transaction(*file);
    const IFCAnyHandle history = file->createInstance("IfcOwnerHistory");
    const IFCAnyHandle placement = file->createInstance("IfcLocalPlacement");
    IFCAnyHandle last;
    for (auto _ : state) {
        last = file->createBeam("0Zx4c8d1j4QvJr3Zl1n0a0", history, "Timber:Beam 120 x 240:184712", {}, {}, placement,
                                {}, "184712");
    }
    if (last.getString("Tag") != "184712" || last.get("ObjectPlacement") != placement)
        state.SkipWithError("wrong values");
    state.SetItemsProcessed(state.iterations());
    transaction.commit();
    file->close();
}
BENCHMARK(CreateEntity);

}    // namespace

BENCHMARK_MAIN();
