// The exported storeys, and what is on them.
#pragma once

#include "IFCLevelInfo.h"
#include "host/base/ElementId.h"

class Storeys {
public:
    // Replaces any earlier record of the level. The new one starts without products and elements.
    void add(ElementId level, const IFCLevelInfo& storey);
    void remove(ElementId level);
    void clear();

    // Returns the storeys by level, in the order of the levels' ids.
    const std::map<ElementId, IFCLevelInfo>& getBuildingStoreys() const { return storeysByLevel_; }
    IFCLevelInfo* find(ElementId level);    // null if the level isn't exported
    const IFCLevelInfo* find(ElementId level) const { return const_cast<Storeys*>(this)->find(level); }

    // Returns the storey to external callers, which may also change its elevation.
    IFCLevelInfo* findForWrite(ElementId level);
    // The first level of the building at each elevation, from the lowest up.
    const std::map<double, ElementId>& getLevelsByElevation(ElementId building) const;

    // Counts the storeys that contain anything besides parts of assemblies. Storeys at the same elevation count as one.
    int getNumBuildingStoreys() const;

    // Assigns an object to a storey or, with null, to none.
    void relateProduct(IFCLevelInfo* storey, const IFCAnyHandle& product);
    void relateElement(IFCLevelInfo* storey, const IFCAnyHandle& element);    // ignores openings
    std::set<IFCAnyHandle> productsWithoutStorey, elementsWithoutStorey;

private:
    std::map<ElementId, IFCLevelInfo> storeysByLevel_;
    mutable std::map<ElementId, std::map<double, ElementId>> levelsByElevation_;    // by building; filled when needed
};
