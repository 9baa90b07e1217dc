// The list of the module's singletons, which are destroyed when the module is unloaded.
//
//   static DllBasedSingleton<IFCInverseManager>* manager = nullptr;
//   return getSingleton(manager, moduleRoots);
#pragma once

#include "host/base/Singleton.h"

extern DllRoots moduleRoots;
