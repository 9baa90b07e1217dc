// Most solids in a building are prisms. Each curve of the profile gives one side face, and three edges: at the start,
// at the end, and between them at the curve's first point.
#include <algorithm>

#include "host/geometry/curves/ExtrudedSurf.h"
#include "host/geometry/solids/GeometryBuilder.h"
#include "host/geometry/solids/Profile.h"

namespace {

class PrismMaker {
public:
    // The plane's normal points towards the far end. `toEnd` moves a point of the profile there.
    PrismMaker(Geometry& solid, const Plane& profilePlane, const Trf& toEnd, int madeByElement)
        : builder_(solid), profilePlane_(profilePlane), toEnd_(toEnd), madeBy_(madeByElement) {}

    void reserve(std::size_t curves, std::size_t loops) {
        builder_.reserve(2 * curves, 3 * curves, curves + 2, curves + 2 * loops);
    }

    // Adds the side faces of a loop, which runs counter-clockwise about the profile's normal, or clockwise for a hole.
    void addSides(const CurveLoop& loop) {
        const int numCurves = loop.numCurves(), numPoints = loop.isOpen() ? numCurves + 1 : numCurves;
        std::vector<int> startPoints(numPoints), endPoints(numPoints), lateralEdges(numPoints), startEdges(numCurves),
            endEdges(numCurves);
        for (int i = 0; i < numPoints; ++i) {
            const XYZ p = i < numCurves ? loop[i].getEnd(0) : loop[numCurves - 1].getEnd(1);
            startPoints[i] = builder_.addPoint(p);
            endPoints[i] = builder_.addPoint(toEnd_.point(p));
            lateralEdges[i] = builder_.addEdge(startPoints[i], endPoints[i]);
        }
        for (int i = 0; i < numCurves; ++i) {
            const int next = (i + 1) % numPoints;
            startEdges[i] = addProfileEdge(loop[i], startPoints[i], startPoints[next], nullptr);
            endEdges[i] = addProfileEdge(loop[i], endPoints[i], endPoints[next], &toEnd_);
            addSide(loop[i]);
            const EdgeUse side[] = {
                {startEdges[i], false}, {lateralEdges[next], false}, {endEdges[i], true}, {lateralEdges[i], true}};
            builder_.addLoop(side, true);
        }
        startEdges_.push_back(std::move(startEdges));
        endEdges_.push_back(std::move(endEdges));
    }

    void addEnds() {
        const Plane& p = profilePlane_;
        builder_.beginFace(Plane(p.getXVec(), -p.getYVec(), -p.getNorm(), p.getOrigin()), {FaceHist::Start, madeBy_});
        for (const std::vector<int>& edges : startEdges_) addEndLoop(edges, true);
        builder_.beginFace(p.transformedPlane(toEnd_), {FaceHist::End, madeBy_});
        for (const std::vector<int>& edges : endEdges_) addEndLoop(edges, false);
    }

    void finish(double volume = -1) { builder_.finish(volume); }

private:
    int addProfileEdge(const GCurve& curve, int from, int to, const Trf* trf) {
        if (curve.curveType() == CurveType::Line) return builder_.addEdge(from, to);
        return builder_.addEdge(from, to, trf ? curve.transformed(*trf) : curve.copy());
    }

    void addSide(const GCurve& curve) {
        const FaceHist hist{FaceHist::Side, madeBy_, curve.getId()};
        const XYZ from = curve.getEnd(0), along = toEnd_.point(from) - from;
        if (curve.curveType() == CurveType::Line) {
            const XYZ x = static_cast<const GLine&>(curve).getDirection();
            const XYZ normal = vecNormalized(vecCross(x, along));
            builder_.beginFace(Plane(x, vecCross(normal, x), normal, from), hist);
        } else if (const auto* arc = dynamic_cast<const GArc*>(&curve); arc && vecsAreParallel(arc->getNorm(), along)) {
            // The cylinder's normal points outwards; the solid may lie outside it.
            const bool isHollow = vecDot(arc->getNorm(), profilePlane_.getNorm()) < 0;
            builder_.beginFace(
                std::make_shared<CylSurf>(arc->getCenter(), arc->getRadius(), arc->getXVec(), profilePlane_.getNorm()),
                isHollow, hist);
        } else {
            builder_.beginFace(std::make_shared<ExtrudedSurf>(curve.copy(), along), false, hist);
        }
    }

    void addEndLoop(const std::vector<int>& edges, bool backwards) {
        std::vector<EdgeUse> uses;
        uses.reserve(edges.size());
        for (int edge : edges) uses.push_back({edge, backwards});
        if (backwards) std::reverse(uses.begin(), uses.end());
        builder_.addLoop(uses, &edges == &startEdges_.front() || &edges == &endEdges_.front());
    }

    GeometryBuilder builder_;
    const Plane profilePlane_;
    const Trf toEnd_;
    const int madeBy_;
    std::vector<std::vector<int>> startEdges_, endEdges_;    // by loop
};

// Prepares a profile for extrusion. Makes the plane's normal point towards the far end, the outer loop run
// counter-clockwise about it, and holes clockwise.
Err prepareProfile(std::span<const CurveLoop> loops, const XYZ& direction, Plane& plane,
                   std::vector<CurveLoop>& profile, double& area) {
    if (loops.empty() || loops[0].getPlane(plane)) return 1;
    const double alongNormal = vecDot(plane.getNorm(), direction);
    if (!(std::abs(alongNormal) > kTolerance)) return 1;
    if (alongNormal < 0) plane = {plane.getXVec(), -plane.getYVec(), -plane.getNorm(), plane.getOrigin()};
    area = 0;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen()) return 1;
        const bool isOuter = &loop == &loops[0];
        CurveLoop& oriented = profile.emplace_back(splitForEdges(loop));
        for (const GCurve& curve : oriented)
            if (distPointToPlane(curve.getEnd(0), plane) > kVertexTolerance) return 1;
        const double signedArea = vecDot(oriented.getAreaVector(), plane.getNorm());
        if ((signedArea > 0) != isOuter) oriented.flip();
        area += isOuter ? std::abs(signedArea) : -std::abs(signedArea);
    }
    return area > kVertexTolerance * kVertexTolerance ? 0 : 1;
}

// Adds a prism. `step` leads from one end to the other.
Err makePrism(Geometry& solid, std::span<const CurveLoop> loops, const XYZ& step, int madeByElement) {
    Plane plane;
    std::vector<CurveLoop> profile;
    double area = 0;
    // Foils may be thinner than kVertexTolerance.
    if (!vecIsFinite(step) || vecLength(step) <= kTolerance || prepareProfile(loops, step, plane, profile, area))
        return 1;
    PrismMaker prism(solid, plane, Trf::translation(step), madeByElement);
    std::size_t numCurves = 0;
    for (const CurveLoop& loop : profile) numCurves += loop.numCurves();
    prism.reserve(numCurves, profile.size());
    for (const CurveLoop& loop : profile) prism.addSides(loop);
    prism.addEnds();
    prism.finish(area * vecDot(plane.getNorm(), step));
    return 0;
}

}    // namespace

Err Geometry::extrudeCurveLoops(std::span<const CurveLoop> loops, const XYZ& direction, double depth,
                                int madeByElement) {
    XYZ unitDirection = direction;
    if (vecUnit(unitDirection)) return 1;
    return makePrism(*this, loops, unitDirection * depth, madeByElement);
}

Err Geometry::extrudeShellFromCurveLoop(const CurveLoop& loop, const XYZ& direction, double depth, int madeByElement) {
    XYZ unitDirection = direction;
    if (!loop.isValid() || vecUnit(unitDirection) || !(std::abs(depth) > kVertexTolerance)) return 1;
    const CurveLoop profile = splitForEdges(loop);
    PrismMaker prism(*this, Plane(unitDirection * (depth < 0 ? -1. : 1.), loop.first()->getEnd(0)),
                     Trf::translation(unitDirection * depth), madeByElement);
    prism.addSides(profile);
    prism.finish();
    return 0;
}
