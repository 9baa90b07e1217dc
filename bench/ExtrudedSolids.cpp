// Writes the outlines of walls as extruded solids, as exports do. The walls share a material, and have either no
// openings or a door and a window.
#include <benchmark/benchmark.h>

#include "ExporterIFC.h"
#include "IFCFileModelOptions.h"
#include "IFCTransaction.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/StyleSettings.h"
#include "host/geometry/curves/CurveLoop.h"

namespace {

struct SampleElement final : ElementKind<SampleElement> {};

CurveLoop makeRectangle(double x, double z, double width, double height) {
    return CurveLoop::polygon({{x, 0, z}, {x + width, 0, z}, {x + width, 0, z + height}, {x, 0, z + height}});
}

void WriteWalls(benchmark::State& state) {
    IFCFileModelOptions options;
    options.setSchemaFile(SOURCE_DIR "/EDM/IFC2X3_TC1.exp");
    options.setSchemaName("IFC2x3");
    const CurveLoop wall = makeRectangle(0, 0, 20, 10), door = makeRectangle(2, 0.5, 3, 7),
                    window = makeRectangle(10, 3, 5, 4);
    const std::vector<const CurveLoop*> outlines =
        state.range(0) ? std::vector<const CurveLoop*>{&wall, &door, &window} : std::vector<const CurveLoop*>{&wall};
    const Plane front({1, 0, 0}, {0, 0, 1}, {0, -1, 0}, {});
    constexpr int kWalls = 10'000;
    for (auto _ : state) {
        state.PauseTiming();
        const OwnerReturn<IFCFileOwner> file = IFCFileOwner::create(options);
        ADocument document;
        const Element& element = document.add(std::make_unique<SampleElement>());
        auto session = std::make_unique<ExporterIFC>(InterfaceFileType{}, &document);
        session->getFileOwner() = *file;
        session->getCurrentExporter().materialId =
            document.getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Brick"});
        IFCTransaction transaction(session->getFileOwner());
        state.ResumeTiming();
        for (int i = 0; i < kWalls; ++i)
            session->getFileOwner().createExtrudedSolidFromCurveLoop(*session, &element, OST_Walls, outlines, front,
                                                                     {0, 1, 0}, 0.5);
        state.PauseTiming();
        if (file->getEDMModel().getEntityCount(IFCEntityType::IfcStyledItem, IFCSubtypes::Include) != kWalls)
            return state.SkipWithError("walls are missing");
        transaction.commit();
        file->close();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * kWalls);
}
BENCHMARK(WriteWalls)->ArgName("openings")->Arg(0)->Arg(2)->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
