// What happens when the host loads the module and when it unloads it again: see Startup.cpp.
#pragma once

// False when the host has another module of this name already.
bool isModuleAccepted();
