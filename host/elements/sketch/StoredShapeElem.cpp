#include "host/elements/sketch/StoredShapeElem.h"

StoredShapeElem::~StoredShapeElem() = default;

Err StoredShapeElem::makeConsistent() {
    followLevel();
    return 0;
}

void StoredShapeElem::transform(const Trf& by) {
    followLevel();
    change();
    if (graphics_.get()) transformNodes(graphics_.getForWrite(), by);
}

Err StoredShapeElem::makeGRep(GRep& rep) const {
    followLevel();
    graphics_.addTo(rep);
    return 0;
}

void StoredShapeElem::raiseBy(double height) const {
    if (graphics_.get()) transformNodes(graphics_.getForWrite(), Trf::translation({0, 0, height}));
}
