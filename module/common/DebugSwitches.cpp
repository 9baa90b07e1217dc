#include "module/common/DebugSwitches.h"

namespace DebugSwitches {

using DebugModes::DebugMode;

// This switch has no effect: nothing reads it.
DebugMode IFCUseBetterWallElevationSketchCode(
    "IFCUseBetterWallElevationSketchCode",
    "When used, IFC import will create proper alignments and datums for non-rectangular walls to allow them to "
    "participate in wall joins.");
DebugMode IFCWarnOnBadDoorOperationTypes("IFCWarnOnBadDoorOperationTypes", "");
DebugMode VerboseIFC("VerboseIFC", "Print information relevant to IFC import and export");
DebugMode ExtraIFCChecks("ExtraIFCChecks",
                         "Does extra checks on import and export to ensure validity; may result in extra DBG_WARNS.");
DebugMode TestIFCExportTable(
    "TestIFCExportTable", "Use to check that the standard export table exports all objects with IFC data by default.");
DebugMode IFCDebugEDMToolkit("IFCDebugEDMToolkit", "Activate trace file and keep database for IFC EDM toolkit.");
DebugMode IFCExportWithNullGuid("IFCExportWithNullGuid",
                                "Don't create random GUIDs on IFC export for IFC file comparison testing.");

}    // namespace DebugSwitches
