#include "host/elements/annotation/Dimensions.h"

#include "host/elements/sketch/DBView.h"
#include "module/families/AddToFamily.h"

namespace {

struct DimensionPlacement {
    ElementId type, view;
    Plane plane;    // linear dimensions are measured along its x axis
    XYZ position;
};

Err addDimension(ADocument* document, Dimension::Kind kind, const std::vector<GeomRef>& refs,
                 const DimensionPlacement& placement, ElementId* made) {
    if (!document || !placement.type.isValid() ||
        (placement.view.isValid() && !document->getElementAs<DBView>(placement.view)))
        return kBadInput;
    if (!std::ranges::all_of(refs, [&](const GeomRef& ref) { return document->getElement(ref.elementId); }))
        return kBadInput;
    return addToEditedFamily(document, {FamilyOperationType::AddDimension}, made, [&](const Element*& added) -> Err {
        Dimension& dimension = document->add(std::make_unique<Dimension>(kind, refs, placement.position));
        dimension.setPlane(placement.plane);
        dimension.setOwnerDBView(placement.view);
        if (dimension.changeTypeIdInternal(placement.type)) return kBadInput;
        double measure = 0;
        if (getMeasure(dimension, measure)) return kBadInput;
        if (measure > kVertexTolerance) added = &dimension;    // there is nothing to measure otherwise
        return 0;
    });
}

// Returns the position and plane of a dimension that is drawn along an arc.
DimensionPlacement getPlacementOnArc(const GArc& arc, ElementId type, ElementId view) {
    return {type, view, Plane(arc.getNorm(), arc.getCenter()),
            arc.isBound() ? arc.evaluate(0.5, true).point : arc.getEnd(0)};
}

}    // namespace

Err KIVDataAPI::createNewLinearDimension(ADocument* document, ElementId dimensionType, const XYZ& position,
                                         const XYZ& direction, const XYZ& normal, ElementId view,
                                         const Arr<GeomRef>& references, ElementId* made) {
    XYZ x = direction, z = normal;
    if (vecUnit(x) || vecUnit(z) || !vecsAreOrthogonal(x, z)) return kBadInput;
    return addDimension(document, Dimension::Linear, references,
                        {dimensionType, view, Plane(x, vecCross(z, x), z, position), position}, made);
}

Err KIVDataAPI::createNewAngularDimension(ADocument* document, ElementId dimensionType, ElementId view, const GArc& arc,
                                          const GeomRef& first, const GeomRef& second, ElementId* made) {
    return addDimension(document, Dimension::Angular, {first, second}, getPlacementOnArc(arc, dimensionType, view),
                        made);
}

Err KIVDataAPI::createNewArcLengthDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                            const GArc& arc, const GeomRef& measured, const GeomRef& first,
                                            const GeomRef& second, ElementId* made) {
    return addDimension(document, Dimension::ArcLength, {measured, first, second},
                        getPlacementOnArc(arc, dimensionType, view), made);
}

Err KIVDataAPI::createNewRadialDimension(ADocument* document, ElementId dimensionType, ElementId view,
                                         const XYZ& position, const GeomRef& measured, const XYZ& normal,
                                         ElementId* made) {
    XYZ z = normal;
    if (vecUnit(z)) return kBadInput;
    return addDimension(document, Dimension::Radial, {measured}, {dimensionType, view, Plane(z, position), position},
                        made);
}

// Keeps two references aligned that already coincide. In plans, it's enough if they do so when seen from above. In
// other views, only planes can be aligned.
Err KIVDataAPI::createNewAlignment(ADocument* document, ElementId viewId, const GeomRef& first, const GeomRef& second,
                                   ElementId* made) {
    const auto* view = document ? document->getElementAs<DBView>(viewId) : nullptr;
    if (!view || first == second) return kBadInput;
    const Family* family = findEditedFamily(document);
    if (!::canPerformFamilyOperation(family, FamilyOperationType::AddDimension)) return kFamilyIsLocked;
    const auto* plan = dynamic_cast<const DBViewPlan*>(view);
    const Plane levelPlane({0, 0, 1}, {0, 0, plan ? plan->getLevelElevation() : 0});
    if (!refsMatch(*document, first, second, plan ? &levelPlane : nullptr)) return kBadInput;
    Transaction transaction(*document, "Align");
    const Alignment& alignment = document->add(std::make_unique<Alignment>(viewId, first, second));
    if (family)
        if (Err err = registerElementWithFamily(*document, family->getId(), alignment.getId())) return err;
    transaction.commit();
    if (made) *made = alignment.getId();
    return 0;
}
