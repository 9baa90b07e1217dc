// Doors and windows, and the openings in which they stand. Either may be written first.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCDoorWindowInfo.h"
#include "host/base/Arr.h"
#include "host/base/ElementId.h"
#include "host/base/Set.h"

struct OpeningRecords {
    crs::Map<ElementId, IFCAnyHandle> made;       // by door, window or sketch: its IfcOpeningElement
    crs::Map<ElementId, IFCAnyHandle> needed;     // by door or window: itself, whose opening its wall will make
    Arr<IFCDoorWindowInfo> delayed;               // their openings are made when everything else is there

    void clear() { *this = {}; }
};
