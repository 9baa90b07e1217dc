// Loading and unloading of the module by the host: see Startup.cpp.
#pragma once

// False if the host has already loaded another module of this name.
bool isModuleAccepted();
