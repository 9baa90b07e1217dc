#include "host/geometry/kernel/program/KernelSurfaces.h"

#include <algorithm>

#include <GeomConvert.hxx>
#include <GeomFill.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "host/geometry/curves/ExtrudedSurf.h"
#include "host/geometry/curves/GSplines.h"
#include "host/geometry/curves/RuledSurf.h"
#include "host/geometry/curves/SurfRev.h"

// --- curves ----------------------------------------------------------------------------------------------

namespace {

// Converts `start` and `end` to parameters of the returned curve.
Handle(Geom_Curve) makeConic(const GConic& conic, double& start, double& end) {
    double a = 0, b = 0;
    conic.getRadii(a, b);
    const gp_Pnt center = toKernel(conic.getCenter());
    const gp_Dir normal = toKernelDir(conic.getNorm());
    if (a < b) start -= kPi / 2, end -= kPi / 2;    // the kernel measures angles from the major axis
    // Booleans miss intersections with arcs that start outside the first turn.
    const double wholeTurns = 2 * kPi * std::floor(start / (2 * kPi) + 1e-9);
    start -= wholeTurns, end -= wholeTurns;
    if (conic.curveType() == CurveType::Arc)
        return new Geom_Circle(gp_Ax2(center, normal, toKernelDir(conic.getXVec())), a);
    if (a >= b) return new Geom_Ellipse(gp_Ax2(center, normal, toKernelDir(conic.getXVec())), a, b);
    return new Geom_Ellipse(gp_Ax2(center, normal, toKernelDir(conic.getYVec())), b, a);
}

Handle(Geom_Curve) makeSpline(const GNurbSpline& spline) {
    std::vector<std::pair<double, int>> knots;
    for (double knot : spline.getKnots()) {
        if (knots.empty() || knot > knots.back().first) knots.emplace_back(knot, 0);
        ++knots.back().second;
    }
    const int count = static_cast<int>(spline.getControlPoints().size());
    TColgp_Array1OfPnt points(1, count);
    TColStd_Array1OfReal weights(1, count), knotValues(1, static_cast<int>(knots.size()));
    TColStd_Array1OfInteger multiplicities(1, static_cast<int>(knots.size()));
    for (int i = 0; i < count; ++i) {
        points.SetValue(i + 1, toKernel(spline.getControlPoints()[i]));
        weights.SetValue(i + 1, spline.getWeights()[i]);
    }
    for (std::size_t i = 0; i < knots.size(); ++i) {
        knotValues.SetValue(static_cast<int>(i) + 1, knots[i].first);
        multiplicities.SetValue(static_cast<int>(i) + 1, knots[i].second);
    }
    return new Geom_BSplineCurve(points, weights, knotValues, multiplicities, spline.getDegree());
}

std::unique_ptr<GCurve> readSpline(const Handle(Geom_Curve)& curve, double start, double end) {
    const Handle(Geom_BSplineCurve) spline = GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(curve, start, end));
    std::vector<XYZ> points;
    std::vector<double> knots, weights;
    for (int i = 1; i <= spline->NbPoles(); ++i) {
        points.push_back(fromKernel(spline->Pole(i)));
        weights.push_back(spline->Weight(i));
    }
    for (int i = 1; i <= spline->NbKnots(); ++i) knots.insert(knots.end(), spline->Multiplicity(i), spline->Knot(i));
    return std::make_unique<GNurbSpline>(spline->Degree(), std::move(points), std::move(knots), std::move(weights));
}

}    // namespace

Handle(Geom_Curve) makeKernelCurve(const GCurve& curve, double& start, double& end) {
    curve.getEndParams(start, end);
    if (const auto* line = dynamic_cast<const GLine*>(&curve))
        return new Geom_Line(toKernel(line->getOrigin()), toKernelDir(line->getDirection()));
    if (const auto* conic = dynamic_cast<const GConic*>(&curve)) return makeConic(*conic, start, end);
    if (const auto* spline = dynamic_cast<const GNurbSpline*>(&curve)) return makeSpline(*spline);
    return {};
}

std::unique_ptr<GCurve> readKernelCurve(const Handle(Geom_Curve)& curve, double start, double end) {
    if (const auto line = Handle(Geom_Line)::DownCast(curve))
        return std::make_unique<GLine>(fromKernel(line->Value(start)), fromKernel(line->Value(end)));
    if (const auto circle = Handle(Geom_Circle)::DownCast(curve)) {
        const gp_Ax2& axes = circle->Position();
        return std::make_unique<GArc>(fromKernel(axes.Location()), circle->Radius(), fromKernel(axes.XDirection()),
                                      fromKernel(axes.YDirection()), start, end);
    }
    if (const auto ellipse = Handle(Geom_Ellipse)::DownCast(curve)) {
        const gp_Ax2& axes = ellipse->Position();
        return std::make_unique<GEllipse>(fromKernel(axes.Location()), ellipse->MajorRadius(), ellipse->MinorRadius(),
                                          fromKernel(axes.XDirection()), fromKernel(axes.YDirection()), start, end);
    }
    return readSpline(curve, start, end);
}

// --- surfaces --------------------------------------------------------------------------------------------

namespace {

// Returns the axes of a round surface in the kernel. Its angles start where the face does, so that its seam doesn't
// cross the face.
gp_Ax3 makeAxes(const XYZ& origin, const XYZ& axis, const Surface& surface, const Envelope& envelope) {
    const XYZ start = surface.evaluate({envelope.min.u, envelope.getCenter().v}).point;
    return {toKernel(origin), toKernelDir(axis), toKernelDir(start - origin)};
}

// Converts the curve, and trims it to its ends. Otherwise, an arc would become a full circle, and the seam of its
// surface could lie in the middle of a face, where cuts fail.
Handle(Geom_Curve) makeCurveWithEnds(const GCurve& curve) {
    double start = 0, end = 0;
    const Handle(Geom_Curve) kernelCurve = makeKernelCurve(curve, start, end);
    return kernelCurve.IsNull() ? kernelCurve : Handle(Geom_Curve)(new Geom_TrimmedCurve(kernelCurve, start, end));
}

Handle(Geom_Surface) makeExtruded(const ExtrudedSurf& surface) {
    const Handle(Geom_Curve) curve = makeCurveWithEnds(surface.getCurve());
    if (curve.IsNull()) return {};
    return new Geom_SurfaceOfLinearExtrusion(curve, toKernelDir(surface.getDirection()));
}

Handle(Geom_Surface) makeGeneralRevolution(const SurfRev& surface) {
    const Handle(Geom_Curve) curve = makeCurveWithEnds(surface.getCurve());
    if (curve.IsNull()) return {};
    return new Geom_SurfaceOfRevolution(curve, gp_Ax1(toKernel(surface.getCenter()), toKernelDir(surface.getAxis())));
}

Handle(Geom_Surface) makeRevolution(const SurfRev& surface, const Envelope& envelope) {
    const XYZ &center = surface.getCenter(), &axis = surface.getAxis();
    const auto footOf = [&](const XYZ& p) { return center + axis * vecDot(p - center, axis); };
    if (const auto* line = dynamic_cast<const GLine*>(&surface.getCurve())) {
        // The cone's axis points in the direction in which the line runs along it. If the cone narrows in that
        // direction, its half angle is negative.
        const XYZ start = line->getEnd(0), end = line->getEnd(1);
        const double rise = vecDot(end - start, axis),
                     radii[] = {vecDist(start, footOf(start)), vecDist(end, footOf(end))};
        const int widerEnd = radii[1] > radii[0];    // the apex has no radius to start from
        return new Geom_ConicalSurface(
            makeAxes(footOf(line->getEnd(widerEnd)), rise < 0 ? -axis : axis, surface, envelope),
            std::atan2(radii[1] - radii[0], std::abs(rise)), radii[widerEnd]);
    }
    if (const auto* arc = dynamic_cast<const GArc*>(&surface.getCurve())) {
        const XYZ foot = footOf(arc->getCenter());
        if (vecDist(arc->getCenter(), foot) <= kTolerance)
            return new Geom_SphericalSurface(makeAxes(foot, axis, surface, envelope), arc->getRadius());
    }
    return makeGeneralRevolution(surface);
}

Handle(Geom_Surface) makeRuled(const RuledSurf& surface) {
    const Handle(Geom_Curve) first = makeCurveWithEnds(surface.getFirst()),
                             second = makeCurveWithEnds(surface.getSecond());
    return first.IsNull() || second.IsNull() ? Handle(Geom_Surface)() : GeomFill::Surface(first, second);
}

// Converts the surface to a spline, which can be transformed by its control points.
Handle(Geom_Surface) makeStretched(const StretchedSurf& surface) {
    const auto* original = dynamic_cast<const SurfRev*>(&surface.getOriginal());
    const Handle(Geom_Surface) revolved = original ? makeGeneralRevolution(*original) : Handle(Geom_Surface)();
    if (revolved.IsNull()) return {};
    const Handle(Geom_BSplineSurface) spline = GeomConvert::SurfaceToBSplineSurface(revolved);
    for (int i = 1; i <= spline->NbUPoles(); ++i)
        for (int j = 1; j <= spline->NbVPoles(); ++j)
            spline->SetPole(i, j, toKernel(surface.getTrf().point(fromKernel(spline->Pole(i, j)))));
    return Handle(Geom_Surface)(spline);
}

}    // namespace

Handle(Geom_Surface) makeKernelSurface(const Face& face) {
    const Surface& surface = face.getSurface();
    if (const auto* plane = dynamic_cast<const Plane*>(&surface))
        return new Geom_Plane(
            gp_Ax3(toKernel(plane->getOrigin()), toKernelDir(plane->getNorm()), toKernelDir(plane->getXVec())));
    if (const auto* cylinder = dynamic_cast<const CylSurf*>(&surface))
        return new Geom_CylindricalSurface(
            makeAxes(cylinder->getCenter(), cylinder->getAxis(), surface, face.getEnvelope()), cylinder->getRadius());
    if (const auto* extruded = dynamic_cast<const ExtrudedSurf*>(&surface)) return makeExtruded(*extruded);
    if (const auto* revolution = dynamic_cast<const SurfRev*>(&surface))
        return makeRevolution(*revolution, face.getEnvelope());
    if (const auto* ruled = dynamic_cast<const RuledSurf*>(&surface)) return makeRuled(*ruled);
    if (const auto* stretched = dynamic_cast<const StretchedSurf*>(&surface)) return makeStretched(*stretched);
    return {};
}
