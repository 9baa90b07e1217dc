// Solids of revolution: a profile rotated about an axis in its plane.
#include <algorithm>
#include <optional>

#include "host/geometry/solids/Profile.h"
#include "host/geometry/solids/Skin.h"
#include "host/geometry/solids/Solids.h"

// Returns one side of a profile that is symmetrical about the axis, or nothing for other profiles. Half a turn of the
// whole profile makes the same solid as a full turn of one side: a disc makes a ball.
static std::optional<CurveLoop> getOneSide(const CurveLoop& loop, const XYZ& origin, const XYZ& axis,
                                           const XYZ& normal) {
    const XYZ outwards = vecCross(axis, normal);
    const ProfileMeasures wholeMeasures = measureProfile({&loop, 1}, normal);
    if (std::abs(vecDot(wholeMeasures.centroid - origin, outwards)) > kVertexTolerance) return {};
    const BBox box = loop.getBBox();
    const XYZ halfAxis = axis * (vecDist(box.min, box.max) + 1),
              middle = origin + axis * vecDot(wholeMeasures.centroid - origin, axis);
    const GLine axisLine(middle - halfAxis, middle + halfAxis);
    CurveLoop side;
    const auto addLineTo = [&](const XYZ& point) {
        if (side.numCurves() > 0 && vecDist(side.last()->getEnd(1), point) > kVertexTolerance)
            side.append(std::make_unique<GLine>(side.last()->getEnd(1), point));
    };
    for (const GCurve& curve : splitForEdges(loop)) {
        std::vector<double> cuts, onAxis;
        intersectCurves(curve, axisLine, cuts, onAxis);
        cuts.insert(cuts.end(), {0, 1});
        std::ranges::sort(cuts);
        const double start = curve.getEndParam(0), paramRange = curve.getEndParam(1) - start;
        for (std::size_t i = 1; i < cuts.size(); ++i) {
            std::unique_ptr<GCurve> piece = curve.copy();
            piece->boundCurve(start + cuts[i - 1] * paramRange, start + cuts[i] * paramRange);
            if (piece->isTooShort() || vecDot(piece->evaluate(0.5, true).point - origin, outwards) <= 0) continue;
            addLineTo(piece->getEnd(0));
            side.append(std::move(piece));
        }
    }
    if (side.numCurves() == 0) return {};
    addLineTo(side.first()->getEnd(0));
    side.updateCurveLoopOpenStatus();
    const ProfileMeasures sideMeasures = measureProfile({&side, 1}, normal);
    const bool isSymmetrical =
        std::abs(2 * sideMeasures.area - wholeMeasures.area) <= 1e-4 * std::abs(wholeMeasures.area) &&
        std::abs(vecDot(sideMeasures.centroid - wholeMeasures.centroid, axis)) <= kVertexTolerance;
    return isSymmetrical ? std::optional(std::move(side)) : std::nullopt;
}

// Adds the legs of the rotation to `plan`, with a copy of the profile at the ends of each.
static void planRotation(const std::vector<CurveLoop>& profile, const XYZ& origin, const XYZ& axis, double startAngle,
                         double angle, SkinPlan& plan) {
    double currentAngle = startAngle;
    const auto addStation = [&] {
        Trf trf = Trf::rotation(axis, currentAngle);
        trf.origin = origin - trf.vector(origin);
        plan.stations.push_back(profile);
        for (CurveLoop& loop : plan.stations.back()) loop.place(trf);
    };
    // A full turn, or nearly one, is divided into two legs: a face that returns to its start would touch itself there.
    const std::vector<double> legAngles = angle > 6 ? std::vector{kPi, angle - kPi} : std::vector{angle};
    for (const double legAngle : legAngles) {
        addStation();
        plan.legs.push_back({legAngle, origin, axis});
        currentAngle += legAngle;
    }
    if (angle != 2 * kPi) addStation();
}

Err createRevolvedSolid(const XYZ& origin, const XYZ& axis, std::span<const CurveLoop> loops, double startAngle,
                        double endAngle, Geometry& solid, int madeByElement) {
    XYZ unitAxis = axis;
    Plane plane;
    if (endAngle < startAngle) std::swap(startAngle, endAngle);
    double angle = std::min(endAngle - startAngle, 2 * kPi);
    if (!vecIsFinite(origin) || vecUnit(unitAxis) || loops.empty() || loops[0].getPlane(plane) ||
        !(angle > kTolerance) || !std::isfinite(startAngle))
        return kSolidBadInput;
    if (std::abs(vecDot(unitAxis, plane.getNorm())) > kVertexTolerance ||
        distPointToPlane(origin, plane) > kVertexTolerance)
        return kSolidBadInput;

    if (loops.size() == 1 && loops[0].isValid() && !loops[0].isOpen() && std::abs(angle - kPi) <= kVertexTolerance)
        if (const std::optional<CurveLoop> side = getOneSide(loops[0], origin, unitAxis, plane.getNorm()))
            return createRevolvedSolid(origin, unitAxis, {&*side, 1}, startAngle, startAngle + 2 * kPi, solid,
                                       madeByElement);

    // The profile may touch the axis, but not cross it. `ahead` is the direction in which its points start to move.
    XYZ outwards = vecCross(unitAxis, plane.getNorm());
    if (vecDot(loops[0].getBBox().getCenter() - origin, outwards) < 0) outwards = -outwards;
    const XYZ ahead = vecCross(unitAxis, outwards);
    std::vector<CurveLoop> profile;
    double radius = 0;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen()) return kSolidBadInput;
        for (const XYZ& p : loop.tessellate()) {
            const double distance = vecDot(p - origin, outwards);
            if (!(distance >= -kVertexTolerance) || distPointToPlane(p, plane) > kVertexTolerance)
                return kSolidBadInput;
            radius = std::max(radius, distance);
        }
        profile.push_back(splitForEdges(loop));
        if (profile.back().isCCW(ahead) != (profile.size() == 1)) profile.back().flip();
    }
    if ((2 * kPi - angle) * radius <= kVertexTolerance) angle = 2 * kPi;    // files round the angle
    // By Pappus's theorem, the volume is the area times the length of its centroid's path.
    const ProfileMeasures measures = measureProfile(profile, ahead);
    SkinPlan plan;
    plan.volume = measures.area * angle * vecDot(measures.centroid - origin, outwards);
    if (!(plan.volume > 0)) return kSolidBadInput;
    planRotation(profile, origin, unitAxis, startAngle, angle, plan);
    return makeSkin(plan, solid, madeByElement) ? kSolidFailed : kSolidOk;
}
