#include "module/import/shapes/styles/GNodeStyles.h"

#include "host/document/display/SharedGRep.h"
#include "host/geometry/solids/GPolyMesh.h"

static void setGStyleIfNone(auto& part, ElementId gStyle) {
    if (gStyle.isValid() && !part.getGStyleId().isValid()) part.setGStyleId(gStyle);
}

static void setMaterialIfNone(auto& part, ElementId material) {
    if (material.isValid() && !part.getMaterialId().isValid()) part.setMaterialId(material);
}

namespace {

// Applies a change to a node or, for a group, to all nodes in it. Instances in the group get a changed copy of their
// shared graphics.
class Painter {
public:
    using Paint = std::function<void(GNode&)>;
    Painter(PaintedSymbols& symbols, Paint paint) : symbols_(symbols), paintNode_(std::move(paint)) {}

    void paint(GNode& node) {
        auto* const group = dynamic_cast<GGroup*>(&node);
        if (!group) return paintNode_(node);
        for (std::unique_ptr<GNode>& part : group->detachSubNodesInOrder()) {
            const auto* const instance = dynamic_cast<const GInstance*>(part.get());
            if (instance && instance->getSymbolGRep()) part = paintInstance(*instance);
            else paint(*part);
            group->attachSubNode(std::move(part));
        }
    }

private:
    std::unique_ptr<GNode> paintInstance(const GInstance& instance) {
        PaintedSymbol& symbol = symbols_[instance.getSymbolGRep()];
        if (!symbol.painted) {
            symbol.original = instance.copyNode();
            auto painted = std::make_unique<GRep>(*instance.getSymbolGRep());
            paint(*painted);
            symbol.painted = SharedGRep(std::move(painted)).share();
        }
        return std::make_unique<GInstance>(symbol.painted, instance.getTrf());
    }

    PaintedSymbols& symbols_;
    const Paint paintNode_;
};

}    // namespace

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material, PaintedSymbols& symbols) {
    Painter(symbols, [&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part)) {
            for (Face& face : solid->faces()) setMaterialIfNone(face, material), setGStyleIfNone(face, gStyle);
            for (Edge& edge : solid->edges()) setGStyleIfNone(edge, gStyle);
            return;
        }
        if (auto* mesh = dynamic_cast<GPolyMesh*>(&part)) setMaterialIfNone(*mesh, material);
        setGStyleIfNone(part, gStyle);
    }).paint(node);
}

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material) {
    PaintedSymbols symbols;
    setGStyleAndMatIdForGNode(node, gStyle, material, symbols);
}

void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& choose) {
    PaintedSymbols symbols;
    Painter(symbols, [&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part))
            for (Face& face : solid->faces()) face.setMaterialId(choose(face.getMaterialId()));
        else if (auto* mesh = dynamic_cast<GPolyMesh*>(&part)) mesh->setMaterialId(choose(mesh->getMaterialId()));
    }).paint(node);
}

void copyStyleToTool(Geometry& tool, const Geometry& body) {
    if (!body.isEmpty())
        setGStyleAndMatIdForGNode(tool, body.faces()[0].getGStyleId(), body.faces()[0].getMaterialId());
}
