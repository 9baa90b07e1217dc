#include "module/common/Faces.h"

#include "module/common/GeometricEntities.h"
#include "module/toolkit/EntityCache.h"

IFCAnyHandle IFCPointHandleCache::find(const XYZ& point) {
    const IFCAnyHandle* known = points_.find(point);
    return known && existsInModel(*known) ? *known : IFCAnyHandle();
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

static IFCAnyHandle createLoop(IFCFileOwner& file, IFCPointHandleCache* cache, const Arr<XYZ>& points) {
    Arr<XYZ> corners;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (!isXYZEqual(points[i], points[(i + 1) % points.size()])) corners.push_back(points[i]);
    }
    if (corners.size() < 3) return {};

    Arr<IFCAnyHandle> polygon;
    for (const XYZ& corner : corners) polygon.push_back(findOrCreatePoint(file, cache, corner));
    return file.createPolyLoop(polygon);
}

IFCAnyHandle createFaceFromPointLoops(IFCFileOwner& file, IFCPointHandleCache* cache, const Arr<XYZ>& outer,
                                      const Arr<Arr<XYZ>>& inners) {
    const IFCAnyHandle outline = createLoop(file, cache, outer);
    if (!outline.hasValue()) return {};
    crs::Set<IFCAnyHandle> bounds{file.createFaceOuterBound(outline, EDMBoolean(true))};
    for (const Arr<XYZ>& inner : inners) {
        const IFCAnyHandle hole = createLoop(file, cache, inner);
        if (hole.hasValue()) bounds.insert(file.createFaceBound(hole, EDMBoolean(true)));
    }
    return file.createFace(bounds);
}
