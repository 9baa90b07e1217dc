// What the forms of a family are made from, besides extrusions.
//
//   const IFCImportRevolveData ring{.sketchPlane = plane, .loops = {outline}, .axis = GLine(XYZ(), XYZ(0, 0, 1)), .end = kPi};
//   GenSweep* made = nullptr;
//   if (Err err = createGenSweepFromRevolveData(document, family, ring, {}, made)) return err;
//
// The builders make a form with its sketches, or nothing. The result says why.
#pragma once

#include "KIVDataRecords.h"
#include "module/import/creation/families/ExtrusionBuilder.h"

// The loops lie in planes along the sketch plane, with the same side up.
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
    double start = 0, end = 0;
};
Err createGenSweepFromRevolveData(ADocument& document, ElementId family, const IFCImportRevolveData& record,
                                  const GenSweepOptions& options, GenSweep*& made);

// Curves to be drawn on a sketch plane, or some that are there already.
struct IFCImportPath {
    ElementId sketchPlane;
    CurveLoop curves;
    std::vector<GeomRef> picks;    // count without a sketch plane
};

struct IFCImportSweepData {
    IFCImportPath path;
    IFCProfileCreateData profile;
    int profileCurve = 0;
    PositionAlongCurve position = PositionAlongCurve::Middle;
    double maxSegmentAngle = 0;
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
