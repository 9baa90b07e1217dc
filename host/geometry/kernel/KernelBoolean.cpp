#include "host/geometry/kernel/KernelBoolean.h"

#include <algorithm>
#include <atomic>
#include <csignal>

#include "host/base/Diagnostics.h"
#include "host/geometry/kernel/KernelProcess.h"
#include "host/geometry/kernel/KnownCuts.h"
#include "host/geometry/kernel/SolidMessage.h"
#include "host/geometry/solids/GeometryBuilder.h"

using std::chrono::microseconds;

constexpr microseconds kShortestLimit = std::chrono::milliseconds(250);    // ordinary cuts take 40 ms, on a busy machine 150
static std::atomic<microseconds> timeToWaste{microseconds::max()};

CurvedCutTime::CurvedCutTime(std::chrono::milliseconds sum) : before_(timeToWaste.exchange(sum)) {}
CurvedCutTime::~CurvedCutTime() { timeToWaste = before_; }

namespace {

// A result may serve solids of other materials and histories. So its faces tell by number which face they come from.
bool writeRequest(const Geometry& first, std::span<const Geometry* const> tools, BooleanType type, SurfaceTable& surfaces, MessageWriter& request) {
    int number = 0;
    const auto write = [&](const Geometry& solid) {
        Geometry numbered(solid);
        for (Face& face : numbered.faces()) face.setHist({.first = number++});
        return writeSolid(numbered, surfaces, request);
    };
    request.add(type), request.add(tools.size());
    return write(first) && std::ranges::all_of(tools, [&](const Geometry* tool) { return write(*tool); });
}

void takeLooks(const Geometry& first, std::span<const Geometry* const> tools, Geometry& result) {
    std::vector<const Face*> sources;
    const auto add = [&](const Geometry& solid) { for (const Face& face : solid.faces()) sources.push_back(&face); };
    add(first);
    for (const Geometry* tool : tools) add(*tool);
    for (Face& face : result.faces())
        if (const int number = face.getHist().first; number >= 0 && number < std::ssize(sources)) GeometryBuilder::copyLooks(*sources[number], face);
}

// `isLasting` unless another try may end otherwise, as when somebody ended the program.
KnownCut cutNow(const Geometry& first, std::span<const Geometry* const> tools, BooleanType type, microseconds limit, bool& isLasting) {
    KnownCut cut{.err = kSolidFailed, .result = nullptr, .frame = {}, .limit = limit};
    MessageWriter request;
    SurfaceTable surfaces;
    isLasting = false;
    if (!writeRequest(first, tools, type, surfaces, request)) return cut;

    const KernelAnswer answer = askKernel(request.getBytes(), limit);
    if (answer.head.outcome != KernelOutcome::Done) timeToWaste = std::max(timeToWaste.load() - answer.head.spent, microseconds(0));
    if (answer.head.signal) dbgWarn(DbgSeverity::Serious, "The solid kernel was ended by signal %d.", answer.head.signal);
    isLasting = answer.head.spent.count() > 0 && answer.head.signal != SIGKILL;
    if (answer.head.outcome == KernelOutcome::TookTooLong) cut.err = kSolidTookTooLong;
    if (answer.head.outcome != KernelOutcome::Done) return cut;
    MessageReader message(answer.bytes);
    auto result = std::make_shared<Geometry>();
    if (readSolid(message, surfaces, *result)) cut.err = kSolidOk, cut.result = std::move(result);
    return cut;
}

}  // namespace

Err combineByKernel(Geometry& first, std::span<const Geometry* const> tools, BooleanType type, std::chrono::milliseconds longest) {
    const microseconds limit = std::min<microseconds>(longest, std::max<microseconds>(timeToWaste, kShortestLimit));
    CutKey key(first, tools, type);
    const Trf frame = key.getFrame();
    std::optional<KnownCut> cut = findKnownCut(key, limit);
    if (!cut) {
        bool isLasting = false;
        cut = cutNow(first, tools, type, limit, isLasting);
        cut->frame = frame;
        if (isLasting) rememberCut(std::move(key), *cut);
    }
    if (cut->err) return cut->err;
    Geometry result(*cut->result);
    if (cut->frame != frame) result.place(Trf::concatTrf(frame, cut->frame.getInverse()));
    takeLooks(first, tools, result);
    first = result;
    return kSolidOk;
}
