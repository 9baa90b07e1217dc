// Places an element on its storey, and writes its geometry from there.
//
//   const IFCPlacementSetter setter(session, chair);
//   const IFCAnyHandle body = writeBody(chair);    // relative to the storey
//   writeChair(setter.getPlacement(), body);
//
// It works as long as it lives, and goes in the reverse order of other scopes of the export. A transaction is needed.
#pragma once

#include "IFCLevelInfo.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/base/OwnerReturn.h"
#include "host/geometry/curves/Trf.h"

class Element;
class ExporterIFC;
class ExportSession;

// Both transforms are in the host's coordinates. Of mirrored or oblique ones the axes z and x count.
struct IFCPlacementOptions {
    // The element is placed there. What is written is turned back but not moved: it comes from a symbol.
    const Trf* symbolTrf = nullptr;
    // The element is placed there, and what is written is seen from there.
    const Trf* frame = nullptr;
    // In the place of the element's own.
    ElementId level = {};
};

class QUORBIN_API IFCPlacementSetter {
public:
    IFCPlacementSetter(ExportSession& session, const Element& element, const IFCPlacementOptions& options = {});
    virtual ~IFCPlacementSetter();
    IFCPlacementSetter(const IFCPlacementSetter&) = delete;
    IFCPlacementSetter& operator=(const IFCPlacementSetter&) = delete;

    const IFCAnyHandle& getPlacement() const { return placement_; }    // a new IfcLocalPlacement

    // --- the storey that the element is placed on ---
    ElementId getLevelId() const { return levelId_; }            // -1 when there is none
    IFCLevelInfo* getLevelInfo() const { return levelInfo_; }    // null when there is none
    double getOffset() const { return offset_; }                 // its elevation, in feet
    // The elevation of the storey where a frame lies, whatever level was given; 0 without a frame.
    double getBaseOffset() const { return baseOffset_; }

    // The storey for what stands that much higher, as the upper flights of stairs do. Hands out its placement and the
    // height above it, times the scale. Null, and nothing is handed out, below all storeys.
    IFCLevelInfo* getOffsetLevelInfoAndHnd(double offset, double scale, IFCAnyHandle& storeyPlacement,
                                           double& offsetFromStorey) const;

    // Makes the placement of a component relative to the room that it stands in, when that room was written. Returns
    // the room or, when the placement stays as it is, -1.
    ElementId updateRoomRelativeCoordinates(const Element& element, IFCAnyHandle& placement) const;

private:
    ExportSession& session_;
    IFCAnyHandle placement_;
    ElementId levelId_;
    IFCLevelInfo* levelInfo_ = nullptr;
    double offset_ = 0, baseOffset_ = 0;
    int pushed_ = 0;
};

// For external exporters.
class QUORBIN_API IFCAPIPlacementSetter final : public IFCPlacementSetter {
public:
    // ArgumentNullExceptions say what is missing, an ArgumentException that there is no transaction.
    static OwnerReturn<IFCAPIPlacementSetter> create(ExporterIFC* exporterIFC, const Element* element);
    // The transforms may be null and the level -1; IFCPlacementOptions tells what they do.
    static OwnerReturn<IFCAPIPlacementSetter> create(ExporterIFC* exporterIFC, const Element* element,
                                                     const Trf* symbolTrf, const Trf* frame, ElementId level);

    double getOffsetForAPI() const { return getOffset(); }
    double getBaseOffsetForAPI() const { return getBaseOffset(); }
    IFCLevelInfo* getLevelInfoForAPI() const { return getLevelInfo(); }
    IFCLevelInfo* getOffsetLevelInfoAndHndForAPI(double offset, double scale, IFCAnyHandle* storeyPlacement,
                                                 double* offsetFromStorey) const;
    // Hands out the placement in the room, or the setter's own.
    ElementId updateRoomRelativeCoordinatesForAPI(const Element* element, IFCAnyHandle* placement) const;

    using IFCPlacementSetter::IFCPlacementSetter;
};
