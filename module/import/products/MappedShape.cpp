#include "module/import/products/MappedShape.h"

#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/families/FamilyKey.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/looks/ItemLook.h"
#include "module/import/shapes/looks/StyledItems.h"

namespace {

// Leaves a transform that only turns and moves.
bool takeScales(Trf& trf, XYZ& scales, MirroredShapes mirrored) {
    XYZ* const axes[] = {&trf.x, &trf.y, &trf.z};
    for (int i = 0; i < 3; ++i) {
        scales[i] = vecLength(*axes[i]);
        if (vecUnit(*axes[i])) return false;
        if (almostEqual(scales[i], 1)) scales[i] = 1;
    }
    bool isMirrored = false;
    if (!trf.isConformal(&isMirrored)) return false;
    if (isMirrored) trf.x = -trf.x, scales.x = -scales.x;
    return !isMirrored || mirrored == MirroredShapes::Yes;
}

}  // namespace

std::optional<MappedShape> findMappedShape(const IFCAnyHandle& product, ImportSession& session, MirroredShapes mirrored) {
    const IFCAnyHandle body = getBodyRepresentation(product);
    IFCImportTrfScope scope(session);
    IFCImportInstanceData shown;
    if (!body.hasValue() || readObjectPlacement(getObjectPlacement(product), session, scope)) return {};
    if (readRepresentation(body, session, {.record = &shown})) return {};
    MappedShape mapped{.item = shown.getMappedItem(), .representation = shown.getRepresentation(), .trf = shown.getInstanceTrf()};
    if (!takeScales(mapped.trf, mapped.scales, mirrored)) return {};
    return mapped;
}

void MappedShape::addTo(FamilyKey& key, ImportSession& session) const {
    ElementId paint;
    readStyledByItem(item, session, StyleKind::Surface, {.styleId = &paint});
    key.add(representation.stepId());
    key.add(scales);
    key.add(paint);
}

Err readMappedShape(const MappedShape& mapped, ImportSession& session, ProductShape& shape) {
    IFCImportTrfScope scope(session, mapped.scales);
    scope.pushTrf({{mapped.scales.x, 0, 0}, {0, mapped.scales.y, 0}, {0, 0, mapped.scales.z}, {}});
    const ShapeTarget target{.group = &shape.graphics,
                             .record = &shape.solids,
                             .axisScales = mapped.scales,
                             .parents = std::span(&mapped.item, 1)};
    const ItemLook look(mapped.item, session, target);
    const Err err = readRepresentation(mapped.representation, session, target);
    if (!err) look.apply();
    return !err && shape.isEmpty() ? kEmptyShape : err;
}
