// The folder in which the host is installed.
#pragma once

#include "host/base/AString.h"

namespace AutoName {

// Returns the folder that contains "EDM" with the schemas: QUORBIN_HOME from the environment, or else the nearest one
// above the program. If there is none, returns the program's own folder.
AString installedDirectory();

// Makes installedDirectory return this folder. An empty text restores the search.
void setInstalledDirectory(const AString& folder);

}    // namespace AutoName
