#include "module/import/shapes/ProductShape.h"

#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"

bool ProductShape::hasSolidsOnly() const {
    for (int i = 0; i < graphics.numSubNodes(); ++i)
        if (graphics.getSubNode(i)->getGNodeType() != GNodeType::BRep) return false;
    return true;
}

bool ProductShape::hasPlainSolidsOnly() const {
    return graphics.numSubNodes() == 0 && std::ranges::all_of(solids.getAllExtrusions(), [](const auto& solid) { return solid.getNumCuts() == 0; });
}

BBox ProductShape::getExtent() const {
    BBox box, own;
    for (const IFCImportExtrusionData& solid : solids.getAllExtrusions()) box.add(::getExtent(solid.getExtrusion(0)));
    for (int i = 0; i < graphics.numSubNodes(); ++i)
        if (const auto* solid = dynamic_cast<const Geometry*>(graphics.getSubNode(i)); solid && solid->computeBBoxes(own) == 0) box.add(own);
    return box;
}

void ProductShape::transform(const Trf& trf) {
    for (IFCImportExtrusionData& solid : solids.getAllExtrusionsForWrite()) solid.transform(trf);
    std::vector<std::unique_ptr<GNode>> nodes = graphics.detachSubNodesInOrder();
    for (std::unique_ptr<GNode>& node : nodes) {
        if (auto* solid = dynamic_cast<Geometry*>(node.get())) {
            solid->place(trf);
        } else {
            auto group = std::make_shared<GRep>();
            group->attachSubNode(std::move(node));
            node = std::make_unique<GInstance>(std::move(group), trf);
        }
        graphics.attachSubNode(std::move(node));
    }
}

Err readProductShape(const IFCAnyHandle& product, ImportSession& session, BodyUse use, ProductShape& shape) {
    std::vector<IFCAnyHandle> representations;
    getIFCRepresentationsByIdentifier(product, session, representations);
    const IFCAnyHandle body = representations[kBodyShape];
    if (!body.hasValue()) return kNotImported;
    IFCImportTrfScope scope(session);
    if (Err err = readObjectPlacement(getObjectPlacement(product), session, scope)) return err;
    const bool keepsFaces = use == BodyUse::Cut || product.isType(IFCEntityType::IfcFeatureElementSubtraction);    // meshes can't cut either
    const Err err = readRepresentation(
        body, session, {.group = &shape.graphics, .record = &shape.solids, .noMeshForLargeShells = keepsFaces});
    return !err && shape.isEmpty() ? kEmptyShape : err;
}
