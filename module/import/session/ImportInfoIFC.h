// The coordinate systems around the entity being read, and the scale of its representation context.
#pragma once

#include <unordered_map>

#include "IFCAnyHandle.h"
#include "host/document/interop/ItfInfo.h"

class ImportInfoIFC final : public ItfImportInfo {
public:
    explicit ImportInfoIFC(ItfImportExportInfo& info) : ItfImportInfo(info) {}
    ~ImportInfoIFC() override;

    // The scale of the representation context: 0.01 for a drawing at 1:100, 1 if not given. See IFCViewScaleSetter.
    double getViewScale() const { return viewScale_; }
    // Sets the scale. Plans are never larger than the building, so 100 also means 1:100. Scales that aren't positive
    // are replaced by 1.
    void setViewScale(double scale) { viewScale_ = scale > 1 ? 1 / scale : scale > 0 ? scale : 1; }

    // Sets the placement that becomes the document's origin, and the transform from the file's coordinates to those of
    // the document, in file units.
    void setSite(const IFCAnyHandle& placement, const Trf& fileToDocument) {
        fileToDocument_ = fileToDocument;
        knownPlacements_ = {{0, fileToDocument}};
        if (placement.hasValue()) knownPlacements_[placement.id()] = {};
    }
    // The placements read so far, relative to the document's origin and in file units, by their ids. 0 is the origin of
    // the file.
    using KnownPlacements = std::unordered_map<std::uint32_t, Trf>;
    KnownPlacements& getKnownPlacements() { return knownPlacements_; }
    // The world coordinate system of the whole file, in file units. It gives the file's position in the world. In a new
    // project, it normally doesn't affect the positions of elements in the document.
    const Trf& getWorldCoordinateSystem() const { return worldCoordinateSystem_; }
    void setWorldCoordinateSystem(const Trf& world) { worldCoordinateSystem_ = world; }
    // Returns the transform from the document to the world, in file units.
    Trf getTrfToWorld() const { return Trf::concatTrf(worldCoordinateSystem_, fileToDocument_.getInverse()); }

private:
    Trf fileToDocument_, worldCoordinateSystem_;
    KnownPlacements knownPlacements_{{0, Trf()}};
    double viewScale_ = 1;
};

// Restores the previous view scale at the end of a representation, which may set its own.
class IFCViewScaleSetter {
public:
    explicit IFCViewScaleSetter(ImportInfoIFC& info) : info_(info), previousScale_(info.getViewScale()) {}
    ~IFCViewScaleSetter() { info_.setViewScale(previousScale_); }
    IFCViewScaleSetter(const IFCViewScaleSetter&) = delete;
    IFCViewScaleSetter& operator=(const IFCViewScaleSetter&) = delete;

private:
    ImportInfoIFC& info_;
    const double previousScale_;
};
