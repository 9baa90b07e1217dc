// Initialises the module when it's loaded and cleans up when it's unloaded, step by step.
//
// Debug switches and run-time classes register with the host where they are defined. Their order doesn't matter, so
// they aren't among these steps.
#include "module/api/Startup.h"

#include <ranges>

#include "ExporterIFCRegistry.h"
#include "host/base/DllStatics.h"
#include "module/toolkit/IFCInverseManager.h"
#include "module/toolkit/ModuleRoots.h"

constinit DllRoots moduleRoots;

namespace {

constinit DllStatics library{"Quorbin", &moduleRoots};
constinit bool isAccepted = false;

void attach() { isAccepted = library.DllMainFunc(nullptr, DllReason::ProcessAttach); }
void detach() { library.DllMainFunc(nullptr, DllReason::ProcessDetach); }
void destroySingletons() { Singleton::_nukeAllFromOneDll(moduleRoots); }

struct Step {
    void (*load)();
    void (*unload)();
};
constexpr Step kSteps[] = {
    // loaded from top to bottom                unloaded from bottom to top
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

// The runtime destroys a library's objects in the reverse order of their construction, function-local statics included.
// This object is constructed first and destroyed last, so that all others can use the singletons.
[[gnu::init_priority(101)]] const Module module;

}    // namespace

bool isModuleAccepted() { return isAccepted; }
