// Loading and unloading, step by step.
//
// Debug switches and run-time classes make themselves known to the host where they are defined. They need no order
// among each other, and so no row here.
#include "module/api/Startup.h"

#include <ranges>

#include "ExporterIFCRegistry.h"
#include "host/base/DllStatics.h"
#include "module/toolkit/IFCInverseManager.h"
#include "module/toolkit/ModuleRoots.h"

constinit DllRoots moduleRoots;

namespace {

constinit DllStatics record{"Quorbin", &moduleRoots};
constinit bool isAccepted = false;

void attach() { isAccepted = record.DllMainFunc(nullptr, DllReason::ProcessAttach); }
void detach() { record.DllMainFunc(nullptr, DllReason::ProcessDetach); }
void destroySingletons() { Singleton::_nukeAllFromOneDll(moduleRoots); }

struct Step {
    void (*load)();
    void (*unload)();
};
constexpr Step kSteps[] = {
    // loading goes down                         unloading goes up
    {nullptr, destroySingletons},
    {[] { ExporterIFCRegistry::getExporterIFCRegistry(); }, nullptr},
    {[] { getIFCInverseManager(); }, nullptr},
    {attach, detach},
};

struct Module {
    Module() {
        for (const Step& step : kSteps)
            if (step.load) step.load();
    }
    ~Module() {
        for (const Step& step : kSteps | std::views::reverse)
            if (step.unload) step.unload();
    }
};

// The runtime destroys a library's objects in the opposite order of their construction, those in functions first. This
// one is constructed before all others, and so the singletons can use everything until they go.
[[gnu::init_priority(101)]] const Module module;

}    // namespace

bool isModuleAccepted() { return isAccepted; }
