#include "module/import/shapes/TransformationOperator.h"

#include <optional>

#include "module/common/DirectionSnapping.h"
#include "module/common/GeometricEntities.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/session/ImportDiagnostics.h"

// Returns no value if the axis is unset or has no direction.
static std::optional<XYZ> readAxis(const IFCAnyHandle& transformation, const char* attribute) {
    const IFCAnyHandle direction = transformation.get(attribute);
    XYZ axis = direction.hasValue() ? getDirectionXYZ(direction) : XYZ();
    if (vecUnit(axis)) return {};
    fixImportDirection(axis);
    return axis;
}

static double readScale(const IFCAnyHandle& transformation, const char* attribute, double defaultValue) {
    EDMReal scale;
    transformation.get(attribute, scale);
    return std::abs(scale.value) > kTolerance && std::isfinite(scale.value) ? scale.value : defaultValue;
}

static XYZ readThirdAxis(const IFCAnyHandle& transformation, const std::optional<XYZ>& first,
                         const std::optional<XYZ>& second) {
    constexpr XYZ up(0, 0, 1);
    if (const std::optional<XYZ> third = readAxis(transformation, "Axis3")) return *third;
    XYZ perpendicular = first && second ? vecCross(*first, *second) : up;
    // If the other two axes are horizontal, the third one points up, even if they are mirrored.
    return vecUnit(perpendicular) || vecsAreParallel(perpendicular, up) ? up : perpendicular;
}

Err processIFCCartesianTransformationOperator(const IFCAnyHandle& transformation, IFCImportTrfScope& scope) {
    const bool isPlanar = transformation.isType(IFCEntityType::IfcCartesianTransformationOperator2D);
    if (!isPlanar && !transformation.isType(IFCEntityType::IfcCartesianTransformationOperator3D)) {
        warnUnhandledEntity(transformation);
        return 1;
    }
    const std::optional<XYZ> first = readAxis(transformation, "Axis1"), second = readAxis(transformation, "Axis2");
    const XYZ z = isPlanar ? XYZ(0, 0, 1) : readThirdAxis(transformation, first, second);

    // The second axis decides whether the frame is mirrored, and in 2D it can replace the first.
    XYZ x = vecsAreParallel(z, {1, 0, 0}) ? XYZ(0, 1, 0) : XYZ(1, 0, 0);
    if (second && isPlanar) x = vecCross(*second, z);
    if (first) x = *first;
    x -= z * vecDot(x, z);
    if (Err err = vecUnit(x)) return err;
    XYZ y = vecCross(z, x);
    if (second && vecDot(*second, y) < 0) y = -y;

    XYZ scales;
    scales.x = readScale(transformation, "Scale", 1);
    scales.y = scales.z = scales.x;
    const bool isUneven3D = transformation.isType(IFCEntityType::IfcCartesianTransformationOperator3DnonUniform);
    if (isUneven3D || transformation.isType(IFCEntityType::IfcCartesianTransformationOperator2DnonUniform))
        scales.y = readScale(transformation, "Scale2", scales.x);
    if (isUneven3D) scales.z = readScale(transformation, "Scale3", scales.x);
    if (isPlanar) scales.z = 1;

    const XYZ origin = getCartesianPointXYZ(transformation.get("LocalOrigin"));
    if (!vecIsFinite(origin) || !vecIsFinite(scales)) return 1;
    scope.pushTrf({x * scales.x, y * scales.y, z * scales.z, origin});
    scope.setAxisScales(scales);
    return 0;
}
