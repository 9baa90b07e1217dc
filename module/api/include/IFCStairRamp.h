// A stair or ramp as it was written: one entity for each storey that it serves, each with its components and, except
// for the first, its placement.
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
    // The three arrays must have the same length.
    IFCStairRamp(const Arr<IFCAnyHandle>& stairs, const Arr<Arr<IFCAnyHandle>>& components,
                 const Arr<IFCAnyHandle>& placements);
    static OwnerReturn<IFCStairRamp> create(const IFCAnyHandle& stair, const Arr<IFCAnyHandle>& components,
                                            const IFCAnyHandle* placement);
    static OwnerReturn<IFCStairRamp> create(const Arr<IFCAnyHandle>& stairs, const Arr<Arr<IFCAnyHandle>>& components,
                                            const Arr<IFCAnyHandle>& placements);

    // These throw an InvalidOperationException if the index is out of range.
    void addComponent(int index, const IFCAnyHandle& component);
    IFCAnyHandle getLocalPlacement(int index) const;
    ArrReturn<IFCAnyHandle> getComponentsForAPI(int index) const;
    ArrReturn<IFCAnyHandle> getStairOrRampHandles() const { return stairs_; }

    // The three lists must keep the same length: callers that add a stair must also add its components and placement.
    const Arr<IFCAnyHandle>& getHnds() const { return stairs_; }
    const Arr<Arr<IFCAnyHandle>>& getComponents() const { return components_; }
    const Arr<IFCAnyHandle>& getLocalPlacementHnds() const { return placements_; }
    Arr<IFCAnyHandle>& getHndsForWrite() { return stairs_; }
    Arr<Arr<IFCAnyHandle>>& getComponentsForWrite() { return components_; }
    Arr<IFCAnyHandle>& getLocalPlacementHndsForWrite() { return placements_; }

    // The session's records, by element. `add` replaces the element's record, `append` extends it.
    static bool containsStairOrRamp(ExporterIFC& exporterIFC, ElementId element);
    static void addStairRampContainerInfo(ExporterIFC& exporterIFC, ElementId element, const IFCStairRamp& record);
    static void appendStairRampContainerInfo(ExporterIFC& exporterIFC, ElementId element, const IFCStairRamp& record);
    // Returns an empty record if there is none.
    static OwnerReturn<IFCStairRamp> getContainerInfo(ExporterIFC& exporterIFC, ElementId element);

private:
    Arr<IFCAnyHandle> stairs_;
    Arr<Arr<IFCAnyHandle>> components_;
    Arr<IFCAnyHandle> placements_;
};
