// Creators for walls, floors and roofs.
//
//   auto wall = std::make_unique<VWallElementCreator>(globalId, properties);
//   wall->setLevelCreatorId(storey);
//   wall->setTypeCreatorId(type);
//   wall->setLocationCurve(axis.copy());       // along the middle of the wall
//   wall->setBody({.thickness = 0.8, .height = 9, .baseElevation = 10});
//   set.addCreator(entity.stepId(), std::move(wall));
//
// Lengths are in feet, and everything is in the model's coordinates. An element is as thick as its body in the file. If
// the layers of its type add up to another thickness, it gets a copy of the type that fits.
#pragma once

#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/solids/ExtrusionData.h"

class HostElementCreator : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~HostElementCreator() override;

    void setTypeCreatorId(ElementCreatorId id) { type_ = id; }      // without one, the document's default type
    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }    // without one, the default level

    virtual BBox getExtent() const = 0;    // a box around the body before anything is cut from it
    virtual IFCExtrusion getUncutBody() const = 0;
    virtual double getThickness() const = 0;
    // Returns the plane halfway through the body. For a curved wall, it touches the location line where that is nearest
    // to the point. Returns nothing for a slab whose outline isn't planar.
    virtual std::optional<Plane> getMiddlePlane(const XYZ& point) const = 0;

protected:
    virtual ElementId getHostCategoryId() const = 0;
    virtual std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr& type) const = 0;
    // Creates the element, and must call setElementId as soon as it exists.
    virtual Err createHost(ElementId type, const Level& level) = 0;

private:
    Err createInternal() final;
    ElementId findOrAddFittingType() const;

    ElementCreatorId type_ = invalidCreatorId, level_ = defaultLevelCreatorId;
};

// Returns the wall, floor or roof, and creates it if necessary. Returns null for other creators without running them: a
// curtain wall waits for its doors, so these can't wait for it.
HostObj* getHostForCreator(ElementCreatorSet& set, ElementCreatorId id);

class VWallElementCreator final : public HostElementCreator {
public:
    using HostElementCreator::HostElementCreator;

    struct Body {
        double thickness = 0, height = 0;
        double baseElevation = 0;    // from the model's origin, not from the level
    };
    void setBody(const Body& body) { body_ = body; }
    const Body& getBody() const { return body_; }
    // The curve's elevation is ignored.
    void setLocationCurve(std::unique_ptr<GCurve> curve) { locationCurve_ = std::move(curve); }
    // The body in plan, from which the wall takes the shape of its ends.
    void setFootprint(CurveLoop footprint) { footprint_ = std::move(footprint); }
    const CurveLoop& getFootprint() const { return footprint_; }
    // The profile in elevation, if it isn't a rectangle. Only for straight walls.
    void setProfileLoops(std::vector<CurveLoop> loops) { profile_ = std::move(loops); }
    void setStructuralUsage(StructuralWallUsage usage) { usage_ = usage; }

    bool isValid() const override;
    BBox getExtent() const override;
    IFCExtrusion getUncutBody() const override;
    double getThickness() const override { return body_.thickness; }
    std::optional<Plane> getMiddlePlane(const XYZ& point) const override;

private:
    ElementId getHostCategoryId() const override { return OST_Walls; }
    std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr& type) const override;
    Err createHost(ElementId type, const Level& level) override;

    Body body_;
    std::unique_ptr<GCurve> locationCurve_;
    CurveLoop footprint_;
    std::vector<CurveLoop> profile_;
    StructuralWallUsage usage_ = StructuralWallUsage::NonBearing;
};

// Creates a floor or roof from an outline, which may slope. The outline must be extruded vertically, because the host's
// slabs have vertical edges.
class FloorRoofElementCreator : public HostElementCreator {
public:
    using HostElementCreator::HostElementCreator;
    ~FloorRoofElementCreator() override;

    // The first loop is the outline, the others are holes.
    void setCurveLoops(std::vector<CurveLoop> loops) { loops_ = std::move(loops); }
    void setExtrusion(const XYZ& direction, double depth) { extrusion_ = direction * depth; }

    bool isValid() const override;
    BBox getExtent() const override;
    IFCExtrusion getUncutBody() const override;
    double getThickness() const override;
    std::optional<Plane> getMiddlePlane(const XYZ& point) const override;

protected:
    virtual bool isDrawnAtTop() const = 0;
    virtual Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offsetFromLevel) const = 0;

private:
    Err createHost(ElementId type, const Level& level) override;

    std::vector<CurveLoop> loops_;
    XYZ extrusion_;
};

class FloorElementCreator final : public FloorRoofElementCreator {
public:
    using FloorRoofElementCreator::FloorRoofElementCreator;

private:
    bool isDrawnAtTop() const override { return true; }
    ElementId getHostCategoryId() const override { return OST_Floors; }
    std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr&) const override {
        return std::make_unique<FloorAttributes>(0);
    }
    Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offsetFromLevel) const override;
};

class RoofElementCreator final : public FloorRoofElementCreator {
public:
    using FloorRoofElementCreator::FloorRoofElementCreator;

private:
    bool isDrawnAtTop() const override { return false; }
    ElementId getHostCategoryId() const override { return OST_Roofs; }
    std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr&) const override {
        return std::make_unique<RoofAttributes>(0);
    }
    Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offsetFromLevel) const override;
};
