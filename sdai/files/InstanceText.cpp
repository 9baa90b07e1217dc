#include "sdai/files/InstanceText.h"

#include <algorithm>
#include <ctime>
#include <vector>

#include "sdai/store/Parallel.h"

namespace sdai {
namespace {

constexpr std::uint32_t kInstancesPerChunk = 8192;
using Chunk = std::span<const Instance>;

std::vector<Chunk> splitIntoChunks(const Model& model) {
    std::vector<Chunk> chunks;
    for (const Model::Page& page : model.pages()) {
        for (std::uint32_t i = 0; i < page.count; i += kInstancesPerChunk) {
            chunks.push_back({page.instances + i, std::min(page.count - i, kInstancesPerChunk)});
        }
    }
    return chunks;
}

}    // namespace

// Formats several chunks in parallel, and then writes them in order.
void writeInstances(const Model& model, int threads, const InstanceFormatter& format, AtomicFile& file) {
    const std::vector<Chunk> chunks = splitIntoChunks(model);
    std::vector<std::string> texts(std::min(chunks.size(), static_cast<std::size_t>(threads) * 4));
    // Reserve enough at once. If many threads grow their texts step by step, allocating memory takes most of the time.
    for (std::string& text : texts) text.reserve(std::size_t{kInstancesPerChunk} * 128);
    for (std::size_t done = 0; done < chunks.size(); done += texts.size()) {
        const std::size_t count = std::min(texts.size(), chunks.size() - done);
        runParallel(threads, count, [&](int, std::size_t i) {
            // A local string, because neighbours in the vector share cache lines, which would slow down every
            // character.
            std::string text = std::move(texts[i]);
            text.clear();
            format(chunks[done + i], text);
            texts[i] = std::move(text);
        });
        for (std::size_t i = 0; i < count; ++i) {
            if (!file.write(texts[i])) return;
        }
    }
}

std::string timeStamp() {
    const std::time_t seconds = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&seconds, &local);
    char text[32];
    return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S", &local)};
}

}    // namespace sdai
