// What a library that extends the host says of itself when it comes and goes.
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
    DllStatics* next = nullptr;    // the host's

    // False when the host refuses the library: another one of that name is there.
    bool DllMainFunc(void* instance, DllReason reason);

    // Null when no library of that name is there.
    static const DllStatics* find(std::string_view moduleName);
};
