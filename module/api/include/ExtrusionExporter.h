// Finds out whether a solid is one extrusion, with openings through its sides at most.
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

class QUORBIN_API CanExportExtrusionInfo {
public:
    // The custom axis counts only if it is among the axes. The scale is the file's units per foot.
    CanExportExtrusionInfo(bool inFaceRegions, bool drawAllFaceRegionEdges, int axes, const XYZ& customAxis,
                           double scale, bool onlyPerpendicular);
    CanExportExtrusionInfo(const ExporterIFC& session, int axes, const XYZ& customAxis, double scale);

    // One line a field: its getter and setter.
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
    IFCDirectionsToTry::Enum getExtrusionAxes() const { return IFCDirectionsToTry::Enum(axes_); }    // a set of them
    void setExtrusionAxes(int axes) { axes_ = axes; }
    CanExportExtrusionInfo* __cloneForAPIOnly() const { return new CanExportExtrusionInfo(*this); }

private:
    bool inFaceRegions_, drawAllFaceRegionEdges_;
    int axes_;
    XYZ customAxis_;
    double scale_;
    bool onlyPerpendicular_;    // to its profile
};

class QUORBIN_API ExtrusionExporter {
public:
    // The body and its openings, or nothing for what is no extrusion. An ArgumentNullException without a node.
    static ArrReturn<IFCExtrusionData> calculateExtrusionData(const CanExportExtrusionInfo& options,
                                                              const GNode* geometryObject);
    static ArrReturn<IFCExtrusionData> calculateExtrusionData(const CanExportExtrusionInfo& options,
                                                              const Arr<const Face*>& faces);
    // The same, added to `found` if there are any.
    static bool isValidExtrusion(const CanExportExtrusionInfo& options, const GNode* node,
                                 Arr<IFCExtrusionData>& found);
    static bool isValidExtrusion(const CanExportExtrusionInfo& options, const Arr<const Face*>& faces,
                                 Arr<IFCExtrusionData>& found);
};
