// The folder in which the host is installed.
#pragma once

#include "host/base/AString.h"

namespace AutoName {

// Returns the folder that contains "EDM" with the schemas: QUORBIN_HOME from the environment, or else the nearest one
// above the program. If there is none, returns the program's own folder.
AString installedDirectory();

// Overrides this search, for tests and programs that know the folder. An empty text restores it.
void setInstalledDirectory(const AString& folder);

}    // namespace AutoName
