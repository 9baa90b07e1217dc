// The storeys of the building, and what belongs to them. Whoever writes the relations at the end reads it here.
#pragma once

#include "IFCLevelInfo.h"
#include "host/base/ElementId.h"

class Storeys {
public:
    // Takes the place of the level's earlier record, whose products and elements are dropped.
    void add(ElementId level, const IFCLevelInfo& storey);
    void remove(ElementId level);
    void clear();

    // By level, in the order of their ids.
    const std::map<ElementId, IFCLevelInfo>& getBuildingStoreys() const { return byLevel_; }
    IFCLevelInfo* find(ElementId level);    // null for a level that isn't written
    const IFCLevelInfo* find(ElementId level) const { return const_cast<Storeys*>(this)->find(level); }

    // For callers from outside, who may change its elevation, too.
    IFCLevelInfo* findToChange(ElementId level);
    // The first level of the building at each elevation, from the lowest up.
    const std::map<double, ElementId>& getByElevation(ElementId building) const;

    // How many storeys contain anything but parts of something else. Those at one height count as one.
    int getNumBuildingStoreys() const;

    // Where something belongs: to a storey or, with null, to none.
    void relateProduct(IFCLevelInfo* storey, const IFCAnyHandle& product);
    void relateElement(IFCLevelInfo* storey, const IFCAnyHandle& element);    // openings aren't contained anywhere
    std::set<IFCAnyHandle> products, elements;                                // of none

private:
    std::map<ElementId, IFCLevelInfo> byLevel_;
    mutable std::map<ElementId, std::map<double, ElementId>> byElevation_;    // by building; empty until somebody asks
};
