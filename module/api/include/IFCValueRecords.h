// Small records that the export utilities hand over.
#pragma once

#include "IFCEnumerations.h"
#include "host/base/ElementId.h"

// From one height to another, in feet above the ground.
struct IFCRange { double start = 0, end = 0; };

// A wall that another one is joined with.
struct IFCConnectedWallData {
    ElementId elementId;
    IFCConnectedWallDataLocation::Enum location = IFCConnectedWallDataLocation::NotDefined;
};
