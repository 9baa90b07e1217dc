#include "module/export/geometry/Profiles.h"

#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "host/base/Numbers.h"
#include "module/common/CurveLoopShapes.h"
#include "module/common/GeometricEntities.h"

static bool hasSteeperYAxis(const Plane& plane) {
    if (almostEqual(std::abs(plane.getNorm().z), 1)) return false;
    return std::abs(plane.getYVec().z) > std::abs(plane.getXVec().z);
}

// Returns the position and size of a rectangle, or false for anything else. The width is the side that the loop starts
// with, or the other one if the plane's y axis is steeper than its x axis.
static bool getRectangleFromCurveLoop(ExportSession& session, std::span<const CurveLoop> flatLoops, const Plane& plane,
                                      IFCAnyHandle& position, IFCMeasureValue& xDim, IFCMeasureValue& yDim) {
    std::array<int, 4> lineIndices;    // of the lines that end in corners
    if (!isRectangularCurveLoop(flatLoops, lineIndices)) return false;
    const auto corner = [&](int i) { return flatLoops[0][lineIndices[i]].getEnd(1); };
    const XYZ center = (corner(3) + corner(1)) / 2;
    XYZ across = corner(0) - corner(3), up = corner(2) - corner(3);
    if (hasSteeperYAxis(plane)) std::swap(across, up);
    double width = 0, height = 0;
    if (vecUnit(across, &width) || vecUnit(up, &height)) return false;

    IFCFileOwner& file = session.getFileOwner();
    const double scale = session.getLinearScale();
    position = file.createAxis2Placement2D(createCartesianPoint2D(file, {center.x * scale, center.y * scale}),
                                           createSnappedDirection(file, {across.x, across.y}));
    xDim = IFCMeasureValue::create(roundMeasure(width * scale));
    yDim = IFCMeasureValue::create(roundMeasure(height * scale));
    return true;
}

static IFCAnyHandle createArbitraryProfile(ExportSession& session, std::span<CurveLoop> flatLoops, ArcForm arcForm) {
    for (CurveLoop& loop : flatLoops)
        if (loop.isCCW({0, 0, 1}) != (&loop == &flatLoops[0])) loop.flip();
    IFCFileOwner& file = session.getFileOwner();
    const IFCAnyHandle outer = createCurveFromFlatLoop(session, flatLoops[0], arcForm);
    if (!outer.hasValue()) return {};
    std::set<IFCAnyHandle> holes;
    for (const CurveLoop& loop : flatLoops.subspan(1)) {
        const IFCAnyHandle hole = createCurveFromFlatLoop(session, loop, arcForm);
        if (hole.hasValue()) holes.insert(hole);
    }
    if (holes.empty()) return file.createArbitraryClosedProfileDef(IFCProfileType::Area, {}, outer);
    return file.createArbitraryProfileDefWithVoids(IFCProfileType::Area, {}, outer, holes);
}

IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flatLoops, const Plane& plane,
                           ArcForm arcForm) {
    IFCFileOwner& file = session.getFileOwner();
    IFCAnyHandle position;
    IFCMeasureValue width, height, radius;
    if (getRectangleFromCurveLoop(session, flatLoops, plane, position, width, height))
        return file.createRectangleProfileDef(IFCProfileType::Area, {}, position, width, height);
    if (getCircleFromCurveLoop(file, session.getLinearScale(), Plane(), flatLoops, &position, &radius))
        return file.createCircleProfileDef(IFCProfileType::Area, {}, position, radius);
    return createArbitraryProfile(session, flatLoops, arcForm);
}
