// Where an import is: the placements around what is being read, and what its context says of scale.
#pragma once

#include <unordered_map>

#include "IFCAnyHandle.h"
#include "host/document/interop/ItfInfo.h"

class ImportInfoIFC final : public ItfImportInfo {
public:
    explicit ImportInfoIFC(ItfImportExportInfo& info) : ItfImportInfo(info) {}
    ~ImportInfoIFC() override;

    // Of the representation context that is being read: 0.01 for a drawing at 1:100, and 1 when it doesn't say. See
    // IFCViewScaleSetter.
    double getViewScale() const { return viewScale_; }
    // Plans are never larger than the building, so 100 means 1:100, too. A scale of 0 is ignored.
    void setViewScale(double scale) { viewScale_ = scale > 1 ? 1 / scale : scale > 0 ? scale : 1; }

    // The placement that all others leave out, and what undoes it, in file units. See ObjectPlacements.h.
    void setSite(const IFCAnyHandle& placement, const Trf& toSite) {
        toSite_ = toSite;
        places_ = {{0, toSite}};
        if (placement.hasValue()) places_[placement.id()] = {};
    }
    // What is known of placements by now, by their ids: where they are, seen from the site, in file units. 0 is the
    // origin of the file.
    using Places = std::unordered_map<std::uint32_t, Trf>;
    Places& getPlaces() { return places_; }
    // The same for where the file as a whole lies in the world: everything in it lies there, and
    // nothing is moved by it.
    const Trf& getWorld() const { return world_; }
    void setWorld(const Trf& world) { world_ = world; }
    // Where the document lies in the world, in file units.
    Trf getTrfToWorld() const { return Trf::concatTrf(world_, toSite_.getInverse()); }

private:
    Trf toSite_, world_;
    Places places_{{0, Trf()}};
    double viewScale_ = 1;
};

// What a representation says of its scale ends with it. Otherwise the looks of a building would depend on the
// order of its file.
class IFCViewScaleSetter {
public:
    explicit IFCViewScaleSetter(ImportInfoIFC& frame) : frame_(frame), around_(frame.getViewScale()) {}
    ~IFCViewScaleSetter() { frame_.setViewScale(around_); }
    IFCViewScaleSetter(const IFCViewScaleSetter&) = delete;
    IFCViewScaleSetter& operator=(const IFCViewScaleSetter&) = delete;

private:
    ImportInfoIFC& frame_;
    const double around_;
};
