// Records for callers that need data instead of graphics: the axis of a wall, the shared shape of a door, the terrain
// of a site. The caller passes a record down, and readers check its type and fill it. Lengths are in feet.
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

    // Whether the user is warned of items that can't be read. Items of unsupported kinds always lead to a warning.
    virtual bool warnOnNotFound() const { return true; }
    // Whether the first failure ends the reading of a representation. Items of unsupported kinds don't count. Has no
    // effect if the target also has a group.
    virtual bool stopOnItemFailure() const { return true; }

    AString reason;    // why the last item yielded no shape, for the user
};

// The curves of one item, such as the axis of a wall.
struct IFCImportCurveData final : IFCImportData {
    bool warnOnNotFound() const override { return false; }
    // Returns null unless there is exactly one curve.
    const GCurve* getSingleCurve() const { return loop.numCurves() == 1 ? loop.first() : nullptr; }

    CurveLoop loop{true};
};

// A mapped item that becomes an instance of a symbol instead of a copy of its shapes.
struct IFCImportInstanceData final : IFCImportData {
    bool warnOnNotFound() const override { return false; }
    bool stopOnItemFailure() const override { return false; }

    Trf trf;                        // from the symbol to the document, with any scaling
    IFCAnyHandle representation;    // the shape of the symbol
};

// A piece of a site's terrain.
struct IFCImportSiteData final : IFCImportData {
    std::vector<CurveLoop> loops;
    std::vector<XYZ> points;
    // The boundaries and triangles are only set for terrain that consists of faces. The corners of triangles are
    // numbers of points: first those of the boundaries, then `points`.
    std::vector<std::vector<XYZ>> boundaries;
    std::vector<Triangle> triangles;
    ElementId materialId;
};

struct IFCImportSiteDataArr final : IFCImportData {
    std::vector<IFCImportSiteData> pieces;
};
