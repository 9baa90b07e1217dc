// What importers collect from shapes when they want to know rather than to draw: the curves of a boundary, the symbol
// that a door is an instance of, the points of a site. An importer makes a record and hands it down; readers ask what
// kind it is and fill it. Lengths are in feet.
//
//   IFCImportCurveData axis;
//   if (Err err = processIFCRepresentation(representation, session, {.record = &axis})) return err;
//   if (const GCurve* curve = axis.getSingleCurve()) …
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/curves/CurveLoop.h"
#include "host/geometry/polygons/FacetedTopology.h"

struct IFCImportData {
    virtual ~IFCImportData() = default;

    // Whether the user hears of items that gave nothing, and whether the first of them ends the representation.
    virtual bool warnOnNotFound() const { return true; }
    virtual bool stopOnItemFailure() const { return true; }

    AString reason;    // why the last item gave nothing, for the user
};

// The curves of one item: an axis, a boundary, a line of an annotation.
struct IFCImportCurveData final : IFCImportData {
    bool warnOnNotFound() const override { return false; }
    // Null unless there is exactly one.
    const GCurve* getSingleCurve() const { return loop.numCurves() == 1 ? loop.first() : nullptr; }

    CurveLoop loop{true};
};

// One mapped item that becomes an instance of a symbol instead of a copy of its shapes.
struct IFCImportInstanceData final : IFCImportData {
    bool warnOnNotFound() const override { return false; }
    bool stopOnItemFailure() const override { return false; }

    Trf trf;    // of everything around it, at the origin of the map; its axes are as long as the shape is stretched
    IFCAnyHandle representation;    // the mapped one
};

struct IFCImportSiteData final : IFCImportData {
    std::vector<CurveLoop> loops;
    std::vector<XYZ> points;
    // Of a ground that has faces: their edges, and triangles whose corners are counted from the first edge on
    // to the last point.
    std::vector<std::vector<XYZ>> boundaries;
    std::vector<Triangle> triangles;
    ElementId materialId;
};

struct IFCImportSiteDataArr final : IFCImportData {
    std::vector<IFCImportSiteData> sites;
};
