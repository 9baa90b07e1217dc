// Changes to the export session that last as long as a scope. Scopes end in the reverse order of their beginning.
#pragma once

#include <span>

#include "ExporterIFC.h"
#include "host/geometry/curves/Trf.h"

// Writes geometry in another frame.
//
//   IFCTmpTrfSetter frame;
//   frame.initialize(exporter, &doorOrigin, &alongWall, &acrossWall);
class IFCTmpTrfSetter {
public:
    IFCTmpTrfSetter() = default;
    ~IFCTmpTrfSetter();
    IFCTmpTrfSetter(const IFCTmpTrfSetter&) = delete;
    IFCTmpTrfSetter& operator=(const IFCTmpTrfSetter&) = delete;

    // Inside the frame that is there, in feet. What is null stays that of the frame around; z always does.
    // Fails for a setter that is in use, and changes nothing.
    Err initialize(ExporterIFC* exporterIFC, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis);

    // Moves a local placement to the lower corner of what is about to be written, so that the numbers there are small, and
    // writes from there. Nothing moves when the graphics lie at the host's origin or have no extent, when the placement
    // can't be read, or when the setter is in use.
    struct BoundingBoxOptions {
        bool allowVerticalOffset = false;
        bool reusePlacement = false;    // else `placement` becomes a new one: relative to the old, or a copy when nothing moves
    };
    // `location`, which may be null, receives the point that the file says now, when something moved.
    void initializeFromBoundingBox(ExporterIFC* exporterIFC, std::span<const GNode* const> nodes, IFCAnyHandle& placement,
                                   const BoundingBoxOptions& options, XYZ* location = nullptr);

private:
    ExporterIFC* exporterIFC_ = nullptr;    // null until something is pushed
};

// Collects geometry in another record.
class ExporterIFCCurrInfoSetter {
public:
    ExporterIFCCurrInfoSetter(ExporterIFC* exporterIFC, IFCInfo* info);
    // Leaves the session alone, with a warning, when another record is the current one.
    ~ExporterIFCCurrInfoSetter();
    ExporterIFCCurrInfoSetter(const ExporterIFCCurrInfoSetter&) = delete;
    ExporterIFCCurrInfoSetter& operator=(const ExporterIFCCurrInfoSetter&) = delete;

private:
    ExporterIFC* exporterIFC_;
    IFCInfo* info_;
};
