#include "module/import/shapes/curves/Points.h"

#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"

static Err toXYZ(const IFCAnyHandle& entity, const std::vector<double>& numbers, XYZ& out) {
    if (!entity.hasValue()) {
        dbgWarn("IFC: Handle has no value.");
        return 1;
    }
    if (numbers.size() != 2 && numbers.size() != 3) {
        dbgWarn("IFC: %s #%d can only have dimensionality 2 or 3, not %d", entity.getTypeName(), entity.stepId(),
                static_cast<int>(numbers.size()));
        return 1;
    }
    out = {numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : 0};
    return 0;
}

Err processIFCCartesianPoint(const IFCAnyHandle& point, const ItfImportInfo& info, XYZ& out) {
    if (!point.isType(IFCEntityType::IfcCartesianPoint)) {
        warnUnhandledEntity(point);
        return 1;
    }
    XYZ inFile;
    if (Err err = toXYZ(point, getCoordinates(point), inFile)) return err;
    const XYZ placed = info.transformPointIfNecessary(inFile);
    if (!vecIsFinite(placed)) {
        dbgWarn("IFC: The coordinates of IfcCartesianPoint #%d are too large.", point.stepId());
        return 1;
    }
    out = placed;
    return 0;
}

Err readCartesianPoints(const std::vector<IFCAnyHandle>& points, const ItfImportInfo& info, std::vector<XYZ>& out) {
    std::vector<XYZ> placed(points.size());
    for (std::size_t i = 0; i < points.size(); ++i)
        if (Err err = processIFCCartesianPoint(points[i], info, placed[i])) return err;
    out = std::move(placed);
    return 0;
}

Err processIFCDirection(const IFCAnyHandle& direction, const ItfImportInfo& info, XYZ& out) {
    XYZ unit;
    if (Err err = toXYZ(direction, getDirectionRatios(direction), unit)) return err;
    if (Err err = vecUnit(unit)) return err;
    unit = info.transformVectorIfNecessary(unit);
    if (Err err = vecUnit(unit)) return err;
    out = unit;
    return 0;
}

Err processIFCVector(const IFCAnyHandle& vector, const ItfImportInfo& info, XYZ& out) {
    return processIFCVector(vector.get("Orientation"), vector.getReal("Magnitude"), info, out);
}

Err processIFCVector(const IFCAnyHandle& direction, double length, const ItfImportInfo& info, XYZ& out) {
    XYZ unit;
    if (Err err = toXYZ(direction, getDirectionRatios(direction), unit)) return err;
    if (Err err = vecUnit(unit)) return err;
    const XYZ placed = toFeet(info, unit * length);
    if (!vecIsFinite(placed)) return 1;
    out = placed;
    return 0;
}
