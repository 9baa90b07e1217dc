// Walls that are attached to roofs and floors. A slab cuts off what would extend beyond it. If slabs cover only a part
// of a wall, it keeps its height beside them. If they cover all of it, the wall is also extended to meet them, unless
// it has an elevation sketch.
#include <algorithm>
#include <cmath>

#include "host/document/model/DesignOptions.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "host/geometry/polygons/Polygon2d.h"

Err VWall::attachTo(ElementId slab, bool isAbove) {
    if (!getDocument() || !getDocument()->getElementAs<Slab>(slab)) return 1;
    detachFrom(slab);
    addCutter(slab);
    change();
    attachedSlabIds_[isAbove].push_back(slab);
    return 0;
}

void VWall::detachFrom(ElementId slab) {
    removeCutter(slab);
    for (std::vector<ElementId>& slabs : attachedSlabIds_) std::erase(slabs, slab);
}

namespace {

Polygon2d toPolygon(const CurveLoop& loop) {
    Polygon2d polygon;
    for (const XYZ& p : loop.tessellate()) polygon.push_back({p.x, p.y});
    return polygon;
}

struct SlabArea {
    Polygon2d outline;
    Plane plane;

    bool contains(UV p) const { return locatePoint(outline, p) != PointInPolygon::Outside; }
    double heightAt(UV p) const {
        const XYZ &normal = plane.getNorm(), &origin = plane.getOrigin();
        return origin.z - (normal.x * (p.u - origin.x) + normal.y * (p.v - origin.y)) / normal.z;
    }
};

UV getPointBetween(UV a, UV b, double fraction) { return {a.u + (b.u - a.u) * fraction, a.v + (b.v - a.v) * fraction}; }

// Divides a side of the wall where the nearest slab may change: at the edges of slabs, and where the planes of two
// slabs intersect. Returns the ends of the pieces in order, as fractions of the side.
std::vector<double> divideSide(UV start, UV end, const std::vector<SlabArea>& areas) {
    std::vector<double> fractions{0, 1};
    // Adds the point where a value that changes linearly along the side is 0.
    const auto addZero = [&](double atStart, double atEnd) {
        if (atStart * atEnd < 0) fractions.push_back(atStart / (atStart - atEnd));
    };
    for (const SlabArea& area : areas) {
        for (std::size_t i = 0; i < area.outline.size(); ++i) {
            const UV &a = area.outline[i], &b = area.outline[(i + 1) % area.outline.size()];
            addZero(cross(a, b, start), cross(a, b, end));
        }
        for (const SlabArea& other : areas)
            addZero(area.heightAt(start) - other.heightAt(start), area.heightAt(end) - other.heightAt(end));
    }
    std::ranges::sort(fractions);
    return fractions;
}

// Returns the lowest slab at the point or, for slabs below the wall, the highest. Null if there is none.
const SlabArea* findNearestSlab(const std::vector<SlabArea>& areas, UV point, bool isAbove) {
    const SlabArea* nearest = nullptr;
    for (const SlabArea& area : areas)
        if (area.contains(point) && (!nearest || (area.heightAt(point) < nearest->heightAt(point)) == isAbove))
            nearest = &area;
    return nearest;
}

}    // namespace

std::optional<double> VWall::findHeightAtSlabs(bool isAbove) const {
    constexpr double kSmallGap = 0.1;    // feet; roofs may leave such a gap at the ridge
    if (attachedSlabIds_[isAbove].empty() || !getDocument()) return {};
    std::vector<SlabArea> areas;
    for (const ElementId id : attachedSlabIds_[isAbove]) {
        const auto* slab = getDocument()->getElementAs<Slab>(id);
        if (!slab || !coexistsWith(*slab, *this)) continue;
        for (const CurveLoop& loop : slab->getOutlines(!isAbove))
            areas.push_back({toPolygon(loop), slab->getSidePlane(!isAbove)});
    }
    Range heights = kEmptyRange;
    double gap = 0;    // the length of the current stretch without a slab
    const Polygon2d footprint = toPolygon(getFootprint());
    for (std::size_t i = 0; i < footprint.size(); ++i) {
        const UV &start = footprint[i], &end = footprint[(i + 1) % footprint.size()];
        const std::vector<double> fractions = divideSide(start, end, areas);
        for (std::size_t k = 1; k < fractions.size(); ++k) {
            const UV from = getPointBetween(start, end, fractions[k - 1]),
                     to = getPointBetween(start, end, fractions[k]);
            const SlabArea* const slab = findNearestSlab(areas, getPointBetween(from, to, 0.5), isAbove);
            gap = slab ? 0 : gap + std::hypot(to.u - from.u, to.v - from.v);
            if (gap > kSmallGap) return {};
            if (slab) heights.add(slab->heightAt(from)), heights.add(slab->heightAt(to));
        }
    }
    return isAbove ? heights.to : heights.from;
}
