#include "module/import/creation/families/ShapeKeys.h"

#include <algorithm>
#include <set>

#include "host/geometry/solids/GPolyMesh.h"

// Returns a key of the outline: the number of its straight sides, and its points. These start at the smallest one,
// since equal outlines may begin at different points in a file.
static FamilyKey getKeyOf(const CurveLoop& outline) {
    std::vector<FamilyKey::Point> points;
    for (const XYZ& point : outline.tessellate()) points.push_back(FamilyKey::snap(point));
    std::ranges::rotate(points, std::ranges::min_element(points));
    FamilyKey key;
    key.add(std::ranges::count(outline, CurveType::Line, &GCurve::curveType));
    key.addAll(points);
    return key;
}

static void addExtrusionTo(FamilyKey& key, const IFCExtrusion& extrusion, bool canStretch) {
    key.add(static_cast<int>(extrusion.cutKind));
    if (!canStretch) key.add(extrusion.getPath());
    std::multiset<FamilyKey> outlines;
    for (const CurveLoop& loop : extrusion.loops) outlines.insert(getKeyOf(loop));
    key.addAll(outlines);
}

void addSolidsTo(FamilyKey& key, const IFCImportManyExtrusionData& solids, bool canStretch) {
    for (const IFCImportExtrusionData& solid : solids.getAllExtrusions()) {
        key.add(solid.getMatId());
        addExtrusionTo(key, solid.getBody(), canStretch);
        key.add(solid.getNumExtrusions());
        for (const IFCExtrusion& cut : solid.getCuts()) addExtrusionTo(key, cut, canStretch);
    }
}

void addDrawingsTo(FamilyKey& key, std::span<const ProductDrawing> drawings) {
    for (const ProductDrawing& drawing : drawings) {
        key.name += AString::format(" %s", drawing.identifier);
        key.add(drawing.graphics.numSubNodes());
        addGraphicsTo(key, drawing.graphics);
    }
}

void addGraphicsTo(FamilyKey& key, const GGroup& graphics) {
    forEachNode(graphics, [&](const GNode& node, const Trf& trf) {
        if (const auto* curve = dynamic_cast<const GCurve*>(&node)) {
            key.add(curve->getGStyleId());
            for (const XYZ& point : curve->evaluateTessPnts()) key.add(trf.point(point));
        }
        if (const auto* mesh = dynamic_cast<const GPolyMesh*>(&node)) {
            key.add(mesh->getMaterialId());
            for (const XYZ& point : mesh->getFacetedTopology().points) key.add(trf.point(point));
        }
        const auto* solid = dynamic_cast<const Geometry*>(&node);
        if (!solid) return;
        key.add(solid->faces().size());
        for (const Face& face : solid->faces()) key.add(face.getMaterialId());
        key.addAll(solid->points());
    });
}
