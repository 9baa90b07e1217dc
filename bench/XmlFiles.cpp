// Reads and writes an ifcXML file of 1.5 million instances and about 400 MB.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/StepFile.h"
#include "sdai/step/StepReader.h"
#include "sdai/store/Parallel.h"
#include "sdai/xml/XmlReader.h"
#include "sdai/xml/XmlWriter.h"

using namespace sdai;

namespace {

class LargeFile {
public:
    LargeFile() {
        const std::string stepPath = path + ".ifc";
        numInstances_ = bench::writeStepFile(stepPath, 10'000);
        FileLog log("Convert");
        ReadResult read;
        readStepFile(
            stepPath, "large", [&](std::string_view) { return schema_; }, {.threads = usableThreads()}, log, read);
        writeXmlFile(*read.data, read.header.get(), path, {.threads = usableThreads()}, log);
        std::filesystem::remove(stepPath);
    }
    ~LargeFile() {
        std::filesystem::remove(path);
        std::filesystem::remove(copy);
    }

    // Returns an empty result if anything is wrong or missing.
    ReadResult read(int threads) const {
        FileLog log("Read");
        ReadResult result;
        if (readXmlFile(path, "large", schema_, {.threads = threads}, log, result) != 0) return {};
        long count = 0;
        for (const Model::Page& page : result.data->pages()) count += page.count;
        return count == numInstances_ && log.errors() + log.warnings() == 0 ? std::move(result) : ReadResult{};
    }

    const std::string path = std::filesystem::temp_directory_path() / "quorbin-bench.ifcXML";
    const std::string copy = std::filesystem::temp_directory_path() / "quorbin-bench-copy.ifcXML";

private:
    SchemaDiagnostics ignored_;
    std::shared_ptr<const Schema> schema_ = loadSchema(SOURCE_DIR "/EDM/IFC2X3_TC1.exp", ignored_);
    long numInstances_ = 0;
};

const LargeFile& largeFile() {
    static const LargeFile file;
    return file;
}

void readXml(benchmark::State& state) {
    const LargeFile& file = largeFile();
    ReadResult read;
    for (auto _ : state) {
        state.PauseTiming();
        read = {};    // the time to delete the previous model isn't measured
        state.ResumeTiming();
        read = file.read(static_cast<int>(state.range(0)));
        if (!read.data) return state.SkipWithError("the file isn't read completely");
    }
}

void writeXml(benchmark::State& state) {
    const LargeFile& file = largeFile();
    const ReadResult read = file.read(usableThreads());
    const XmlWriteOptions options{.threads = static_cast<int>(state.range(0))};
    FileLog log("Wrote");
    for (auto _ : state) {
        if (writeXmlFile(*read.data, read.header.get(), file.copy, options, log) != 0) {
            return state.SkipWithError("the file can't be written");
        }
    }
}

BENCHMARK(readXml)->Arg(1)->Arg(usableThreads())->ArgName("threads")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(writeXml)->Arg(1)->Arg(usableThreads())->ArgName("threads")->UseRealTime()->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
