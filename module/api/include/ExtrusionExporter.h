// Determines whether a solid is a single extrusion, possibly with openings through its sides.
//
//   const CanExportExtrusionInfo options(session, IFCDirectionsToTry::Z, {}, session.getLinearScale());
//   const Arr<IFCExtrusionData> found = ExtrusionExporter::calculateExtrusionData(options, solid);
//   if (!found.empty()) write(found[0]);    // the body; the others are its openings
#pragma once

#include "IFCExtrusionData.h"
#include "QuorbinApi.h"

class ExporterIFC;
class Face;
class GNode;

// Options for ExtrusionExporter.
class QUORBIN_API CanExportExtrusionInfo {
public:
    // `customAxis` is only used if `axes` includes Custom. The scale is in file units per foot.
    CanExportExtrusionInfo(bool inFaceRegions, bool drawAllFaceRegionEdges, int axes, const XYZ& customAxis,
                           double scale, bool onlyPerpendicular);
    CanExportExtrusionInfo(const ExporterIFC& exporterIFC, int axes, const XYZ& customAxis, double scale);

    // Declares a getter and a setter for each of these fields. The first two have no effect.
// clang-format off
#define IFC_EXTRUSION_OPTIONS(X)                                                                                    \
    X(bool, InFaceRegions, inFaceRegions_) X(bool, DrawAllFaceRegionEdges, drawAllFaceRegionEdges_)                 \
    X(const XYZ&, CustomAxis, customAxis_) X(double, Scale, scale_)                                                 \
    X(bool, OnlyPerpExtrusion, onlyPerpendicular_)
// clang-format on
#define X(Type, Name, field)                 \
    Type get##Name() const { return field; } \
    void set##Name(Type value) { field = value; }
    IFC_EXTRUSION_OPTIONS(X)
#undef X
#undef IFC_EXTRUSION_OPTIONS
    IFCDirectionsToTry::Enum getExtrusionAxes() const { return IFCDirectionsToTry::Enum(axes_); }    // a set of flags
    void setExtrusionAxes(int axes) { axes_ = axes; }
    CanExportExtrusionInfo* __cloneForAPIOnly() const { return new CanExportExtrusionInfo(*this); }

private:
    bool inFaceRegions_, drawAllFaceRegionEdges_;
    int axes_;
    XYZ customAxis_;
    double scale_;
    bool onlyPerpendicular_;    // the direction must be perpendicular to the profile
};

// Only analyses geometry, and writes nothing.
class QUORBIN_API ExtrusionExporter {
public:
    // Returns the body and its openings, or an empty list if it isn't an extrusion. The node must not be null.
    static ArrReturn<IFCExtrusionData> calculateExtrusionData(const CanExportExtrusionInfo& options,
                                                              const GNode* geometryObject);
    static ArrReturn<IFCExtrusionData> calculateExtrusionData(const CanExportExtrusionInfo& options,
                                                              const Arr<const Face*>& faces);
    // Append the body and its openings to `extrusions`. Return false if it isn't an extrusion.
    static bool isValidExtrusion(const CanExportExtrusionInfo& options, const GNode* node,
                                 Arr<IFCExtrusionData>& extrusions);
    static bool isValidExtrusion(const CanExportExtrusionInfo& options, const Arr<const Face*>& faces,
                                 Arr<IFCExtrusionData>& extrusions);
};
