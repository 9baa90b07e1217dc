// Places an element on its storey, and writes its geometry from there.
//
//   IFCAnyHandle placement;
//   const IFCPlacementSetter setter(session, chair, placement);
//   const IFCAnyHandle body = ...;    // written relative to the storey
//   file.createFurnishingElement(..., placement, body, ...);
//
// It works as long as it lives, and goes in the reverse order of other scopes of the export. A transaction is needed.
#pragma once

#include "ExporterIFC.h"
#include "host/geometry/curves/Trf.h"

class Element;

// Both transforms are in the host's coordinates. Of mirrored or oblique ones the axes z and x count.
struct IFCPlacementOptions {
    // The element is placed there. What is written is turned back but not moved: it comes from a symbol.
    const Trf* symbolTrf = nullptr;
    // The element is placed there, and what is written is seen from there.
    const Trf* frame = nullptr;
    // In the place of the element's own.
    ElementId level = {};
};

class IFCPlacementSetter {
public:
    // `placement` receives a new IfcLocalPlacement.
    IFCPlacementSetter(ExporterIFC& session, const Element& element, IFCAnyHandle& placement,
                       const IFCPlacementOptions& options = {});
    virtual ~IFCPlacementSetter();
    IFCPlacementSetter(const IFCPlacementSetter&) = delete;
    IFCPlacementSetter& operator=(const IFCPlacementSetter&) = delete;

    // --- the storey that the element is placed on ---
    ElementId getLevelId() const { return levelId_; }              // -1 when there is none
    IFCLevelInfo* getLevelInfo() const { return levelInfo_; }      // null when there is none
    double getOffset() const { return offset_; }                   // its elevation, in feet
    // The elevation of the storey where a frame lies, whatever level was given; 0 without a frame.
    double getBaseOffset() const { return baseOffset_; }

    // The storey for what stands that much higher, as the upper flights of stairs do. Hands out its placement and the height
    // above it, times the scale. Null, and nothing is handed out, below all storeys.
    IFCLevelInfo* getOffsetLevelInfoAndHnd(double offset, double scale, IFCAnyHandle& storeyPlacement, double& offsetFromStorey) const;

    // Makes the placement of a component relative to the room that it stands in, when that room was written. Returns the
    // room or, when the placement stays as it is, -1.
    ElementId updateRoomRelativeCoordinates(const Element& element, IFCAnyHandle& placement) const;

private:
    ExporterIFC& session_;
    ElementId levelId_;
    IFCLevelInfo* levelInfo_ = nullptr;
    double offset_ = 0, baseOffset_ = 0;
};
