#include "module/import/products/MappedShape.h"

#include "ImporterIFC.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/common/PlacementReader.h"
#include "module/import/creation/FamilyKey.h"
#include "module/import/geometry/ObjectPlacements.h"
#include "module/import/geometry/RepresentationChoice.h"
#include "module/import/geometry/RepresentationContext.h"
#include "module/import/geometry/RepresentationReader.h"
#include "module/import/geometry/TransformationOperator.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportResult.h"
#include "module/import/styles/ItemLook.h"
#include "module/import/styles/StyledItems.h"

namespace {

// The only thing that the body shows; no value when there are others.
IFCAnyHandle getOnlyItem(const IFCAnyHandle& body) {
    IFCAnyHandle only;
    for (const IFCAnyHandle& item : getItems(body)) {
        if (item.isType(IFCEntityType::IfcBoundingBox)) continue;
        if (only.hasValue()) return {};
        only = item;
    }
    return only;
}

Err readPlace(const IFCAnyHandle& product, const IFCAnyHandle& body, const IFCAnyHandle& item, ImporterIFC& importer, Trf& place) {
    // Without the importer's stack, which would keep no scale.
    IFCImportTrfScope scope(nullptr, importer.getLengthScale(), importer.getImportInfoIFC().getContextTol());
    if (Err err = processIFCObjectPlacement(getObjectPlacement(product), importer, scope)) return err;
    IFCContextSettings settings;
    if (const IFCAnyHandle context = getContextOfItems(body); context.hasValue())
        if (Err err = processIFCGeometricRepresentationContext(context, importer, settings, &scope)) return err;
    const IFCAnyHandle target = item.get("MappingTarget"), origin = item.get("MappingSource").get("MappingOrigin");
    if (!target.hasValue()) return kNotImported;
    if (Err err = processIFCCartesianTransformationOperator(target, scope)) return err;
    if (origin.hasValue())
        if (Err err = processIFCAxis2Placement(origin, scope)) return err;
    place = scope.getTrf();
    return 0;
}

// Leaves a transform that only turns and moves.
bool takeScales(Trf& trf, XYZ& scales) {
    XYZ* const axes[] = {&trf.x, &trf.y, &trf.z};
    for (int i = 0; i < 3; ++i) {
        scales[i] = vecLength(*axes[i]);
        if (vecUnit(*axes[i])) return false;
        if (almostEqual(scales[i], 1)) scales[i] = 1;
    }
    bool isMirrored = false;
    return trf.isConformal(&isMirrored) && !isMirrored;
}

}  // namespace

std::optional<MappedShape> findMappedShape(const IFCAnyHandle& product, ImporterIFC& importer) {
    const IFCAnyHandle body = getBodyRepresentation(product);
    MappedShape mapped;
    if (body.hasValue()) mapped.item = getOnlyItem(body);
    if (!mapped.item.isType(IFCEntityType::IfcMappedItem)) return {};
    const IFCAnyHandle map = mapped.item.get("MappingSource");
    if (map.hasValue()) mapped.representation = map.get("MappedRepresentation");
    if (!mapped.representation.hasValue() || readPlace(product, body, mapped.item, importer, mapped.trf)) return {};
    if (!takeScales(mapped.trf, mapped.scales)) return {};
    return mapped;
}

void MappedShape::addTo(FamilyKey& key, ImporterIFC& importer) const {
    ElementId paint;
    processIFCStyledByItem(item, importer, StyleKind::Surface, {.styleId = &paint});
    key.add(representation.stepId());
    key.add(scales);
    key.add(paint);
}

Err readMappedShape(const MappedShape& mapped, ImporterIFC& importer, ProductImportOptions& options, ProductShape& shape) {
    IFCImportTrfScope scope(importer, mapped.scales);
    scope.pushTrf({{mapped.scales.x, 0, 0}, {0, mapped.scales.y, 0}, {0, 0, mapped.scales.z}, {}});
    const ShapeTarget target{.group = &shape.graphics,
                             .record = &shape.solids,
                             .options = &options,
                             .axisScales = mapped.scales,
                             .parents = std::span(&mapped.item, 1)};
    const ItemLook look(mapped.item, importer, target);
    const Err err = processIFCRepresentation(mapped.representation, importer, target);
    if (!err) look.apply();
    return !err && shape.isEmpty() ? kEmptyShape : err;
}
