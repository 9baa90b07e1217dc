// Options for exporting one body, and the measures found on the way, which quantities and properties are based on.
// Lengths and areas are in the file's unit.
#pragma once

#include <cmath>

#include "IFCAnyHandle.h"
#include "IFCExtrusionData.h"
#include "QuorbinApi.h"
#include "host/base/Arr.h"
#include "host/geometry/curves/XYZ.h"

class QUORBIN_API IFCExportBodyParams {
public:
    IFCExportBodyParams() = default;
    explicit IFCExportBodyParams(const IFCAnyHandle& placement) : placement_(placement) {}
    ~IFCExportBodyParams();    // warns about remaining openings, which the file lacks
    IFCExportBodyParams(const IFCExportBodyParams&) = default;
    IFCExportBodyParams(IFCExportBodyParams&&) = default;
    IFCExportBodyParams& operator=(const IFCExportBodyParams&) = default;
    IFCExportBodyParams& operator=(IFCExportBodyParams&&) = default;

    // --- input: how to write the body ---
    // The placement may be replaced while the body is written, to keep the coordinates small.
    const IFCAnyHandle& getLocalPlacement() const { return placement_; }
    void setLocalPlacement(const IFCAnyHandle& placement) { placement_ = placement; }
    // Sets a placement that is modified instead of replaced, for external exporters that need to keep it.
    void setPlacementAfterInit(const IFCAnyHandle& placement) {
        placement_ = placement;
        reusePlacement_ = true;
    }
    const IFCAnyHandle& getLocalPlacementAny() const { return placement_; }    // the same as getLocalPlacement
    // Whether the placement itself is modified, instead of creating another one relative to it.
    bool getReuseLocalPlacement() const { return reusePlacement_; }
    void setReuseLocalPlacement(bool reuses) { reusePlacement_ = reuses; }
    // Whether the placement may move vertically while the body is written, and not only in plan.
    bool getAllowVerticalOffsetOfBReps() const { return allowsVerticalOffset_; }
    void setAllowVerticalOffsetOfBReps(bool allows) { allowsVerticalOffset_ = allows; }
    // Whether holes of the profile are left to the caller as openings.
    bool exportInnersAsOpenings() const { return exportsInnersAsOpenings_; }
    void setExportInnersAsOpenings(bool exports) { exportsInnersAsOpenings_ = exports; }

    // A set of IFCDirectionsToTry flags. The custom direction is tried first, then Z, X and Y.
    void setDirectionsToTry(int directions, const XYZ* custom = nullptr);
    void setPossibleExtrusionAxes(int directions) { setDirectionsToTry(directions); }
    IFCDirectionsToTry::Enum getDirsToTry() const { return IFCDirectionsToTry::Enum(directionsToTry_); }
    ArrReturn<int> getDirectionsToTry() const;    // in this order: 3 (custom), 2 (Z), 0 (X), 1 (Y)
    // The custom direction, which is only tried if the flags include Custom.
    bool hasPossibleExtrusionDirection() const { return true; }    // if none was set, the direction is zero
    const XYZ& getPossibleExtrusionDirection() const { return customDirection_; }
    const XYZ& getDirectionVecToTry() const { return customDirection_; }
    void setPossibleExtrusionDirection(const XYZ& direction) { customDirection_ = direction; }

    // --- output: what was measured. Missing measures are 0 ---
    // The length is usually measured along the extrusion: for a slab, it is the thickness. Width, height, area and
    // perimeters are then those of the profile. ExporterIFCUtils::measureWallPiece instead returns a wall's length,
    // height, thickness and side area.
    //
    // For each measure: its name, and the value above which it counts as present.
// clang-format off
#define IFC_BODY_MEASURES(X) \
    X(Length, 1e-9) X(Height, 1e-9) X(Width, 1e-9) X(InnerPerimeter, 1e-9) X(OuterPerimeter, 1e-9) X(Area, 1e-18) \
    X(Volume, 1e-27)
// clang-format on
#define X(Name, least)                                                           \
    bool has##Name() const { return scaled##Name##_ > least; }                   \
    double getScaled##Name() const { return has##Name() ? scaled##Name##_ : 0; } \
    void setScaled##Name(double value) { scaled##Name##_ = value; }
    IFC_BODY_MEASURES(X)
#undef X
    // The slope of the body in degrees: from the vertical for columns, otherwise from the horizontal. 0 if the body is
    // vertical.
    bool hasSlope() const { return scaledSlope_ != -HUGE_VAL; }
    double getScaledSlope() const { return hasSlope() ? scaledSlope_ : 0; }
    void setScaledSlope(double degrees) { scaledSlope_ = degrees; }

    bool hasExtrusionDir() const { return hasExtrusionDirection_; }
    const XYZ& getExtrusionDirection() const { return extrusionDirection_; }
    void setExtrusionDirection(const XYZ& direction) {
        extrusionDirection_ = direction;
        hasExtrusionDirection_ = true;
    }
    const XYZ& getExtrusionDir() const { return getExtrusionDirection(); }
    void setExtrusionDir(const XYZ& direction) { setExtrusionDirection(direction); }

    // Openings that were found in the body, but aren't cut out of the written one. The caller must write them and clear
    // the list.
    const Arr<IFCExtrusionData>& getOpenings() const { return openings_; }
    const Arr<IFCExtrusionData>& getOpeningInfo() const { return openings_; }
    Arr<IFCExtrusionData>& getOpeningInfoForWrite() { return openings_; }
    void addOpeningData(const IFCExtrusionData& opening) { openings_.push_back(opening); }
    // Adds the openings that were found with a body. The first item is the body itself, and is skipped.
    void transferOpeningInfo(const Arr<IFCExtrusionData>* openings);
    void clearOpenings() { openings_.clear(); }

    // Copies the measures, but not the openings.
    void copyOutputParamsForPropertyCreation(const IFCExportBodyParams& from);
    IFCExportBodyParams* __cloneForAPIOnly() const { return new IFCExportBodyParams(*this); }

private:
    IFCAnyHandle placement_;
    bool reusePlacement_ = false, allowsVerticalOffset_ = true, exportsInnersAsOpenings_ = false;
    int directionsToTry_ = 0;
    XYZ customDirection_, extrusionDirection_;
    bool hasExtrusionDirection_ = false;
#define X(Name, least) double scaled##Name##_ = 0;
    IFC_BODY_MEASURES(X)
#undef X
    double scaledSlope_ = -HUGE_VAL;
    Arr<IFCExtrusionData> openings_;
};
