// Floors, ceilings and roofs: slabs with the thickness of their type's layers and the outline of a sketch.
//
//   Sketch* sketch = createSketchForCurveLoops(document, outline);
//   Floor& floor = document.add(std::make_unique<Floor>(type, sketch->getId(), level));
//   sketch->setUserId(floor.getId());
//
// The sketch outlines the top of a floor, or the underside of a ceiling or roof. Its own height doesn't matter, because
// the slab's height is relative to the level. Loops side by side are separate parts of the slab, and a loop inside a
// part is an opening.
#pragma once

#include "host/elements/shells/HostObj.h"
#include "host/elements/sketch/Sketch.h"

// Makes a line in a slab's sketch its slope arrow. The heights of the slab's plane above its level, at the arrow's
// start and end, replace the offset.
class SlopeCurveData final : public CurveUserData {
public:
    SlopeCurveData(double tailHeight, double headHeight) : tailHeight(tailHeight), headHeight(headHeight) {}
    ~SlopeCurveData() override;
    std::unique_ptr<CurveUserData> copy() const override { return std::make_unique<SlopeCurveData>(*this); }

    double tailHeight, headHeight;
};

class Slab : public HostObj, public HostCutter {
public:
    ~Slab() override;

    ElementId getSketchId() const { return sketchId_; }
    double getLevelOffset() const { return levelOffset_; }
    void setLevelOffset(double offset);
    // Returns the plane of the side that users draw: the top of a floor, or the underside of a ceiling or roof. The
    // normal points up.
    Plane getPlane() const;
    std::optional<Plane> getMiddlePlane(const XYZ& near) const override;
    const Trf& getMovementInPlan() const { return movementInPlan_; }    // since the slab was drawn
    Trf getPlacement() const override;
    Err moveBy(const Trf& by) override;
    // The plane of the top or underside, and the outlines of all parts there, without openings.
    Plane getSidePlane(bool top) const;
    std::vector<CurveLoop> getOutlines(bool top) const;

    // The cuts of a slab trim attached walls where they would extend beyond it.
    GeomStep::Kind getStepKind() const override { return GeomStep::TrimAtSlab; }
    std::vector<HostCut> getCuts(const HostObj& wall) const override;

    std::unique_ptr<ExtrusionHelper> getExtrusionHelper() const override;

    // Fails if the sketch has no outline, or if one of its loops intersects itself or is vertical.
    Err makeConsistent() override;

protected:
    Slab(ElementId category, ElementId type, ElementId sketch, ElementId level, double levelOffset);
    Slab(const Slab&) = default;
    Slab& operator=(const Slab&) = default;

    virtual bool isDrawnAtTop() const { return false; }
    Err makeBody(Geometry& body, std::vector<HostCut>& cuts) const final;
    Range getSides(double width) const final;    // a thicker slab grows away from the side that is drawn
    bool startsWithFirstLayer() const final { return isDrawnAtTop(); }
    void listParents(std::vector<ElementId>& parents) const override;

private:
    double getOffsetToOtherSide() const;    // vertically from the side that users draw to the other one

    ElementId sketchId_;
    double levelOffset_;
    Trf movementInPlan_;
};

class CeilingAndFloor : public Slab {
public:
    ~CeilingAndFloor() override;

protected:
    using Slab::Slab;
    std::span<const KindParameter> getKindParameters() const override;
};

class Floor final : public ElementKind<Floor, CeilingAndFloor> {
public:
    Floor(ElementId type, ElementId sketch, ElementId level, double levelOffset = 0);
    ~Floor() override;

protected:
    bool isDrawnAtTop() const override { return true; }
};

class Ceiling final : public ElementKind<Ceiling, CeilingAndFloor> {
public:
    Ceiling(ElementId type, ElementId sketch, ElementId level, double levelOffset = 0);
    ~Ceiling() override;

    double getThickness() const { return getHostWidth(); }
};

// The three kinds of roof only differ in exports. All of them are drawn as a sketch.
class RoofBase : public Slab {
public:
    ~RoofBase() override;

protected:
    RoofBase(ElementId type, ElementId sketch, ElementId level, double levelOffset);
    std::span<const KindParameter> getKindParameters() const override;
};

class Roof final : public ElementKind<Roof, RoofBase> {
public:
    Roof(ElementId type, ElementId sketch, ElementId level, double levelOffset = 0)
        : ElementKind(type, sketch, level, levelOffset) {}
    ~Roof() override;
};

class ProfileRoof final : public ElementKind<ProfileRoof, RoofBase> {
public:
    ProfileRoof(ElementId type, ElementId sketch, ElementId level, double levelOffset = 0)
        : ElementKind(type, sketch, level, levelOffset) {}
    ~ProfileRoof() override;
};

class FaceRoof final : public ElementKind<FaceRoof, RoofBase> {
public:
    FaceRoof(ElementId type, ElementId sketch, ElementId level, double levelOffset = 0)
        : ElementKind(type, sketch, level, levelOffset) {}
    ~FaceRoof() override;
};
