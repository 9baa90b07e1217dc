// The objects that the module has once. They go when it is unloaded, after everything else in it.
//
//   static DllBasedSingleton<IFCInverseManager>* manager = nullptr;
//   return getSingleton(manager, moduleRoots);
#pragma once

#include "host/base/Singleton.h"

extern DllRoots moduleRoots;
