#include "module/export/geometry/Faces.h"

#include <algorithm>

#include "module/common/GeometricEntities.h"
#include "module/toolkit/EntityCache.h"

IFCAnyHandle IFCPointHandleCache::find(const XYZ& point) {
    for (PointMap<IFCAnyHandle>* const points : {&results_, &points_}) {
        const IFCAnyHandle* const known = points->find(point);
        if (!known || !existsInModel(*known)) continue;
        if (points != &results_) results_.set(point, *known);
        return *known;
    }
    return {};
}

void IFCPointHandleCache::add(const IFCAnyHandle& point) {
    if (point.hasValue()) points_.set(getCartesianPointXYZ(point), point);
}

static IFCAnyHandle findOrCreatePoint(IFCFileOwner& file, IFCPointHandleCache* cache, const XYZ& point) {
    if (!cache) return createCartesianPoint3D(file, point);
    IFCAnyHandle handle = cache->find(point);
    if (handle.hasValue()) return handle;
    handle = createCartesianPoint3D(file, point);
    cache->add(handle);
    return handle;
}

// Removes repeated values from a closed ring. Each value is compared with the last one that stays: on a fine curve,
// every point is close to the next.
template <class Value, class Equal>
static void dropRepeated(std::vector<Value>& ring, const Equal& equal) {
    ring.erase(std::unique(ring.begin(), ring.end(), equal), ring.end());
    while (ring.size() > 1 && equal(ring.back(), ring.front())) ring.pop_back();
}

// Creates an IfcPolyLoop without repeated corners. If there is a cache, it decides which corners coincide: if each face
// decided by itself, adjacent ones could drop different points of a fine curve between them.
static IFCAnyHandle createLoop(IFCFileOwner& file, IFCPointHandleCache* cache, std::vector<XYZ> corners) {
    if (!cache) dropRepeated(corners, isXYZEqual);
    if (corners.size() < 3) return {};
    std::vector<IFCAnyHandle> polygon;
    for (const XYZ& corner : corners) polygon.push_back(findOrCreatePoint(file, cache, corner));
    dropRepeated(polygon, std::equal_to<>());
    return polygon.size() < 3 ? IFCAnyHandle() : file.createPolyLoop(polygon);
}

IFCAnyHandle createFaceFromPointLoops(IFCFileOwner& file, IFCPointHandleCache* cache,
                                      const std::vector<XYZ>& outerPolygon,
                                      const std::vector<std::vector<XYZ>>& innerPolygons) {
    const IFCAnyHandle outline = createLoop(file, cache, outerPolygon);
    if (!outline.hasValue()) return {};
    std::set<IFCAnyHandle> bounds{file.createFaceOuterBound(outline, EDMBoolean(true))};
    for (const std::vector<XYZ>& innerPolygon : innerPolygons) {
        const IFCAnyHandle hole = createLoop(file, cache, innerPolygon);
        if (hole.hasValue()) bounds.insert(file.createFaceBound(hole, EDMBoolean(true)));
    }
    return file.createFace(bounds);
}
