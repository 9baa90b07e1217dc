// Makes sweeps and swept blends. In a sweep, straight legs end at the planes that bisect the corners, and arcs rotate
// the profile about their centre. Other paths, for example with splines or with corners at arcs, are first divided into
// short lines.
#include <algorithm>

#include "host/geometry/solids/Profile.h"
#include "host/geometry/solids/Skin.h"
#include "host/geometry/solids/Solids.h"

namespace {

using Loops = std::vector<CurveLoop>;

constexpr double kSmoothAngle = 1e-3;    // files round points, so that arcs aren't quite tangential to lines

bool isInPlane(const Loops& profile, const Plane& plane) {
    for (const CurveLoop& loop : profile)
        for (const GCurve& curve : loop)
            if (distPointToPlane(curve.getEnd(0), plane) > kVertexTolerance) return false;
    return true;
}

// Whether the profile can be rotated along the arcs. The path must consist of lines and arcs, with each arc tangential
// to the curves before and after it. If it starts with an arc, the profile must be perpendicular to it.
bool canFollowArcs(const CurveLoop& path, const Loops& profile) {
    const auto isLine = [&](int i) { return path[i].curveType() == CurveType::Line; };
    for (int i = 0; i < path.numCurves(); ++i) {
        if (!isLine(i) && path[i].curveType() != CurveType::Arc) return false;
        if (i == 0 && !isLine(0) && !isInPlane(profile, Plane(path[0].evaluate(0, true).tangent, path[0].getEnd(0))))
            return false;
        if (i + 1 == path.numCurves() && path.isOpen()) break;
        const int next = (i + 1) % path.numCurves();
        const double bend = vecAngle(path[i].evaluate(1, true).tangent, path[next].evaluate(0, true).tangent);
        if (bend > kSmoothAngle && !(isLine(i) && isLine(next))) return false;
    }
    return true;
}

CurveLoop approximateByLines(const CurveLoop& path) {
    CurveLoop polyline(path.isOpen());
    for (const GCurve& curve : path) {
        const std::vector<XYZ> points = curve.evaluateTessPnts();
        for (std::size_t i = 1; i < points.size(); ++i)
            polyline.append(std::make_unique<GLine>(points[i - 1], points[i]));
    }
    return polyline;
}

class Sweeper {
public:
    Sweeper(const CurveLoop& path, Loops profile) : path_(path) {
        plan_.stations.push_back(std::move(profile));
        plan_.volume = 0;
    }

    Err run(Geometry& solid, int madeByElement) {
        // On a closed path, the start is a corner like any other.
        if (!path_.isOpen() && projectAlong(plan_.stations[0], getTangent(0, 0), findJointPlane(path_.numCurves() - 1)))
            return kSolidBadInput;
        for (int i = 0; i < path_.numCurves(); ++i)
            if (Err err = path_[i].curveType() == CurveType::Line ? addStraightLeg(i) : addArcLeg(i)) return err;
        if (!path_.isOpen()) {
            if (!isBackAtStart()) return kSolidBadInput;
            plan_.stations.pop_back();
        }
        return makeSkin(plan_, solid, madeByElement) ? kSolidFailed : kSolidOk;
    }

private:
    XYZ getTangent(int i, int end) const { return path_[i].evaluate(end, true).tangent; }

    // Returns the plane across the path at the end of curve i; at a corner, half way between both directions.
    Plane findJointPlane(int i) const {
        if (i + 1 == path_.numCurves() && path_.isOpen()) return {getTangent(i, 1), path_[i].getEnd(1)};
        const int next = (i + 1) % path_.numCurves();
        const XYZ nextTangent = getTangent(next, 0);
        return {path_[next].curveType() == CurveType::Line ? getTangent(i, 1) + nextTangent : nextTangent,
                path_[i].getEnd(1)};
    }

    // Projects the profile along a direction onto a plane.
    static Err projectAlong(Loops& loops, const XYZ& direction, const Plane& plane) {
        Trf projection;
        if (plane.getProjection(direction, projection)) return 1;
        for (CurveLoop& loop : loops)
            if (loop.transform(projection)) return 1;
        return 0;
    }

    // Adds the leg along line `i` of the path.
    Err addStraightLeg(int i) {
        const XYZ direction = getTangent(i, 1);
        const Loops& startProfile = plan_.stations.back();
        Loops endProfile = startProfile;
        if (path_.numCurves() == 1) {    // the end is parallel to the start
            for (CurveLoop& loop : endProfile) loop.move(path_[i].getEnd(1) - path_[i].getEnd(0));
        } else if (projectAlong(endProfile, direction, findJointPlane(i))) {
            return kSolidBadInput;
        }
        // A leg that is too short for its corners would run backwards on their inner side.
        for (std::size_t l = 0; l < endProfile.size(); ++l)
            for (int k = 0; k < endProfile[l].numCurves(); ++k)
                if (!(vecDot(endProfile[l][k].getEnd(0) - startProfile[l][k].getEnd(0), direction) > kVertexTolerance))
                    return kSolidFailed;
        const ProfileMeasures start = measureProfile(startProfile, direction),
                              end = measureProfile(endProfile, direction);
        plan_.volume += start.area * vecDot(end.centroid - start.centroid, direction);
        plan_.legs.emplace_back();
        plan_.stations.push_back(std::move(endProfile));
        return kSolidOk;
    }

    // Adds the leg along arc `i` of the path.
    Err addArcLeg(int i) {
        const auto& arc = static_cast<const GArc&>(path_[i]);
        const SkinLeg leg{arc.getEndParam(1) - arc.getEndParam(0), arc.getCenter(), arc.getNorm()};
        const Loops& startProfile = plan_.stations.back();
        const XYZ outwards = (arc.getEnd(0) - arc.getCenter()) / arc.getRadius();
        // On a bend too tight for the profile, the solid would intersect itself.
        for (const CurveLoop& loop : startProfile)
            for (const XYZ& p : loop.tessellate())
                if (!(vecDot(p - leg.center, outwards) > kVertexTolerance)) return kSolidFailed;
        const ProfileMeasures measures = measureProfile(startProfile, getTangent(i, 0));
        plan_.volume += measures.area * leg.angle * vecDot(measures.centroid - leg.center, outwards);
        Trf trf = Trf::rotation(leg.axis, leg.angle);
        trf.origin = leg.center - trf.vector(leg.center);
        Loops endProfile = startProfile;
        for (CurveLoop& loop : endProfile) loop.place(trf);
        plan_.legs.push_back(leg);
        plan_.stations.push_back(std::move(endProfile));
        return kSolidOk;
    }

    // Returns whether the profile ends exactly where it started. If a closed path isn't planar, the profile may arrive
    // rotated.
    bool isBackAtStart() const {
        const Loops &first = plan_.stations.front(), &last = plan_.stations.back();
        for (std::size_t l = 0; l < first.size(); ++l)
            for (int i = 0; i < first[l].numCurves(); ++i)
                if (vecDist(first[l][i].getEnd(0), last[l][i].getEnd(0)) > kVertexTolerance) return false;
        return true;
    }

    const CurveLoop& path_;
    SkinPlan plan_;
};

}    // namespace

Err createSweptSolid(const CurveLoop& path, std::span<const CurveLoop> loops, Geometry& solid, int madeByElement) {
    Plane plane;
    if (!path.isValid() || loops.empty() || loops[0].getPlane(plane)) return kSolidBadInput;
    CurveLoop pathCurves = splitForEdges(path);
    Loops profile;
    const XYZ startTangent = pathCurves[0].evaluate(0, true).tangent;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen() || !isInPlane({loop}, plane)) return kSolidBadInput;
        profile.push_back(splitForEdges(loop));
        if (profile.back().isCCW(startTangent) != (profile.size() == 1)) profile.back().flip();
    }
    if (!(measureProfile(profile, startTangent).area > kVertexTolerance * kVertexTolerance)) return kSolidBadInput;
    if (!canFollowArcs(pathCurves, profile)) pathCurves = approximateByLines(pathCurves);
    return Sweeper(pathCurves, std::move(profile)).run(solid, madeByElement);
}

// --- from one profile to another -------------------------------------------------------------------------

namespace {

// Collects the corners of two loops with equally many curves. Corresponding curves are divided into equally many
// pieces.
void divideEqually(const CurveLoop& a, const CurveLoop& b, std::vector<XYZ>& cornersOfA, std::vector<XYZ>& cornersOfB) {
    for (int i = 0; i < a.numCurves(); ++i) {
        const std::size_t pieces = std::max(a[i].evaluateTessPnts().size(), b[i].evaluateTessPnts().size()) - 1;
        for (std::size_t k = 0; k < pieces; ++k) {
            cornersOfA.push_back(a[i].evaluate(static_cast<double>(k) / pieces, true).point);
            cornersOfB.push_back(b[i].evaluate(static_cast<double>(k) / pieces, true).point);
        }
    }
}

// Returns the shortest rotation from one direction to another, which must not be the opposite one.
Trf rotationBetween(const XYZ& from, const XYZ& to) {
    const XYZ axis = vecCross(from, to);
    return vecIsNull(axis) ? Trf() : Trf::rotation(axis, vecAngle(from, to));
}

}    // namespace

Err createSweptBlend(const GCurve& path, const CurveLoop& bottom, const CurveLoop& top, Geometry& solid,
                     int madeByElement, const VtxConnections& connections) {
    const bool canPairCurves = connections.empty() && bottom.numCurves() == top.numCurves();
    if (path.curveType() == CurveType::Line)
        return canPairCurves ? createBlendedSolid(bottom, top, solid, madeByElement)
                             : createConnectedBlend(bottom, top, connections, solid, madeByElement);
    if (path.isTooShort() || !bottom.isValid() || !top.isValid() || bottom.isOpen() || top.isOpen())
        return kSolidBadInput;

    // A coordinate system follows the path without twisting. In it, one profile changes steadily into the other.
    std::vector<double> params = path.tessParams();
    params.insert(params.begin(), path.getEndParam(0));
    params.push_back(path.getEndParam(1));
    const XYZ start = path.getEnd(0);
    std::vector<Trf> frames{Trf::translation(start)};
    for (std::size_t k = 1; k < params.size(); ++k) {
        const auto tangentAt = [&](double t) { return path.evaluate(t).tangent; };
        Trf frame = Trf::concatTrf(rotationBetween(tangentAt(params[k - 1]), tangentAt(params[k])), frames.back());
        frame.origin = path.pointAt(params[k]);
        frames.push_back(frame);
    }
    Trf toEndFrame = frames.back();
    if (toEndFrame.invert()) return kSolidFailed;

    // Both profiles are compared at the start of the path.
    CurveLoop topAtStart = top;
    if (Err err = topAtStart.transform(Trf::concatTrf(Trf::translation(start), toEndFrame))) return err;
    CurveLoop bottomLoop = splitForEdges(bottom), topLoop = splitForEdges(topAtStart);
    std::vector<XYZ> bottomCorners, topCorners;
    if (connections.empty() && bottomLoop.numCurves() == topLoop.numCurves()) {
        for (CurveLoop* loop : {&bottomLoop, &topLoop})
            if (!loop->isCCW(path.evaluate(0, true).tangent)) loop->flip();
        divideEqually(bottomLoop, topLoop, bottomCorners, topCorners);
    } else if (Err err = matchCorners(bottom, topAtStart, connections, bottomCorners, topCorners)) {
        return err;
    }

    SkinPlan plan;
    const double length = path.approxLength();
    for (std::size_t k = 0; k < params.size(); ++k) {
        const double fraction = path.lengthBetween(params[0], params[k]) / length;
        std::vector<XYZ> corners;
        for (std::size_t i = 0; i < bottomCorners.size(); ++i)
            corners.push_back(
                frames[k].point((bottomCorners[i] - start) * (1 - fraction) + (topCorners[i] - start) * fraction));
        plan.stations.push_back({CurveLoop::polygon(corners)});
    }
    plan.legs.resize(params.size() - 1);
    return makeSkin(plan, solid, madeByElement) ? kSolidFailed : kSolidOk;
}
