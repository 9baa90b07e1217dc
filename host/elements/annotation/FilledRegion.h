// Areas of a view that are filled with a pattern.
#pragma once

#include "host/document/display/Styles.h"
#include "host/elements/sketch/Sketch.h"
#include "host/geometry/solids/Geometry.h"

class FilledRegionType final : public ElementKind<FilledRegionType, ElementType> {
public:
    FilledRegionType(ElementId fillPattern, PackedColor color);
    ~FilledRegionType() override;

    ElementId getFillPatternId() const { return patternId_; }
    PackedColor getColor() const { return color_; }
    void setColor(PackedColor color);

protected:
    std::span<const KindParameter> getKindParameters() const override;    // the colour

private:
    ElementId patternId_;
    PackedColor color_;
};

class FilledRegion final : public ElementKind<FilledRegion> {
public:
    FilledRegion(ElementId view, ElementId type, ElementId sketch);
    ~FilledRegion() override;

    ElementId getSketchId() const { return sketchId_; }
    ElementId getFillPatternId() const;
    void setAssocLevelId(ElementId id) override;    // the region then moves with the level

protected:
    Err makeGRep(GRep& rep) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId sketchId_;
};

// Makes a region in the shape of a face. Returns null if the face isn't planar, or has an edge that is too short for a
// sketch. Regions with the same pattern and colour share a type.
FilledRegion* createFilledRegion(ADocument& document, ElementId view, ElementId fillPattern, PackedColor color,
                                 const Face& face);
