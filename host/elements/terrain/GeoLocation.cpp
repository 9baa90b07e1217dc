#include "host/elements/terrain/GeoLocation.h"

GeoLocation::~GeoLocation() = default;

const GeoLocation* GeoLocation::getActiveLocation(const ADocument& document) {
    const std::vector<GeoLocation*> all = document.getElements<GeoLocation>();
    return all.empty() ? nullptr : all.front();
}

GeoLocation& GeoLocation::getActiveLocationForWrite(ADocument& document) {
    if (const GeoLocation* known = getActiveLocation(document)) return const_cast<GeoLocation&>(*known);
    return document.add(std::make_unique<GeoLocation>());
}

void GeoLocation::setGeoSite(const GeoSite& site) {
    change();
    site_ = site;
}

Err GeoLocation::setTrf(const Trf& trf) {
    Trf inverse = trf;
    if (Err err = inverse.invert()) return err;
    change();
    trf_ = trf;
    height_.reset();
    return 0;
}

void GeoLocation::setTrueNorth(double angle) {
    change();
    trueNorth_ = angle;
}

void GeoLocation::setSiteHeight(const SiteHeight& height) {
    change();
    height_ = height;
}

Trf GeoLocation::fromInternalTrf() const { return trf_.getInverse(); }

Trf GeoLocation::getPlacementInFile() const {
    Trf placement = fromInternalTrf();
    if (height_ && height_->isOnlyStated) placement.origin.z -= height_->height;
    return placement;
}

double getReferenceHeightForRelativeElevation(const ADocument& document) {
    const GeoLocation* location = GeoLocation::getActiveLocation(document);
    return location ? location->getTrf().origin.z : 0;
}
