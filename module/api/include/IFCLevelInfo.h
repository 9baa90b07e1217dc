// A level that is written as a storey of the building.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/Set.h"

struct IFCLevelInfo {
    IFCAnyHandle storey;
    IFCAnyHandle placement;                       // what stands on the storey is placed relative to it
    double elevation = 0, height = 0;             // feet
    crs::Set<IFCAnyHandle> relatedProducts, relatedElements;
};
