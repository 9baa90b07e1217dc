// A line, circle or ellipse with the parameters that trims refer to: the point at t is origin + t u on a line, and
// origin + cos t u + sin t v on the others. Lengths are in feet, in document coordinates. There a circle may have
// become an ellipse, and u and v need not be at right angles.
#pragma once

#include "host/geometry/curves/GCurve.h"
#include "module/import/session/ImportSession.h"

struct BasisCurve {
    bool isConic = false;
    XYZ origin, u, v;

    XYZ pointAt(double t) const { return isConic ? origin + u * std::cos(t) + v * std::sin(t) : origin + u * t; }
    // Returns the parameter at which the curve passes the point. Fails if it passes farther away than the tolerance.
    Err getParameter(const XYZ& point, double tolerance, double& t) const;

    // Returns the infinite line or the full circle or ellipse, or null if it can't be built.
    std::unique_ptr<GCurve> getUntrimmedCurve() const;
    // Returns the piece from one parameter to the other, or null if it can't be built. For lines, `from` may be the
    // larger one.
    std::unique_ptr<GCurve> getPiece(double from, double to) const;
};

// Reads lines, circles and ellipses only. Warns the user, and fails with kDegenerateCurve, if a radius isn't positive.
Err readBasisCurve(const IFCAnyHandle& curve, ImportSession& session, BasisCurve& basis);
