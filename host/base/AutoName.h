// Where the host is installed.
#pragma once

#include "host/base/AString.h"

namespace AutoName {

// The folder that holds the "EDM" folder with the schemas: the nearest one above the program. The environment's
// QUORBIN_HOME goes before it.
AString installedDirectory();

// For tests and programs that know better; the empty text returns to the search.
void setInstalledDirectory(const AString& folder);

}    // namespace AutoName
