// Solids that a lathe makes: a profile turned about an axis in its plane.
#include <algorithm>

#include "host/geometry/solids/Profile.h"
#include "host/geometry/solids/Skin.h"
#include "host/geometry/solids/Solids.h"

Err createRevolvedSolid(const XYZ& origin, const XYZ& axis, std::span<const CurveLoop> loops, double startAngle, double endAngle,
                        Geometry& solid, int madeBy) {
    XYZ along = axis;
    Plane plane;
    if (endAngle < startAngle) std::swap(startAngle, endAngle);
    const double angle = std::min(endAngle - startAngle, 2 * kPi);
    if (!vecIsFinite(origin) || vecUnit(along) || loops.empty() || loops[0].getPlane(plane) || !(angle > kTolerance) || !std::isfinite(startAngle))
        return kSolidBadInput;
    if (std::abs(vecDot(along, plane.getNorm())) > kVertexTolerance || distPointToPlane(origin, plane) > kVertexTolerance) return kSolidBadInput;

    // The profile may touch the axis but not reach over it. Ahead is where its points start to.
    XYZ out = vecCross(along, plane.getNorm());
    if (vecDot(loops[0].getBBox().getCenter() - origin, out) < 0) out = -out;
    const XYZ ahead = vecCross(along, out);
    std::vector<CurveLoop> profile;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen()) return kSolidBadInput;
        for (const XYZ& p : loop.tessellate())
            if (!(vecDot(p - origin, out) >= -kVertexTolerance) || distPointToPlane(p, plane) > kVertexTolerance) return kSolidBadInput;
        profile.push_back(makeReadyForEdges(loop));
        if (profile.back().isCCW(ahead) != (profile.size() == 1)) profile.back().flip();
    }
    // Pappus: the area times the way of its middle.
    const ProfileMiddle middle = findProfileMiddle(profile, ahead);
    SkinPlan plan;
    plan.volume = middle.area * angle * vecDot(middle.centroid - origin, out);
    if (!(plan.volume > 0)) return kSolidBadInput;

    const bool isFull = angle > 2 * kPi - kTolerance;
    const auto addStation = [&](double turn) {
        Trf trf = Trf::rotation(along, turn);
        trf.origin = origin - trf.vector(origin);
        plan.stations.push_back(profile);
        for (CurveLoop& loop : plan.stations.back()) loop.place(trf);
    };
    addStation(startAngle);
    addStation(startAngle + (isFull ? kPi : angle));
    // All the way round in halves: a face that closes in itself would meet itself at an edge.
    plan.legs.assign(isFull ? 2 : 1, {isFull ? kPi : angle, origin, along});
    return makeSkin(plan, solid, madeBy) ? kSolidFailed : kSolidOk;
}
