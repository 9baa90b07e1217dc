// The roots of the module's singletons, which are destroyed last when the module is unloaded.
//
//   static DllBasedSingleton<IFCInverseManager>* manager = nullptr;
//   return getSingleton(manager, moduleRoots);
#pragma once

#include "host/base/Singleton.h"

extern DllRoots moduleRoots;
