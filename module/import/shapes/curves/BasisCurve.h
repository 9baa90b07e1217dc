// A line, circle or ellipse with the parameters that its file gives it, in which trims are counted: the point at t is
// origin + t u on a line, and origin + cos t u + sin t v on the others. Everything is in feet and where it belongs in
// the document, so a circle may have become an ellipse, and u and v need not be at right angles.
#pragma once

#include "host/geometry/curves/GCurve.h"
#include "module/import/session/ImportSession.h"

struct BasisCurve {
    bool isConic = false;
    XYZ origin, u, v;

    XYZ pointAt(double t) const { return isConic ? origin + u * std::cos(t) + v * std::sin(t) : origin + u * t; }
    // Of the nearest point. Fails when that is farther than the tolerance.
    Err getParameter(const XYZ& point, double tolerance, double& t) const;

    // An infinite line, a full circle or ellipse.
    std::unique_ptr<GCurve> getWhole() const;
    // On a conic from the smaller to the larger parameter, a line either way.
    std::unique_ptr<GCurve> getPiece(double from, double to) const;
};

// Fails for other curves, and with kDegenerateCurve for a radius of nothing, of which the user hears.
Err readBasisCurve(const IFCAnyHandle& curve, ImportSession& session, BasisCurve& basis);
