// Openings in walls, floors, roofs and ceilings. They are elements of their own, unlike the openings of doors and
// windows, and usually move with their host. Rectangles and sketches are cut right through the host, but a
// ComplexOpening may be a recess.
#pragma once

#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DrawnSize.h"

class OpeningBase : public Element, public HostCutter {
public:
    ~OpeningBase() override;

    ElementId getHostId() const override { return hostId_; }
    // The element that fills the opening without cutting one itself, such as a shopfront, or -1. If it moves within the
    // host, so does the opening.
    ElementId getFillingId() const { return fillingId_; }
    void setFillingId(ElementId id);
    virtual void moveBy(const Trf& by) = 0;

    // Makes an opening in a straight wall, between two opposite corners. Returns null for a curved wall, another kind
    // of host, and corners at the same height or at the same place along the wall.
    static OpeningBase* createRectOpening(ADocument& document, const XYZ& corner, const XYZ& oppositeCorner,
                                          ElementId wallId);

protected:
    explicit OpeningBase(ElementId hostId) : hostId_(hostId) {}
    OpeningBase(const OpeningBase&) = default;
    OpeningBase& operator=(const OpeningBase&) = default;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId hostId_, fillingId_;
};

class RectOpening final : public ElementKind<RectOpening, OpeningBase> {
public:
    RectOpening(ElementId wallId, UV low, UV high) : ElementKind(wallId), low_(low), high_(high) {}
    ~RectOpening() override;

    void setCorners(UV low, UV high);
    void moveBy(const Trf& by) override;

    GeomStep::Kind getStepKind() const override { return GeomStep::RectOpening; }
    std::vector<HostCut> getCuts(const HostObj& wall) const override;
    void adaptToLine(const GCurve& oldLine, const GCurve& newLine) override;
    void followWall(const Trf& movement) override;

protected:
    Err makeGRep(GRep& rep) const override;    // a box as deep as the wall is thick

private:
    XYZ getMiddleOn(const GCurve& line) const;
    void putMiddleAt(const XYZ& point, const GCurve& line);    // or at the nearest point of the line

    UV low_, high_;    // distances from the start of the location line, and heights above it
};

// An opening in the shape of a sketch or of other elements. The opening can move with its host, while the sketch or
// elements stay in place.
class DrawnOpening : public OpeningBase {
public:
    ~DrawnOpening() override;

    void moveBy(const Trf& by) override;
    void adaptToLine(const GCurve& oldLine, const GCurve& newLine) override;
    void followWall(const Trf& movement) override;

protected:
    explicit DrawnOpening(const HostObj& host);
    DrawnOpening(const DrawnOpening&) = default;
    DrawnOpening& operator=(const DrawnOpening&) = default;
    Trf getMovement(const HostObj& host) const;    // from the drawn shape to the opening

private:
    Trf referenceFrame_;    // if the host has this coordinate system, the opening is where it was drawn
};

// An opening drawn as a sketch, and cut along its normal.
class Opening final : public ElementKind<Opening, DrawnOpening> {
public:
    Opening(const HostObj& host, ElementId sketchId) : ElementKind(host), sketchId_(sketchId) {}
    ~Opening() override;
    // Returns null if there is no such sketch or host.
    static Opening* create(ADocument& document, ElementId sketchId, ElementId hostId);

    ElementId getSketchId() const { return sketchId_; }

    GeomStep::Kind getStepKind() const override { return GeomStep::SketchCutout; }
    std::vector<HostCut> getCuts(const HostObj& host) const override;

    double getSize(DrawnSize::Kind kind) const;
    Err setSize(DrawnSize::Kind kind, double size);

    Err makeConsistent() override;

protected:
    std::span<const KindParameter> getKindParameters() const override;    // width and height
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId sketchId_;
};

// An opening in the shape of other elements, its voids. It moves with the host, but a void that belongs to a level
// always cuts at its own position.
class ComplexOpening final : public ElementKind<ComplexOpening, DrawnOpening> {
public:
    explicit ComplexOpening(const HostObj& host) : ElementKind(host) {}
    ~ComplexOpening() override;

    const std::vector<ElementId>& getVoidIds() const { return voids_; }
    Err addVoid(ElementId voidId);    // fails if the element's getGeometry returns null

    GeomStep::Kind getStepKind() const override { return GeomStep::BodyCutout; }
    std::vector<HostCut> getCuts(const HostObj& host) const override;

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    std::vector<ElementId> voids_;
};

// Returns what an element's solid cuts out: an extruded outline for a plain prism, or else the solid. Empty if the
// element has no solid.
std::vector<HostCut> getCutsOfVoid(const Element& element);

// Makes an opening in the shape of an element. Fails if the element's getGeometry returns null, or if `hostId` isn't a
// HostObj.
Err voidElementForIFC(ADocument& document, ElementId voidId, ElementId hostId);
