#include "module/common/GeometricEntities.h"

#include <algorithm>

#include "IFCMeasureValue.h"
#include "host/base/Diagnostics.h"
#include "host/base/Numbers.h"
#include "module/common/NamedAttributes.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/PublicCall.h"

namespace {

int decimalsOfCoordinates = 10;    // for metres; 7 for millimetres

void round(std::vector<double>& values, int decimals) {
    for (double& value : values) {
        const double whole = std::round(value);
        value = almostEqual(value, whole) ? whole + 0.0 : roundToDecimals(decimals, value);    // never -0
    }
}

// The shared entities, by their coordinates.
EntityCache<std::vector<double>>& sharedPoints() {
    static EntityCache<std::vector<double>> points;
    return points;
}
EntityCache<std::vector<double>>& sharedDirections() {
    static EntityCache<std::vector<double>> directions;
    return directions;
}

bool is2DOr3D(const std::vector<double>& numbers) { return numbers.size() == 2 || numbers.size() == 3; }

bool isOrigin(const std::vector<double>& coordinates) {
    return is2DOr3D(coordinates) && std::ranges::count(coordinates, 0.0) == std::ssize(coordinates);
}

bool isAlongAxis(const std::vector<double>& ratios) {
    const auto isOne = [](double ratio) { return std::abs(ratio) == 1; };
    return is2DOr3D(ratios) && std::ranges::count(ratios, 0.0) + 1 == std::ssize(ratios) &&
           std::ranges::any_of(ratios, isOne);
}

XYZ toXYZ(const std::vector<double>& values) {
    XYZ result;
    for (std::size_t i = 0; i < std::min<std::size_t>(values.size(), 3); ++i) result[static_cast<int>(i)] = values[i];
    return result;
}

IFCAnyHandle getOrSetDirection(IFCFileOwner& file, std::vector<double> ratios, int axis, bool positive,
                               const IFCAnyHandle& replacement) {
    ratios[axis] = positive ? 1 : -1;
    if (replacement.hasValue()) sharedDirections().set(file, ratios, replacement);
    return sharedDirections().findOrCreate(
        file, ratios, [&] { return file.isTransactionStarted() ? file.createDirection(ratios) : IFCAnyHandle(); });
}

}    // namespace

// --- points and directions -------------------------------------------------------------------------------------------

void setCoordinateRounding(double unitsPerFoot) {
    if (!(unitsPerFoot > 0) || !std::isfinite(unitsPerFoot)) return;
    const double exponent = std::log10(unitsPerFoot / 0.3048);    // 3 for millimetres; feet count as metres
    decimalsOfCoordinates = 10 - static_cast<int>(std::floor(exponent + 0.4));
}

IFCAnyHandle createSnappedCartesianPoint(IFCFileOwner& file, std::vector<double> coordinates) {
    round(coordinates, decimalsOfCoordinates);
    const auto createNew = [&] { return file.createCartesianPoint(coordinates); };
    // Points in space stay separate, or readers would join bodies that touch. Only the origin is shared, because most
    // placements need it. Bodies with a corner there have this point in common.
    const bool isInProfile = coordinates.size() == 2;
    return isInProfile || isOrigin(coordinates) ? sharedPoints().findOrCreate(file, coordinates, createNew)
                                                : createNew();
}

IFCAnyHandle createSnappedDirection(IFCFileOwner& file, std::vector<double> ratios) {
    round(ratios, 14);
    const auto createNew = [&] { return file.createDirection(ratios); };
    return isAlongAxis(ratios) ? sharedDirections().findOrCreate(file, ratios, createNew) : createNew();
}

IFCAnyHandle createCartesianPoint2D(IFCFileOwner& file, const UV& point) {
    return createSnappedCartesianPoint(file, {point.u, point.v});
}

IFCAnyHandle createCartesianPoint3D(IFCFileOwner& file, const XYZ& point) {
    return createSnappedCartesianPoint(file, {point.x, point.y, point.z});
}

IFCAnyHandle createDirection3D(IFCFileOwner& file, const XYZ& direction) {
    return createSnappedDirection(file, {direction.x, direction.y, direction.z});
}

std::vector<IFCAnyHandle> createCartesianPoints2D(IFCFileOwner& file, const std::vector<UV>& points) {
    std::vector<IFCAnyHandle> created;
    created.reserve(points.size() + 1);    // for callers that close the polyline
    for (const UV& point : points) created.push_back(createCartesianPoint2D(file, point));
    return created;
}

IFCAnyHandle getOrSetGlobalOriginHandle(IFCFileOwner& file, int dimension, const IFCAnyHandle& replacement) {
    if (dimension != 2 && dimension != 3) {
        dbgWarn("IFC: invalid global origin size.");
        return {};
    }
    const std::vector<double> origin(static_cast<std::size_t>(dimension));
    if (replacement.hasValue()) sharedPoints().set(file, origin, replacement);
    return sharedPoints().findOrCreate(
        file, origin, [&] { return file.isTransactionStarted() ? file.createCartesianPoint(origin) : IFCAnyHandle(); });
}

IFCAnyHandle getOrSetGlobal3DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement) {
    if (axis >= 0 && axis < 3) return getOrSetDirection(file, {0, 0, 0}, axis, positive, replacement);
    dbgWarn("IFC: invalid global direction.");
    return {};
}

IFCAnyHandle getOrSetGlobal2DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement) {
    if (axis >= 0 && axis < 2) return getOrSetDirection(file, {0, 0}, axis, positive, replacement);
    dbgWarn("IFC: invalid global 2d direction.");
    return {};
}

XYZ getCartesianPointXYZ(const IFCAnyHandle& point) { return toXYZ(getCoordinates(point)); }
XYZ getDirectionXYZ(const IFCAnyHandle& direction) { return toXYZ(getDirectionRatios(direction)); }

// --- placements and curves -------------------------------------------------------------------------------------------

IFCAnyHandle createAxisFromVecs(IFCFileOwner& file, const XYZ* origin, const XYZ* zAxis, const XYZ* xAxis) {
    const IFCAnyHandle location = createCartesianPoint3D(file, origin ? *origin : XYZ());
    // Readers reject a placement whose axes are parallel or have no length.
    const bool hasAxes = zAxis && xAxis && !vecsAreParallel(*zAxis, *xAxis);
    if (!hasAxes && (zAxis || xAxis)) dbgWarn("IFC: Invalid arguments for createAxisFromVecs.");
    if (!hasAxes) return file.createAxis2Placement3D(location, {}, {});

    // These axes are the default, and can be left out. Comparing only their largest components isn't enough: these are
    // still 1 within the tolerance if the far end of a long wall is off by millimetres.
    if (vecAlmostEqual(*zAxis, {0, 0, 1}) && vecAlmostEqual(*xAxis, {1, 0, 0}))
        return file.createAxis2Placement3D(location, {}, {});
    return file.createAxis2Placement3D(location, createDirection3D(file, *zAxis), createDirection3D(file, *xAxis));
}

IFCAnyHandle createPolyline2D(IFCFileOwner& file, const std::vector<UV>& points, PolylineEnds ends) {
    if (points.size() < 2) return {};
    std::vector<IFCAnyHandle> vertices = createCartesianPoints2D(file, points);
    if (ends == PolylineEnds::Closed) vertices.push_back(vertices.front());
    return file.createPolyline(vertices);
}

// --- constructors of IFCFileOwner that take the host's points and transforms -----------------------------------------

IFCAnyHandle IFCFileOwner::createCartesianPoint(const XYZ& point) {
    requireTransaction(isTransactionStarted());    // even if it's the shared origin
    return createCartesianPoint3D(*this, point);
}

IFCAnyHandle IFCFileOwner::createAxis2Placement3D() { return createAxis2Placement3D(XYZ()); }

IFCAnyHandle IFCFileOwner::createAxis2Placement3D(const XYZ& origin) {
    return createAxis2Placement3D(origin, {0, 0, 1}, {1, 0, 0});
}

IFCAnyHandle IFCFileOwner::createAxis2Placement3D(const Trf& transform) {
    return createAxis2Placement3D(transform.origin, transform.z, transform.x);
}

IFCAnyHandle IFCFileOwner::createAxis2Placement3D(const XYZ& origin, const XYZ& zDirection, const XYZ& xDirection) {
    requireTransaction(isTransactionStarted());
    return createAxisFromVecs(*this, &origin, &zDirection, &xDirection);
}

IFCAnyHandle createMappedItem(IFCFileOwner& file, const IFCAnyHandle& representationMap, const Trf& transform) {
    const double scale = vecLength(transform.x);
    IFCAnyHandle axes[3];
    if (!Trf{transform.x, transform.y, transform.z, {}}.isIdentity())
        for (int i = 0; const XYZ& axis : {transform.x, transform.y, transform.z})
            axes[i++] = createDirection3D(file, vecNormalized(axis));
    const IFCAnyHandle mappingTarget = file.createCartesianTransformationOperator3D(
        axes[0], axes[1], createCartesianPoint3D(file, transform.origin),
        IFCMeasureValue::create(almostEqual(scale, 1) ? 1 : scale), axes[2]);
    return file.createMappedItem(representationMap, mappingTarget);
}

IFCAnyHandle createMappedItemWithOffset(IFCFileOwner& file, const IFCAnyHandle& representationMap, const XYZ& origin) {
    return createMappedItem(file, representationMap, Trf::translation(origin));
}

void addItemsToShapeRepresentation(const IFCAnyHandle& representation, const std::set<IFCAnyHandle>& items) {
    std::set<IFCAnyHandle> all = getItems(representation);
    all.insert(items.begin(), items.end());
    representation.set("Items", all);
}
