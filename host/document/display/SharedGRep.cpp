#include "host/document/display/SharedGRep.h"

SharedGRep::SharedGRep(std::unique_ptr<GRep> graphics) : graphics_(std::move(graphics)) {}

GRep& SharedGRep::getForWrite() {
    if (!graphics_ || graphics_.use_count() > 1)
        graphics_ = graphics_ ? std::make_shared<GRep>(*graphics_) : std::make_shared<GRep>();
    return const_cast<GRep&>(*graphics_);
}

void SharedGRep::addTo(GRep& rep) const {
    if (!graphics_ || !graphics_->hasContent()) return;
    rep.setGStyleId(graphics_->getGStyleId());
    rep.setObjectType(graphics_->getObjectType());
    rep.attachSubNode(std::make_unique<GInstance>(graphics_, Trf()));
}
