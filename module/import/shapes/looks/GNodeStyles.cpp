#include "module/import/shapes/looks/GNodeStyles.h"

#include "host/document/display/GGroup.h"
#include "host/geometry/solids/GPolyMesh.h"

static void setGStyleIfNone(auto& part, ElementId gStyle) {
    if (gStyle.isValid() && !part.getGStyleId().isValid()) part.setGStyleId(gStyle);
}

static void setMaterialIfNone(auto& part, ElementId material) {
    if (material.isValid() && !part.getMaterialId().isValid()) part.setMaterialId(material);
}

namespace {

// All that is in groups, and what instances show. A shape that several of them show is painted once.
class Painter {
public:
    using Paint = std::function<void(GNode&)>;
    explicit Painter(Paint paint) : paintNode_(std::move(paint)) {}

    void paint(GNode& node) {
        auto* const group = dynamic_cast<GGroup*>(&node);
        if (!group) return paintNode_(node);
        for (std::unique_ptr<GNode>& part : group->detachSubNodesInOrder()) {
            const auto* const instance = dynamic_cast<const GInstance*>(part.get());
            if (instance && instance->getSymbolGRep()) {
                auto painted = std::make_unique<GInstance>(paintSymbol(*instance->getSymbolGRep()), instance->getTrf());
                before_.push_back(std::exchange(part, std::move(painted)));
            } else {
                paint(*part);
            }
            group->attachSubNode(std::move(part));
        }
    }

private:
    std::shared_ptr<const GRep> paintSymbol(const GRep& symbol) {
        if (const auto known = symbols_.find(&symbol); known != symbols_.end()) return known->second;
        auto painted = std::make_shared<GRep>(symbol);
        paint(*painted);
        return symbols_[&symbol] = std::move(painted);
    }

    Paint paintNode_;
    std::map<const GRep*, std::shared_ptr<const GRep>> symbols_;
    std::vector<std::unique_ptr<GNode>> before_;    // which keep the symbols where they are
};

}  // namespace

void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material) {
    Painter([&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part)) {
            for (Face& face : solid->faces()) setMaterialIfNone(face, material), setGStyleIfNone(face, gStyle);
            for (Edge& edge : solid->edges()) setGStyleIfNone(edge, gStyle);
            return;
        }
        if (auto* mesh = dynamic_cast<GPolyMesh*>(&part)) setMaterialIfNone(*mesh, material);
        setGStyleIfNone(part, gStyle);
    }).paint(node);
}

void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& choose) {
    Painter([&](GNode& part) {
        if (auto* solid = dynamic_cast<Geometry*>(&part))
            for (Face& face : solid->faces()) face.setMaterialId(choose(face.getMaterialId()));
        else if (auto* mesh = dynamic_cast<GPolyMesh*>(&part))
            mesh->setMaterialId(choose(mesh->getMaterialId()));
    }).paint(node);
}

void setLooksOfTool(Geometry& tool, const Geometry& body) {
    if (!body.isEmpty()) setGStyleAndMatIdForGNode(tool, body.faces()[0].getGStyleId(), body.faces()[0].getMaterialId());
}
