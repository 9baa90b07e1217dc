/*
 * Moves and draws stored graphics, which may be absent. A pending move of the level is applied
 * first, so that a transform or a drawing starts from the current height.
 */
#include "host/elements/sketch/KeptShape.h"

KeptShape::~KeptShape() = default;

Err KeptShape::makeConsistent() {
    followLevel();
    return 0;
}

void KeptShape::transform(const Trf& by) {
    followLevel();
    change();
    if (graphics_.get()) transformNodes(graphics_.getForWrite(), by);
}

Err KeptShape::makeGRep(GRep& rep) const {
    followLevel();
    graphics_.addTo(rep);
    return 0;
}

void KeptShape::raiseBy(double height) const {
    if (graphics_.get()) transformNodes(graphics_.getForWrite(), Trf::translation({0, 0, height}));
}
