/*
 * Makes grid line elements that own their curve. The create function refuses unusable curves and
 * settles on a free tag before the element is added, and drawing hands out a copy of the curve.
 */
#include "host/elements/sketch/Grid.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Names.h"

Grid::~Grid() = default;

Grid::Grid(std::unique_ptr<GCurve> curve, const AString& tag) : curve_(std::move(curve)) {
    setName(tag);
    setCategoryId(OST_Grids);
}

Grid* Grid::create(ADocument& document, std::unique_ptr<GCurve> curve, const AString& tag) {
    if (!curve || !curve->isBound() || curve->isTooShort()) return nullptr;
    return &document.add(std::make_unique<Grid>(std::move(curve), makeNameUnique<Grid>(document, tag)));
}

Err Grid::makeGRep(GRep& rep) const {
    rep.attachSubNode(curve_->copy());
    return 0;
}
