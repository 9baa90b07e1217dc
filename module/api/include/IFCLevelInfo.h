// A level in an export: its storey in the file, its height, and the products on it.
#pragma once

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/base/OwnerReturn.h"
#include "host/base/Set.h"

class QUORBIN_API IFCLevelInfo {
public:
    // The height is the distance to the next level above, or 0 for the highest level. Height and elevation are in feet.
    // The scale is in file units per foot.
    static OwnerReturn<IFCLevelInfo> create(const IFCAnyHandle& storey, const IFCAnyHandle& placement, double height,
                                            double elevation, double scale, bool isBuildingStorey);

    const IFCAnyHandle& getBuildingStorey() const { return storey; }
    double getHeightNonScaled() const { return height; }
    double getElevationNonScaled() const { return elevation; }
    double getHeight() const { return height * scale; }    // in the file's unit
    double getElevation() const { return elevation * scale; }
    SetReturn<IFCAnyHandle> getRelatedProducts() const { return relatedProducts; }
    SetReturn<IFCAnyHandle> getRelatedElements() const { return relatedElements; }

    IFCAnyHandle storey;
    IFCAnyHandle placement;              // elements on the storey are placed relative to it
    double elevation = 0, height = 0;    // feet
    double scale = 1;
    bool isBuildingStorey = false;
    // Identifies the storey's building: the group of its storeys or, if it was imported again, one of its levels. It is
    // -1 for the document's own building.
    ElementId building;
    crs::Set<IFCAnyHandle> relatedProducts;    // parts of the storey, such as rooms
    crs::Set<IFCAnyHandle> relatedElements;    // elements that the storey contains
};
