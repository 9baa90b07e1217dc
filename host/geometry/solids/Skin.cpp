#include "host/geometry/solids/Skin.h"

#include <algorithm>

#include "host/geometry/curves/ExtrudedSurf.h"
#include "host/geometry/curves/RuledSurf.h"
#include "host/geometry/curves/SurfRev.h"
#include "host/geometry/solids/FaceMerger.h"
#include "host/geometry/solids/GeometryBuilder.h"

namespace {

using Loops = std::vector<CurveLoop>;

double distanceToAxis(const XYZ& p, const SkinLeg& leg) { return vecLength(vecCross(p - leg.center, leg.axis)); }

// --- the surfaces of sides -------------------------------------------------------------------------------

// Finds the plane through two lines, with an outward normal. Returns false for curves, and for lines that aren't
// coplanar.
bool findFlatSide(const GCurve& a, const GCurve& b, Plane& plane) {
    if (a.curveType() != CurveType::Line || b.curveType() != CurveType::Line) return false;
    const XYZ a0 = a.getEnd(0), a1 = a.getEnd(1), b0 = b.getEnd(0), b1 = b.getEnd(1);
    XYZ normal = vecCross(b1 - a0, b0 - a1);
    if (vecUnit(normal)) return false;
    for (const XYZ& p : {a1, b0, b1})
        if (std::abs(vecDot(p - a0, normal)) > kVertexTolerance) return false;
    XYZ x = a1 - a0;
    x -= normal * vecDot(x, normal);
    x = vecNormalized(x);
    plane = {x, vecCross(normal, x), normal, a0};
    return true;
}

// Finds the plane in which a line perpendicular to the axis rotates. Returns false for other curves.
bool findPlaneOfRotation(const SkinLeg& leg, const GCurve& curve, Plane& plane) {
    if (curve.curveType() != CurveType::Line) return false;
    const XYZ along = static_cast<const GLine&>(curve).getDirection(), middle = curve.evaluate(0.5, true).point;
    XYZ normal = vecCross(along, vecCross(leg.axis, middle - leg.center));
    if (std::abs(vecDot(along, leg.axis)) > kTolerance || vecUnit(normal)) return false;
    plane = {along, vecCross(normal, along), normal, middle};
    return true;
}

std::unique_ptr<Surface> makeStraightSurface(const GCurve& from, const GCurve& to) {
    const XYZ direction = to.getEnd(0) - from.getEnd(0);
    for (double fraction : {0.3, 0.7, 1.})
        if (!vecsAreParallel(direction, to.evaluate(fraction, true).point - from.evaluate(fraction, true).point))
            return std::make_unique<RuledSurf>(from.copy(), to.copy());
    if (const auto* arc = dynamic_cast<const GArc*>(&from); arc && vecsAreParallel(arc->getNorm(), direction))
        return std::make_unique<CylSurf>(arc->getCenter(), arc->getRadius(), arc->getXVec(), arc->getNorm());
    return std::make_unique<ExtrudedSurf>(from.copy(), direction);
}

std::unique_ptr<Surface> makeRotatedSurface(const GCurve& curve, const SkinLeg& leg) {
    const XYZ radial = curve.getEnd(0) - leg.center - leg.axis * vecDot(curve.getEnd(0) - leg.center, leg.axis);
    if (curve.curveType() == CurveType::Line &&
        vecsAreParallel(static_cast<const GLine&>(curve).getDirection(), leg.axis))
        return std::make_unique<CylSurf>(leg.center, vecLength(radial), radial / vecLength(radial), leg.axis);
    return std::make_unique<SurfRev>(curve.copy(), leg.center, leg.axis);
}

// Returns how many pieces a twisted side needs between two of its points, so that its triangles follow the twist.
int countTwistPieces(const RuledSurf& side, UV from, UV to) {
    const double bend = vecAngle(side.evaluate(from).normal, side.evaluate(to).normal);
    return std::clamp(static_cast<int>(std::ceil(bend / TessEpsCntrl().maxAngle - kTolerance)), 1, 64);
}

// --- the solid -------------------------------------------------------------------------------------------

class SkinMaker {
public:
    SkinMaker(const SkinPlan& plan, Geometry& solid, int madeByElement)
        : plan_(plan), builder_(solid), madeBy_(madeByElement) {}

    Err run() {
        for (std::size_t k = 0; k < plan_.stations.size(); ++k) addStation(k);
        for (std::size_t k = 0; k < plan_.legs.size(); ++k)
            for (std::size_t l = 0; l < stations_[k].size(); ++l)
                if (Err err = addSides(k, l)) return err;
        if (plan_.hasEnds && plan_.legs.size() < stations_.size()) {
            if (Err err = addEnd(0, FaceHist::Start)) return err;
            if (Err err = addEnd(stations_.size() - 1, FaceHist::End)) return err;
        }
        builder_.finish(plan_.volume);
        return 0;
    }

private:
    // The points and edges of one loop of a copy of the profile.
    struct Ring {
        std::vector<int> points;
        std::vector<int> edges;                       // made when a face needs them; -1 until then
        std::vector<std::vector<XYZ>> curvePoints;    // points on each curve, without its end
    };

    // Returns the relative positions at which all copies of a curve are divided, so that triangles can connect them.
    std::vector<double> findDivisions(std::size_t loop, int curve) const {
        std::vector<double> finest;
        for (const Loops& loops : plan_.stations) {
            const GCurve& copy = loops[loop][curve];
            if (copy.curveType() == CurveType::Line) continue;
            std::vector<double> divisions = copy.tessParams({});
            for (double& t : divisions) t = (t - copy.getEndParam(0)) / (copy.getEndParam(1) - copy.getEndParam(0));
            if (divisions.empty()) divisions = {0.5};
            if (divisions.size() > finest.size()) finest = std::move(divisions);
        }
        return finest.empty() ? findDivisionsOfLine(loop, curve) : finest;
    }

    // Returns the relative positions at which all copies of a line are divided. Between two copies that aren't
    // coplanar, the side is twisted.
    std::vector<double> findDivisionsOfLine(std::size_t loop, int curve) const {
        int pieces = 1;
        for (std::size_t k = 0; k + 1 < plan_.stations.size(); ++k) {
            const GCurve &a = plan_.stations[k][loop][curve], &b = plan_.stations[k + 1][loop][curve];
            if (Plane plane; plan_.legs[k].angle == 0 && !findFlatSide(a, b, plane))
                pieces = std::max(pieces, countTwistPieces(RuledSurf(a.copy(), b.copy()), {0, 0.5}, {1, 0.5}));
        }
        std::vector<double> divisions;
        for (int n = 1; n < pieces; ++n) divisions.push_back(static_cast<double>(n) / pieces);
        return divisions;
    }

    void addStation(std::size_t station) {
        const Loops& loops = plan_.stations[station];
        std::vector<Ring> rings(loops.size());
        for (std::size_t l = 0; l < loops.size(); ++l) {
            for (int i = 0; i < loops[l].numCurves(); ++i) {
                const XYZ p = loops[l][i].getEnd(0);
                const Ring* before = station > 0 ? &stations_[station - 1][l] : nullptr;
                const bool isOnAxis = before && plan_.legs[station - 1].angle != 0 &&
                                      distanceToAxis(p, plan_.legs[station - 1]) <= kVertexTolerance;
                rings[l].points.push_back(isOnAxis ? before->points[i] : builder_.addPoint(p));
                rings[l].edges.push_back(-1);
                std::vector<XYZ>& curvePoints =
                    rings[l].curvePoints.emplace_back(1, isOnAxis ? before->curvePoints[i].front() : p);
                for (double position : findDivisions(l, i))
                    curvePoints.push_back(loops[l][i].evaluate(position, true).point);
            }
        }
        stations_.push_back(std::move(rings));
    }

    // Returns the number of the edge for a curve of the profile at this station, and adds the edge if necessary.
    int getOrAddEdge(std::size_t station, std::size_t loop, int curve) {
        Ring& ring = stations_[station][loop];
        if (ring.edges[curve] >= 0) return ring.edges[curve];
        const std::size_t next = (curve + 1) % ring.points.size();
        const int from = ring.points[curve], to = ring.points[next];
        // A line that stays in place, such as one on the axis of a rotation, has the same edge at both stations.
        if (station > 0 && plan_.stations[station][loop][curve].curveType() == CurveType::Line &&
            stations_[station - 1][loop].points[curve] == from && stations_[station - 1][loop].points[next] == to)
            return ring.edges[curve] = getOrAddEdge(station - 1, loop, curve);
        const std::vector<XYZ>& curvePoints = ring.curvePoints[curve];
        return ring.edges[curve] = curvePoints.size() == 1
                                       ? builder_.addEdge(from, to)
                                       : builder_.addEdge(from, to, plan_.stations[station][loop][curve].copy(),
                                                          {curvePoints.begin() + 1, curvePoints.end()});
    }

    // Adds the edge that a profile point traces on its way to the next station. Returns -1 if the point doesn't move.
    int makeTrace(const SkinLeg& leg, const Ring& from, const Ring& to, int point, int pieces) {
        if (from.points[point] == to.points[point]) return -1;
        const XYZ start = from.curvePoints[point].front(), end = to.curvePoints[point].front();
        std::shared_ptr<const GCurve> trace;
        if (leg.angle == 0) {
            if (pieces == 1) return builder_.addEdge(from.points[point], to.points[point]);
            trace = std::make_shared<GLine>(start, end);
        } else {
            const XYZ center = leg.center + leg.axis * vecDot(start - leg.center, leg.axis);
            XYZ x = start - center;
            double radius = 0;
            (void)vecUnit(x, &radius);    // points on the axis don't move
            trace = std::make_shared<GArc>(center, radius, x, vecCross(leg.axis, x), 0, leg.angle);
        }
        std::vector<XYZ> pointsBetween;
        for (int n = 1; n < pieces; ++n)
            pointsBetween.push_back(trace->evaluate(static_cast<double>(n) / pieces, true).point);
        return builder_.addEdge(from.points[point], to.points[point], std::move(trace), std::move(pointsBetween));
    }

    // Returns how many pieces approximate a leg. This depends on the arc of the outermost point if the leg is a
    // rotation, and otherwise on the most twisted side.
    static int countPieces(const SkinLeg& leg, const CurveLoop& from, const CurveLoop& to) {
        int pieces = 1;
        if (leg.angle == 0) {
            for (int i = 0; i < from.numCurves(); ++i) {
                if (Plane plane; findFlatSide(from[i], to[i], plane)) continue;
                const RuledSurf side(from[i].copy(), to[i].copy());
                for (double u : {0., 0.5, 1.}) pieces = std::max(pieces, countTwistPieces(side, {u, 0}, {u, 1}));
            }
            return pieces;
        }
        double radius = kVertexTolerance;
        for (const XYZ& p : from.tessellate()) radius = std::max(radius, distanceToAxis(p, leg));
        return std::max(
            2, static_cast<int>(GArc({}, radius, {1, 0, 0}, {0, 1, 0}, 0, leg.angle).evaluateTessPnts().size()) - 1);
    }

    Err addSides(std::size_t station, std::size_t loop) {
        const std::size_t next = (station + 1) % stations_.size();
        const SkinLeg& leg = plan_.legs[station];
        const CurveLoop &from = plan_.stations[station][loop], &to = plan_.stations[next][loop];
        const int count = from.numCurves(), pieces = countPieces(leg, from, to);
        std::vector<int> traces;
        for (int i = 0; i < count; ++i)
            traces.push_back(makeTrace(leg, stations_[station][loop], stations_[next][loop], i, pieces));
        for (int i = 0; i < count; ++i) {
            const int startTrace = traces[i], endTrace = traces[(i + 1) % count];
            // A line on the axis traces no face.
            if (startTrace < 0 && endTrace < 0 && from[i].curveType() == CurveType::Line) continue;
            if (Err err = beginSide(leg, from[i], to[i])) return err;
            if (loop == 0 && !plan_.sources.empty()) builder_.applyHistoryAndAppearance(*plan_.sources[i]);
            std::vector<EdgeUse> uses{{getOrAddEdge(station, loop, i), false}};
            if (endTrace >= 0) uses.push_back({endTrace, false});
            uses.push_back({getOrAddEdge(next, loop, i), true});
            if (startTrace >= 0) uses.push_back({startTrace, true});
            builder_.addLoop(uses, true);
        }
        return 0;
    }

    // Begins the face that a profile curve traces between two stations.
    Err beginSide(const SkinLeg& leg, const GCurve& from, const GCurve& to) {
        const FaceHist hist{FaceHist::Side, madeBy_, from.getId()};
        const bool isStraight = leg.angle == 0;
        if (Plane plane; isStraight ? findFlatSide(from, to, plane) : findPlaneOfRotation(leg, from, plane)) {
            builder_.beginFace(plane, hist);
            return 0;
        }
        std::shared_ptr<const Surface> surface =
            isStraight ? makeStraightSurface(from, to) : makeRotatedSurface(from, leg);
        // The outward direction is perpendicular to the curve and its movement.
        const CurvePoint middle = from.evaluate(0.5, true);
        const XYZ ahead =
            isStraight ? to.evaluate(0.5, true).point - middle.point : vecCross(leg.axis, middle.point - leg.center);
        UV at;
        if (surface->projectPntToSurf(middle.point, at)) return 1;
        const double outwardComponent = vecDot(surface->evaluate(at).normal, vecCross(middle.tangent, ahead));
        if (!(std::abs(outwardComponent) > kTolerance)) return 1;
        builder_.beginFace(std::move(surface), outwardComponent < 0, hist);
        return 0;
    }

    Err addEnd(std::size_t station, FaceHist::Kind kind) {
        Plane plane;
        if (plan_.stations[station][0].getPlane(plane)) return 1;
        const bool isStart = kind == FaceHist::Start;
        if (isStart) plane = {plane.getXVec(), -plane.getYVec(), -plane.getNorm(), plane.getOrigin()};
        builder_.beginFace(plane, {kind, madeBy_});
        for (std::size_t l = 0; l < stations_[station].size(); ++l) {
            std::vector<EdgeUse> uses;
            for (int i = 0; i < plan_.stations[station][l].numCurves(); ++i)
                uses.push_back({getOrAddEdge(station, l, i), isStart});
            if (isStart) std::reverse(uses.begin(), uses.end());
            builder_.addLoop(uses, l == 0);
        }
        return 0;
    }

    const SkinPlan& plan_;
    GeometryBuilder builder_;
    const int madeBy_;
    std::vector<std::vector<Ring>> stations_;
};

}    // namespace

Err makeSkin(const SkinPlan& plan, Geometry& solid, int madeByElement) {
    Geometry skin;
    if (Err err = SkinMaker(plan, skin, madeByElement).run()) return err;
    mergeCoplanarFaces(skin);    // such as those of both halves of a full turn
    solid.addGeometry(skin);
    return 0;
}
