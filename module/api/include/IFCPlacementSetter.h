// Creates an element's placement on its storey. While the setter exists, geometry is by default written relative to
// that placement.
//
//   const auto setter = IFCAPIPlacementSetter::create(&session, &chair);
//   const IFCAnyHandle body = writeBody(chair);    // relative to the placement
//   writeChair(setter->getPlacement(), body);
//
// Setters must be destroyed in the reverse order of their creation. Creating one requires a transaction.
#pragma once

#include "IFCLevelInfo.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/base/OwnerReturn.h"
#include "host/geometry/curves/Trf.h"

class Element;
class ExporterIFC;
class ExportSession;

// Both transforms are in model coordinates, in feet. Their y axes are ignored, because a file can't contain mirrored or
// oblique placements.
struct IFCPlacementOptions {
    // Places the element at this transform, for shapes from a symbol. Other geometry is written relative to the storey,
    // but along the axes of this transform.
    const Trf* symbolTrf = nullptr;
    // Places the element at this transform, and writes its geometry relative to it.
    const Trf* frame = nullptr;
    // Used instead of the element's own level.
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
    double getOffset() const { return storeyElevation_; }        // the storey's elevation, in feet
    // The elevation of the storey at the element's height, whatever level was given. Always 0 unless the options have a
    // `frame`.
    double getBaseOffset() const { return storeyElevationAtElement_; }

    // Returns the storey at an offset above the element's own, for example for an upper flight of stairs. Also sets
    // that storey's placement, and the height above it, times the scale. Returns null, and sets neither, below all
    // storeys.
    IFCLevelInfo* getOffsetLevelInfoAndHnd(double offsetFromOwnStorey, double scale, IFCAnyHandle& storeyPlacement,
                                           double& offsetFromStorey) const;

    // Makes a component's placement relative to its room, if that was written. Returns the room, or -1 for no change.
    ElementId updateRoomRelativeCoordinates(const Element& element, IFCAnyHandle& placement) const;

private:
    ExportSession& session_;
    IFCAnyHandle placement_;
    ElementId levelId_;
    IFCLevelInfo* levelInfo_ = nullptr;
    double storeyElevation_ = 0, storeyElevationAtElement_ = 0;
    int pushedTransformId_ = 0;
};

// The form of IFCPlacementSetter for external exporters.
class QUORBIN_API IFCAPIPlacementSetter final : public IFCPlacementSetter {
public:
    // Both functions throw an ArgumentNullException if `exporterIFC` or `element` is null, and an ArgumentException if
    // there is no transaction.
    static OwnerReturn<IFCAPIPlacementSetter> create(ExporterIFC* exporterIFC, const Element* element);
    // The transforms may be null and the level -1. IFCPlacementOptions explains them.
    static OwnerReturn<IFCAPIPlacementSetter> create(ExporterIFC* exporterIFC, const Element* element,
                                                     const Trf* symbolTrf, const Trf* frame, ElementId level);

    double getOffsetForAPI() const { return getOffset(); }
    double getBaseOffsetForAPI() const { return getBaseOffset(); }
    IFCLevelInfo* getLevelInfoForAPI() const { return getLevelInfo(); }
    IFCLevelInfo* getOffsetLevelInfoAndHndForAPI(double offsetFromOwnStorey, double scale,
                                                 IFCAnyHandle* storeyPlacement, double* offsetFromStorey) const;
    // Returns a component's room, or -1 if it has none or the room wasn't written. `placement` receives the component's
    // placement relative to the room or, if the result is -1, the setter's placement.
    ElementId updateRoomRelativeCoordinatesForAPI(const Element* element, IFCAnyHandle* placement) const;

    using IFCPlacementSetter::IFCPlacementSetter;
};
