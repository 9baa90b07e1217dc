#include "module/export/geometry/ElementShape.h"

#include "host/base/Diagnostics.h"
#include "host/geometry/solids/Solids.h"

double ElementShape::getVolume() const {
    double volume = 0;
    for (const std::unique_ptr<Geometry>& solid : solids) volume += solid->getVolume();
    for (const GPolyMesh& mesh : meshes) volume += mesh.getVolume();
    for (const auto& [shape, placements] : repeated)
        for (const Trf& placement : placements) volume += shape.getVolume() * std::abs(placement.determinant());
    return volume;
}

static std::vector<std::unique_ptr<Geometry>> getPieces(const Geometry& solid) {
    if (!solid.isGeometryOpen()) return splitVolumes(solid);
    std::vector<std::unique_ptr<Geometry>> unsplit;
    unsplit.push_back(solid.copy());
    return unsplit;
}

static void addPieces(const Geometry& solid, const Trf& trf, ElementShape& shape) {
    for (std::unique_ptr<Geometry>& piece : getPieces(solid))
        if (trf.isIdentity(kTolerance) || piece->transform(trf) == 0) shape.solids.push_back(std::move(piece));
}

static void addMesh(GPolyMesh mesh, const Trf& trf, ElementShape& shape) {
    FacetedTopology& facets = mesh.getFacetedTopologyForWrite();
    if (facets.triangles.empty()) return;
    for (XYZ& point : facets.points) point = trf.point(point);
    if (trf.determinant() < 0)
        for (Triangle& triangle : facets.triangles) std::swap(triangle[1], triangle[2]);
    shape.meshes.push_back(std::move(mesh));
}

ElementShape getSolidsAndMeshesFromGRep(const GNode& graphics, const Exporter& exporter, const Trf& trf) {
    ElementShape shape;
    const auto add = [&](const GNode& node, const Trf& toRoot) {
        const Trf placement = Trf::concatTrf(trf, toRoot);
        switch (node.getGNodeType()) {
            case GNodeType::BRep: return addPieces(static_cast<const Geometry&>(node), placement, shape);
            case GNodeType::Face: return addPieces(static_cast<const Geometry&>(*node.copyNode()), placement, shape);
            case GNodeType::PolyMesh: return addMesh(static_cast<const GPolyMesh&>(node), placement, shape);
            default: return;
        }
    };
    forEachNode(graphics, add, exporter.filterTestData);
    return shape;
}

// --- repeated shapes -------------------------------------------------------------------------------------------------

namespace {

// Divides graphics into symbols that have several instances, and everything else.
class RepeatedShapeCollector {
public:
    RepeatedShapeCollector(const GNode& graphics, const Exporter& exporter, const Trf& trf) : exporter_(exporter) {
        countInstances(graphics);
        if (std::ranges::any_of(instanceCounts_, [](const auto& symbolAndCount) { return symbolAndCount.second > 1; }))
            separateRepeated(graphics, trf);
    }

    std::vector<RepeatedShape> takeShapes() {
        std::vector<RepeatedShape> shapes;
        for (auto& [symbol, placements] : repeatedSymbols_)
            add(getShapeWithRepeatedParts(*symbol, exporter_), std::move(placements), shapes);
        if (!shapes.empty()) add(getSolidsAndMeshesFromGRep(otherGraphics_, exporter_), {Trf()}, shapes);
        return shapes;
    }

private:
    static void add(ElementShape shape, std::vector<Trf> placements, std::vector<RepeatedShape>& shapes) {
        if (!shape.isEmpty()) shapes.push_back({std::move(shape), std::move(placements)});
    }

    // Returns the node as a group, or null if it is hidden or isn't a group.
    const GGroup* asVisibleGroup(const GNode& node) const {
        const auto* const filter = dynamic_cast<const GFilter*>(&node);
        return filter && !filter->isGoodView(exporter_.filterTestData) ? nullptr : dynamic_cast<const GGroup*>(&node);
    }

    // Counts instances, and visits each symbol once.
    void countInstances(const GNode& node) {
        if (const GGroup* const group = asVisibleGroup(node))
            for (int i = 0; i < group->numSubNodes(); ++i) countInstances(*group->getSubNode(i));
        const auto* const instance = dynamic_cast<const GInstance*>(&node);
        const GRep* const symbol = instance ? instance->getSymbolGRep() : nullptr;
        if (symbol && ++instanceCounts_[symbol] == 1) countInstances(*symbol);
    }

    void separateRepeated(const GNode& node, const Trf& trf) {
        if (const GGroup* const group = asVisibleGroup(node)) {
            for (int i = 0; i < group->numSubNodes(); ++i) separateRepeated(*group->getSubNode(i), trf);
        } else if (const auto* const instance = dynamic_cast<const GInstance*>(&node)) {
            const GRep* const symbol = instance->getSymbolGRep();
            const Trf placement = Trf::concatTrf(trf, instance->getTrf());
            if (symbol && instanceCounts_[symbol] > 1 && placement.isConformal())
                getOrAddPlacements(*symbol).push_back(placement);
            else if (symbol) separateRepeated(*symbol, placement);
        } else if (!dynamic_cast<const GFilter*>(&node)) {
            auto rep = std::make_shared<GRep>();
            rep->attachSubNode(node.copyNode());
            otherGraphics_.attachSubNode(std::make_unique<GInstance>(std::move(rep), trf));
        }
    }

    // Keeps the order in which symbols are found, so that a document is always exported in the same way.
    std::vector<Trf>& getOrAddPlacements(const GRep& symbol) {
        const auto [entry, isNew] = repeatedIndices_.try_emplace(&symbol, repeatedSymbols_.size());
        if (isNew) repeatedSymbols_.push_back({&symbol, {}});
        return repeatedSymbols_[entry->second].second;
    }

    const Exporter& exporter_;
    std::unordered_map<const GRep*, int> instanceCounts_;
    std::unordered_map<const GRep*, std::size_t> repeatedIndices_;
    std::vector<std::pair<const GRep*, std::vector<Trf>>> repeatedSymbols_;
    GRep otherGraphics_;
};

}    // namespace

ElementShape getShapeWithRepeatedParts(const GNode& graphics, const Exporter& exporter, const Trf& trf) {
    constexpr int kMaxUnsharedParts = 1000;
    int numParts = 0;
    forEachNode(
        graphics, [&](const GNode&, const Trf&) { ++numParts; }, exporter.filterTestData);
    ElementShape shape;
    if (numParts > kMaxUnsharedParts) shape.repeated = RepeatedShapeCollector(graphics, exporter, trf).takeShapes();
    if (shape.isEmpty()) return getSolidsAndMeshesFromGRep(graphics, exporter, trf);
    return shape;
}

Err clipToRange(Geometry& solid, const IFCRange& heights) {
    const double bottom = heights.getStart(), top = heights.getEnd();
    BBox box;
    if (solid.computeBBoxes(box) || box.max.z < bottom + kVertexTolerance || box.min.z > top - kVertexTolerance) {
        solid = {};
        return 0;
    }
    const Err err = box.max.z > top + kVertexTolerance ? clipByPlane(solid, Plane({0, 0, 1}, {0, 0, top})) : 0;
    return err || box.min.z >= bottom - kVertexTolerance ? err : clipByPlane(solid, Plane({0, 0, -1}, {0, 0, bottom}));
}

Err clipToRange(ElementShape& shape, const IFCRange& heights) {
    Err result = shape.meshes.empty() ? 0 : 1;
    for (std::unique_ptr<Geometry>& solid : std::exchange(shape.solids, {})) {
        Geometry cut(*solid);
        if (Err err = clipToRange(cut, heights)) {
            dbgWarn("IFC: A solid couldn't be clipped to its storey, and was left whole.");
            shape.solids.push_back(std::move(solid));
            result = err;
        } else if (!cut.isEmpty()) {
            addPieces(cut, {}, shape);
        }
    }
    return result;
}
