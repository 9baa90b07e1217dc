// What a file holds, as its extension says.
#pragma once

#include <string>

#include "IFCFileWriteOptions.h"

// Throws a std::runtime_error for other extensions than .ifc, .ifcXML and .ifcZIP.
EDMExportType::Enum chooseFormat(const std::string& path);
