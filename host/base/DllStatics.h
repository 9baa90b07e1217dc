// Registers a library that extends the host, until it is unloaded.
//
//   DllStatics statics{"Quorbin", &roots};
//   statics.DllMainFunc(nullptr, DllReason::ProcessAttach);
#pragma once

#include <string_view>

#include "host/base/Singleton.h"

enum class DllReason { ProcessDetach = 0, ProcessAttach = 1 };

struct DllStatics {
    const char* moduleName;
    DllRoots* roots;
    DllStatics* next = nullptr;    // for the host's list of libraries

    // Registers or removes the library. Returns false, and doesn't register it, if another one of that name is loaded.
    bool DllMainFunc(void* instance, DllReason reason);

    // Returns null if no such library is loaded.
    static const DllStatics* find(std::string_view moduleName);
};
