// Where on the earth a project stands.
#pragma once

#include <optional>

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/Trf.h"

struct GeoSite {
    double latitude = 0, longitude = 0;    // in radians; north and east are positive
    AString placeName;
};

// How high a file says that its site lies, in feet above the sea. Most place the site somewhere else.
struct SiteHeight {
    double height = 0;
    bool isOnlySaid = false;    // the location is that high, but the site is placed at height 0
};

class GeoLocation final : public ElementKind<GeoLocation> {
public:
    ~GeoLocation() override;

    // Null while nobody has said where the project is.
    static const GeoLocation* getActiveLocation(const ADocument& document);
    static GeoLocation& getActiveLocationForWrite(ADocument& document);    // made when there is none yet

    const GeoSite& getGeoSite() const { return site_; }
    void setGeoSite(const GeoSite& site);

    // From the coordinates of the site to those of the model. A site 100 feet above the sea has the sea at z = -100.
    const Trf& getTrf() const { return trf_; }
    Err setTrf(const Trf& trf);    // refuses one that flattens space
    // The way back: where the model stands on the site.
    Trf fromInternalTrf() const;
    // Where north is in the coordinates of the site: radians counter-clockwise from their y axis.
    double getTrueNorth() const { return trueNorth_; }
    void setTrueNorth(double angle);
    // Nothing for a project that no file has told it of, and once somebody moves the site.
    const std::optional<SiteHeight>& getSiteHeight() const { return height_; }
    void setSiteHeight(const SiteHeight& height);
    // Where files place the model: a height that is only said doesn't count there.
    Trf getPlaceInFile() const;

private:
    GeoSite site_;
    Trf trf_;
    double trueNorth_ = 0;
    std::optional<SiteHeight> height_;
};

// Where height 0 of the site lies in the model: 100 feet below it for a model 100 feet up.
double getReferenceHeightForRelativeElevation(const ADocument& document);
