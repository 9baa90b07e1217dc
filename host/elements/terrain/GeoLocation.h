// The geographic location of a project.
#pragma once

#include <optional>

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/Trf.h"

struct GeoSite {
    double latitude = 0, longitude = 0;    // in radians; north and east are positive
    AString placeName;
};

// The height above the sea that a file states for its site, in feet. Files may place the site at a different height.
struct SiteHeight {
    double height = 0;
    bool isOnlyStated = false;    // the location has this height, but the file places the site at 0
};

class GeoLocation final : public ElementKind<GeoLocation> {
public:
    ~GeoLocation() override;

    // Returns null if the project has no location yet.
    static const GeoLocation* getActiveLocation(const ADocument& document);
    static GeoLocation& getActiveLocationForWrite(ADocument& document);    // makes one if there is none

    const GeoSite& getGeoSite() const { return site_; }
    void setGeoSite(const GeoSite& site);

    // Transforms site coordinates to the model's. For a site 100 feet above the sea, the sea is at z = -100 in the
    // model.
    const Trf& getTrf() const { return trf_; }
    Err setTrf(const Trf& trf);    // fails if it can't be inverted
    // Returns the placement of the model on the site: the inverse of getTrf.
    Trf fromInternalTrf() const;
    // The direction of north in site coordinates: radians counter-clockwise from the y axis.
    double getTrueNorth() const { return trueNorth_; }
    void setTrueNorth(double angle);
    // Empty if no file has stated it, and after the site was moved.
    const std::optional<SiteHeight>& getSiteHeight() const { return height_; }
    void setSiteHeight(const SiteHeight& height);
    // Returns the placement of the model on the site as exports write it. It omits a site height that the imported file
    // only states (see SiteHeight).
    Trf getPlacementInFile() const;

private:
    GeoSite site_;
    Trf trf_;
    double trueNorth_ = 0;
    std::optional<SiteHeight> height_;
};

// Returns the height of the site's origin in model coordinates: -100 if the model's origin is 100 feet above it.
double getReferenceHeightForRelativeElevation(const ADocument& document);
