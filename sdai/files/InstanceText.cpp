#include "sdai/files/InstanceText.h"

#include <algorithm>
#include <ctime>
#include <vector>

#include "sdai/store/Parallel.h"

namespace sdai {
namespace {

// Instances that one thread puts into text at a time.
constexpr std::uint32_t kMostInStretch = 8192;
using Stretch = std::span<const Instance>;

std::vector<Stretch> split(const Model& model) {
    std::vector<Stretch> stretches;
    for (const Model::Page& page : model.pages()) {
        for (std::uint32_t i = 0; i < page.count; i += kMostInStretch) {
            stretches.push_back({page.instances + i, std::min(page.count - i, kMostInStretch)});
        }
    }
    return stretches;
}

}    // namespace

// Several stretches are put into text at once and then written in their order.
void writeInstances(const Model& model, int threads, const FormatInstances& format, AtomicFile& file) {
    const std::vector<Stretch> stretches = split(model);
    std::vector<std::string> texts(std::min(stretches.size(), static_cast<std::size_t>(threads) * 4));
    // Growing them step by step in many threads keeps the system busy with pages.
    for (std::string& text : texts) text.reserve(std::size_t{kMostInStretch} * 128);
    for (std::size_t done = 0; done < stretches.size(); done += texts.size()) {
        const std::size_t count = std::min(texts.size(), stretches.size() - done);
        runParallel(threads, count, [&](int, std::size_t i) {
            // A text that grows next to that of another thread would make both wait for memory at every character.
            std::string text = std::move(texts[i]);
            text.clear();
            format(stretches[done + i], text);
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
