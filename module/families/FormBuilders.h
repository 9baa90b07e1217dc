// Builds the forms of a family, other than extrusions, from records.
//
//   const IFCImportRevolveData arch{.sketchPlane = plane, .loops = {outline}, .axis = GLine(XYZ(), XYZ(0, 0, 1)), .end = kPi};
//   GenSweep* made = nullptr;
//   if (Err err = createGenSweepFromRevolveData(document, family, arch, {}, made)) return err;
//
// On failure, the builders create nothing and return the reason.
#pragma once

#include "KIVDataRecords.h"
#include "module/import/creation/families/ExtrusionBuilder.h"

// Both loops must be parallel to the sketch plane, and run in the same direction. Without a sketch plane, the plane of
// the bottom loop is used.
struct IFCImportBlendData {
    ElementId sketchPlane;
    CurveLoop bottom, top;
    VtxConnections connections;
};
Err createGenSweepFromBlendData(ADocument& document, ElementId family, const IFCImportBlendData& record,
                                const GenSweepOptions& options, GenSweep*& made);

struct IFCImportRevolveData {
    ElementId sketchPlane;
    std::vector<CurveLoop> loops;
    GLine axis;
    double start = 0, end = 0;    // angles around the axis, in radians
};
Err createGenSweepFromRevolveData(ADocument& document, ElementId family, const IFCImportRevolveData& record,
                                  const GenSweepOptions& options, GenSweep*& made);

// Curves to draw on a sketch plane, or references to existing ones.
struct IFCImportPath {
    ElementId sketchPlane;
    CurveLoop curves;
    std::vector<GeomRef> pickedCurves;    // used if there is no sketch plane
};

struct IFCImportSweepData {
    IFCImportPath path;
    IFCProfileCreateData profile;
    int pathCurveIndex = 0;                                      // of the curve on which the profile is drawn
    PositionAlongCurve position = PositionAlongCurve::Middle;    // on that curve
    double maxSegmentAngle = 0;                                  // in radians; 0 keeps the curves of the path
};
Err createGenSweepFromSweepData(ADocument& document, ElementId family, const IFCImportSweepData& record,
                                const GenSweepOptions& options, GenSweep*& made);

struct IFCImportSweptBlendData {
    IFCImportPath path;
    IFCProfileCreateData profiles[2];
    VtxConnections connections;
};
Err createGenSweepFromSweptBlendData(ADocument& document, ElementId family, const IFCImportSweptBlendData& record,
                                     const GenSweepOptions& options, GenSweep*& made);
