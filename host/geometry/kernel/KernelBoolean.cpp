#include "host/geometry/kernel/KernelBoolean.h"

#include <algorithm>
#include <atomic>

#include "host/base/Diagnostics.h"
#include "host/geometry/kernel/KernelProcess.h"
#include "host/geometry/kernel/SolidMessage.h"

using std::chrono::microseconds;

constexpr microseconds kShortestLimit = std::chrono::milliseconds(250);    // ordinary cuts take 40 ms, on a busy machine 150
static std::atomic<microseconds> timeToWaste{microseconds::max()};

CurvedCutTime::CurvedCutTime(std::chrono::milliseconds sum) : before_(timeToWaste.exchange(sum)) {}
CurvedCutTime::~CurvedCutTime() { timeToWaste = before_; }

Err combineByKernel(Geometry& first, std::span<const Geometry* const> tools, BooleanType type, std::chrono::milliseconds limit) {
    MessageWriter request;
    SurfaceTable surfaces;
    request.add(type), request.add(tools.size());
    if (!writeSolid(first, surfaces, request)) return kSolidFailed;
    for (const Geometry* tool : tools)
        if (!writeSolid(*tool, surfaces, request)) return kSolidFailed;

    const KernelAnswer answer = askKernel(request.getBytes(), std::min<microseconds>(limit, std::max<microseconds>(timeToWaste, kShortestLimit)));
    if (answer.head.outcome != KernelOutcome::Done) timeToWaste = std::max(timeToWaste.load() - answer.head.spent, microseconds(0));
    if (answer.head.signal) dbgWarn(DbgSeverity::Serious, "The solid kernel was ended by signal %d.", answer.head.signal);
    if (answer.head.outcome == KernelOutcome::TookTooLong) return kSolidTookTooLong;
    MessageReader message(answer.bytes);
    Geometry result;
    if (answer.head.outcome != KernelOutcome::Done || !readSolid(message, surfaces, result)) return kSolidFailed;
    first = result;
    return kSolidOk;
}
