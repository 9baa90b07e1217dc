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
class NodeStyler {
public:
    using StyleFunction = std::function<void(GNode&)>;
    NodeStyler(StyledSymbols& symbols, StyleFunction styleNode) : symbols_(symbols), styleNode_(std::move(styleNode)) {}

    void apply(GNode& node) {
        auto* const group = dynamic_cast<GGroup*>(&node);
        if (!group) return styleNode_(node);
        for (std::unique_ptr<GNode>& part : group->detachSubNodesInOrder()) {
            const auto* const instance = dynamic_cast<const GInstance*>(part.get());
            if (instance && instance->getSymbolGRep()) part = makeStyledInstance(*instance);
            else apply(*part);
            group->attachSubNode(std::move(part));
        }
    }

private:
    std::unique_ptr<GNode> makeStyledInstance(const GInstance& instance) {
        StyledSymbol& symbol = symbols_[instance.getSymbolGRep()];
        if (!symbol.styled) {
            symbol.original = instance.copyNode();
            auto styled = std::make_unique<GRep>(*instance.getSymbolGRep());
            apply(*styled);
            symbol.styled = SharedGRep(std::move(styled)).share();
        }
        return std::make_unique<GInstance>(symbol.styled, instance.getTrf());
    }

    StyledSymbols& symbols_;
    const StyleFunction styleNode_;
};

}    // namespace

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material, StyledSymbols& symbols) {
    NodeStyler(symbols, [&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part)) {
            for (Face& face : solid->faces()) setMaterialIfNone(face, material), setGStyleIfNone(face, gStyle);
            for (Edge& edge : solid->edges()) setGStyleIfNone(edge, gStyle);
            return;
        }
        if (auto* mesh = dynamic_cast<GPolyMesh*>(&part)) setMaterialIfNone(*mesh, material);
        setGStyleIfNone(part, gStyle);
    }).apply(node);
}

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material) {
    StyledSymbols symbols;
    setGStyleAndMatIdForGNode(node, gStyle, material, symbols);
}

void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& getReplacement) {
    StyledSymbols symbols;
    NodeStyler(symbols, [&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part))
            for (Face& face : solid->faces()) face.setMaterialId(getReplacement(face.getMaterialId()));
        else if (auto* mesh = dynamic_cast<GPolyMesh*>(&part))
            mesh->setMaterialId(getReplacement(mesh->getMaterialId()));
    }).apply(node);
}

void copyStyleToTool(Geometry& tool, const Geometry& body) {
    if (!body.isEmpty())
        setGStyleAndMatIdForGNode(tool, body.faces()[0].getGStyleId(), body.faces()[0].getMaterialId());
}
