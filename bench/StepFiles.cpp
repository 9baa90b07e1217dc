// Reading and writing a STEP file of 1.7 million instances, without the module around it.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/StepFile.h"
#include "sdai/Parallel.h"
#include "sdai/StepReader.h"
#include "sdai/StepWriter.h"

using namespace sdai;

namespace {

class LargeFile {
public:
    LargeFile() : count_(bench::writeStepFile(path, 11'600)) {}
    ~LargeFile() {
        std::filesystem::remove(path);
        std::filesystem::remove(copy);
    }

    // Null when anything was wrong or missing.
    StepReadResult read(int threads) const {
        SchemaDiagnostics diagnostics;
        const auto findSchema = [&](std::string_view) {
            return loadSchema(SOURCE_DIR "/EDM/IFC2X3_TC1.exp", diagnostics);
        };
        FileLog log("Read");
        StepReadResult result;
        if (readStepFile(path, "large", findSchema, {.threads = threads}, log, result) != 0) return {};
        std::uint64_t count = 0;
        for (const Model::Page& page : result.data->pages()) count += page.count;
        const bool isWhole = count == static_cast<std::uint64_t>(count_) && log.errors() + log.warnings() == 0;
        return isWhole ? std::move(result) : StepReadResult{};
    }

    const std::string path = std::filesystem::temp_directory_path() / "quorbin-bench.ifc";
    const std::string copy = std::filesystem::temp_directory_path() / "quorbin-bench-copy.ifc";

private:
    long count_;
};

const LargeFile& largeFile() {
    static const LargeFile file;
    return file;
}

void readStep(benchmark::State& state) {
    const LargeFile& file = largeFile();
    StepReadResult read;
    for (auto _ : state) {
        state.PauseTiming();
        read = {};    // closing the last one is no part of it
        state.ResumeTiming();
        read = file.read(static_cast<int>(state.range(0)));
        if (!read.data) return state.SkipWithError("the file isn't read whole");
    }
}

void writeStep(benchmark::State& state) {
    const LargeFile& file = largeFile();
    const StepReadResult read = file.read(usableThreads());
    FileLog log("Wrote");
    for (auto _ : state) {
        if (!writeStepFile(*read.data, read.header.get(), file.copy, {.threads = static_cast<int>(state.range(0))},
                           log)) {
            return state.SkipWithError("the file can't be written");
        }
    }
}

BENCHMARK(readStep)->Arg(1)->Arg(usableThreads())->ArgName("threads")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(writeStep)->Arg(1)->Arg(usableThreads())->ArgName("threads")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
