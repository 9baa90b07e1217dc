// Walls, floors and roofs on their way into the document.
//
//   auto wall = std::make_unique<VWallElementCreator>(globalId, properties);
//   wall->setLevelCreatorId(storey);
//   wall->setTypeCreatorId(type);
//   wall->setLocationCurve(axis.copy());       // along the middle
//   wall->setBody({.thickness = 0.8, .height = 9, .baseElevation = 10});
//   set.addCreator(entity.stepId(), std::move(wall));
//
// Lengths are in feet, and everything is in the model's coordinates. An element becomes as thick as its body is in the
// file: when its type's layers add up to something else, it gets a type of its own.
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
    // Halfway through the body, at the place nearest to a point.
    virtual std::optional<Plane> getMiddlePlane(const XYZ& near) const = 0;

protected:
    // What a kind makes its element from.
    struct Base {
        ElementId typeId;
        const Level* level = nullptr;
    };
    virtual ElementId getHostCategoryId() const = 0;
    virtual std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr& type) const = 0;
    // Calls setElementId as soon as there is an element.
    virtual Err createHost(const Base& base) = 0;

private:
    Err createInternal() final;
    ElementId getFittingType() const;

    ElementCreatorId type_ = invalidCreatorId, level_ = defaultLevelCreatorId;
};

// The wall, floor or roof, created now when it isn't yet. Null for other creators, which are left alone: a curtain wall
// waits for the doors in it, so these can't wait for it.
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
    // At any height.
    void setLocationCurve(std::unique_ptr<GCurve> curve) { curve_ = std::move(curve); }
    // The body in plan: the wall keeps the ends that it has there.
    void setFootprint(CurveLoop footprint) { footprint_ = std::move(footprint); }
    const CurveLoop& getFootprint() const { return footprint_; }
    // The wall seen from the side, when that is no rectangle. Only straight walls can have it.
    void setProfileLoops(std::vector<CurveLoop> loops) { profile_ = std::move(loops); }
    void setStructuralUsage(StructuralWallUsage usage) { usage_ = usage; }

    bool isValid() const override;
    BBox getExtent() const override;
    IFCExtrusion getUncutBody() const override;
    double getThickness() const override { return body_.thickness; }
    std::optional<Plane> getMiddlePlane(const XYZ& near) const override;

private:
    ElementId getHostCategoryId() const override { return OST_Walls; }
    std::unique_ptr<HostObjAttr> makeTypeLike(const HostObjAttr& type) const override;
    Err createHost(const Base& base) override;

    Body body_;
    std::unique_ptr<GCurve> curve_;
    CurveLoop footprint_;
    std::vector<CurveLoop> profile_;
    StructuralWallUsage usage_ = StructuralWallUsage::NonBearing;
};

// From an extruded outline. A sloping one must be extruded straight up or down: the host's slabs have upright edges.
class FloorRoofElementCreator : public HostElementCreator {
public:
    using HostElementCreator::HostElementCreator;
    ~FloorRoofElementCreator() override;

    // The first loop is the outline, the others are holes.
    void setCurveLoops(std::vector<CurveLoop> loops) { loops_ = std::move(loops); }
    void setExtrusion(const XYZ& direction, double depth) { path_ = direction * depth; }

    bool isValid() const override;
    BBox getExtent() const override;
    IFCExtrusion getUncutBody() const override;
    double getThickness() const override;
    std::optional<Plane> getMiddlePlane(const XYZ& near) const override;

protected:
    virtual bool isDrawnAtTop() const = 0;
    virtual Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offset) const = 0;

private:
    Err createHost(const Base& base) override;

    std::vector<CurveLoop> loops_;
    XYZ path_;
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
    Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offset) const override;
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
    Slab& addSlab(ElementId type, ElementId sketch, ElementId level, double offset) const override;
};
