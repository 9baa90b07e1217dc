// Reads and writes a building of 131 MB and 1.9 million instances as an import and an export do, on one core and on all
// of them.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include "IFCFileOwner.h"
#include "IFCFileWriteOptions.h"
#include "ImporterIFC.h"
#include "bench/StepFile.h"

namespace {

constexpr int kFlats = 13'000;

struct LargeFile {
    LargeFile() { bench::writeStepFile(path, kFlats); }

    const FileUtil::AutoCleanTempFolder folder;
    const std::string path = folder.getPath().toUtf8() + "/large.ifc";
};

const LargeFile& largeFile() {
    static const LargeFile file;
    return file;
}

// Returns whether each flat has its wall, and the last wall has its inverse references to properties.
bool isComplete(const IFCFileOwner& file) {
    std::vector<IFCAnyHandle> walls;
    file.getEDMModel().getEntityList(IFCEntityType::IfcWall, walls, IFCSubtypes::Include);
    if (walls.size() != kFlats) return false;
    std::set<IFCAnyHandle> properties;
    walls.back().getIfExist("IsDefinedBy", properties);
    return properties.size() == 2;
}

void read(const std::string& path, IFCFileOwner& file) {
    ImporterIFC importer;
    file.initializeEDM(false);
    file.readEDMFile(importer, path);
    file.populateInverseMap();
}

double peakMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

// Uses as many cores as the benchmark's argument says, or all of them if that is 0.
void useCores(const benchmark::State& state) {
    if (state.range(0)) setenv("QUORBIN_THREADS", std::to_string(state.range(0)).c_str(), 1);
    else unsetenv("QUORBIN_THREADS");
}

void ReadStep(benchmark::State& state) {
    useCores(state);
    const std::string& path = largeFile().path;
    for (auto _ : state) {
        IFCFileOwner file;
        read(path, file);
        state.PauseTiming();
        if (!isComplete(file)) return state.SkipWithError("a wall or its properties are missing");
        file.close();
        state.ResumeTiming();
    }
    state.counters["peak MB"] = peakMegabytes();
}
BENCHMARK(ReadStep)->ArgName("cores")->Arg(1)->Arg(0)->UseRealTime()->Unit(benchmark::kMillisecond);

void WriteStep(benchmark::State& state) {
    useCores(state);
    IFCFileOwner file;
    read(largeFile().path, file);
    const std::string copy = largeFile().folder.getPath().toUtf8() + "/copy.ifc";
    IFCFileWriteOptions options;
    options.setFileName(copy);
    for (auto _ : state) file.write(options);

    read(copy, file);
    if (!isComplete(file)) state.SkipWithError("the copy is incomplete");
}
BENCHMARK(WriteStep)->ArgName("cores")->Arg(1)->Arg(0)->UseRealTime()->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
