// A stair or ramp as it was written: one entity for each storey that it serves, each with its parts and its placement.
#pragma once

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/Arr.h"
#include "host/base/ElementId.h"
#include "host/base/Exceptions.h"
#include "host/base/OwnerReturn.h"

class ExporterIFC;

class QUORBIN_API IFCStairRamp {
public:
    IFCStairRamp() = default;
    // The three arrays are as long as each other.
    IFCStairRamp(const Arr<IFCAnyHandle>& stairs, const Arr<Arr<IFCAnyHandle>>& components,
                 const Arr<IFCAnyHandle>& placements);
    static OwnerReturn<IFCStairRamp> create(const IFCAnyHandle& stair, const Arr<IFCAnyHandle>& components,
                                            const IFCAnyHandle* placement);
    static OwnerReturn<IFCStairRamp> create(const Arr<IFCAnyHandle>& stairs, const Arr<Arr<IFCAnyHandle>>& components,
                                            const Arr<IFCAnyHandle>& placements);

    // An InvalidOperationException for an index that there isn't.
    void addComponent(int index, const IFCAnyHandle& component);
    IFCAnyHandle getLocalPlacement(int index) const;
    ArrReturn<IFCAnyHandle> getComponentsForAPI(int index) const;
    ArrReturn<IFCAnyHandle> getStairOrRampHandles() const { return stairs_; }

    // All of them. Who adds a stair adds its components and its placement, too.
    const Arr<IFCAnyHandle>& getHnds() const { return stairs_; }
    const Arr<Arr<IFCAnyHandle>>& getComponents() const { return components_; }
    const Arr<IFCAnyHandle>& getLocalPlacementHnds() const { return placements_; }
    Arr<IFCAnyHandle>& getHndsForWrite() { return stairs_; }
    Arr<Arr<IFCAnyHandle>>& getComponentsForWrite() { return components_; }
    Arr<IFCAnyHandle>& getLocalPlacementHndsForWrite() { return placements_; }

    // The session's record of an element.
    static bool containsStairOrRamp(ExporterIFC& session, ElementId element);
    static void addStairRampContainerInfo(ExporterIFC& session, ElementId element, const IFCStairRamp& record);
    static void appendStairRampContainerInfo(ExporterIFC& session, ElementId element, const IFCStairRamp& record);
    // An empty one without any.
    static OwnerReturn<IFCStairRamp> getContainerInfo(ExporterIFC& session, ElementId element);

private:
    Arr<IFCAnyHandle> stairs_;
    Arr<Arr<IFCAnyHandle>> components_;
    Arr<IFCAnyHandle> placements_;
};
