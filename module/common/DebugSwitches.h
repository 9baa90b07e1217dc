// The module's switches for developers. Set them before an import or export begins.
//
//   QUORBIN_DEBUG=VerboseIFC,ExtraIFCChecks ./quorbin ...
#pragma once

#include "host/base/DebugModes.h"

namespace DebugSwitches {

extern DebugModes::DebugMode IFCUseBetterWallElevationSketchCode;    // has no effect
extern DebugModes::DebugMode IFCWarnOnBadDoorOperationTypes;
extern DebugModes::DebugMode VerboseIFC;
extern DebugModes::DebugMode ExtraIFCChecks;
extern DebugModes::DebugMode TestIFCExportTable;    // exports even what the export table excludes
extern DebugModes::DebugMode IFCDebugEDMToolkit;
extern DebugModes::DebugMode IFCExportWithNullGuid;

}    // namespace DebugSwitches
