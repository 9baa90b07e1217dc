// Dimension types, alignments, and functions that measure dimensions. Dimensions and alignments never move elements.
//
//   double width;
//   if (Err err = getMeasure(dimension, width)) return err;    // as the model is now
#pragma once

#include "host/elements/components/References.h"

// Returns the referenced edge, curve, flat face or datum plane as an infinite line in `plane`. Fails if it is no line
// there.
Err getReferencedLine(const ADocument& document, const GeomRef& ref, const Plane& plane, GLine& line);
// Returns the referenced round edge, curve or face as an arc in `plane`. Fails if it is no arc there.
Err getReferencedArc(const ADocument& document, const GeomRef& ref, const Plane& plane, GArc& arc);

// Measures a length in feet or an angle in radians. A linear dimension measures from its first reference to its last.
// Fails if the references don't suit the dimension's kind.
Err getMeasure(const Dimension& dimension, double& measure);

// The type of a dimension.
class DimensionStyle final : public ElementKind<DimensionStyle, ElementType> {
public:
    explicit DimensionStyle(const AString& name) { setName(name); }
    ~DimensionStyle() override;
};

// States that two lines or planes coincide in a view.
class Alignment final : public ElementKind<Alignment> {
public:
    Alignment(ElementId view, const GeomRef& first, const GeomRef& second);
    ~Alignment() override;

    const GeomRef& getRef(int i) const { return refs_[i]; }

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    GeomRef refs_[2];
};

// Whether both references are seen as the same infinite line in `plane`. If `plane` is null, returns whether both are
// planes that coincide.
bool refsMatch(const ADocument& document, const GeomRef& first, const GeomRef& second, const Plane* plane);
