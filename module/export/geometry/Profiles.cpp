#include "module/export/geometry/Profiles.h"

#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "host/base/Numbers.h"
#include "module/common/CurveLoopShapes.h"
#include "module/common/GeometricEntities.h"

// Whether the y axis of the plane is the one that rises.
static bool isUpright(const Plane& plane) {
    if (almostEqual(std::abs(plane.getNorm().z), 1)) return false;
    return std::abs(plane.getYVec().z) > std::abs(plane.getXVec().z);
}

// The width is the side that the loop starts with, or the other one where the y axis of the plane rises. Empty for anything but one rectangle.
static IFCAnyHandle createRectangleProfile(ExportSession& session, std::span<const CurveLoop> flat, const Plane& plane) {
    std::array<int, 4> lines;    // each ends in a corner
    if (!isRectangularCurveLoop(flat, lines)) return {};
    const auto corner = [&](int i) { return flat[0][lines[i]].getEnd(1); };
    const XYZ center = (corner(3) + corner(1)) / 2;
    XYZ across = corner(0) - corner(3), up = corner(2) - corner(3);
    if (isUpright(plane)) std::swap(across, up);
    double width = 0, height = 0;
    if (vecUnit(across, &width) || vecUnit(up, &height)) return {};

    IFCFileOwner& file = session.getFileOwner();
    const double scale = session.getLinearScale();
    const IFCAnyHandle position = file.createAxis2Placement2D(createCartesianPoint2D(file, {center.x * scale, center.y * scale}),
                                                              createSnappedDirection(file, {across.x, across.y}));
    return file.createRectangleProfileDef(IFCProfileType::Area, {}, position, IFCMeasureValue::create(roundMeasure(width * scale)),
                                          IFCMeasureValue::create(roundMeasure(height * scale)));
}

static IFCAnyHandle createArbitraryProfile(ExportSession& session, std::span<CurveLoop> flat, ArcForm arcs) {
    for (CurveLoop& loop : flat)
        if (loop.isCCW({0, 0, 1}) != (&loop == &flat[0])) loop.flip();
    IFCFileOwner& file = session.getFileOwner();
    const IFCAnyHandle outer = createCurveFromFlatLoop(session, flat[0], arcs);
    if (!outer.hasValue()) return {};
    std::set<IFCAnyHandle> holes;
    for (const CurveLoop& loop : flat.subspan(1)) {
        const IFCAnyHandle hole = createCurveFromFlatLoop(session, loop, arcs);
        if (hole.hasValue()) holes.insert(hole);
    }
    if (holes.empty()) return file.createArbitraryClosedProfileDef(IFCProfileType::Area, {}, outer);
    return file.createArbitraryProfileDefWithVoids(IFCProfileType::Area, {}, outer, holes);
}

IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flat, const Plane& plane, ArcForm arcs) {
    if (const IFCAnyHandle rectangle = createRectangleProfile(session, flat, plane); rectangle.hasValue()) return rectangle;
    IFCAnyHandle position;
    IFCMeasureValue radius;
    if (getCircleFromCurveLoop(session.getFileOwner(), session.getLinearScale(), Plane(), flat, &position, &radius))
        return session.getFileOwner().createCircleProfileDef(IFCProfileType::Area, {}, position, radius);
    return createArbitraryProfile(session, flat, arcs);
}
