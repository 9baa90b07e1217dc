// What dimensions and alignments hold on to, and what dimensions measure there. Nothing here moves anything.
//
//   double width;
//   if (Err err = getMeasure(dimension, width)) return err;    // as the model is now
#pragma once

#include "host/elements/components/References.h"

// The edge, curve or plane that the reference names, as one sees it in the plane: a line without ends. Fails for what
// is no line there.
Err getReferencedLine(const ADocument& document, const GeomRef& ref, const Plane& plane, GLine& line);
// The same for a round edge, curve or face.
Err getReferencedArc(const ADocument& document, const GeomRef& ref, const Plane& plane, GArc& arc);

// In feet, or radians for an angle. A linear dimension measures from its first reference to its last. Fails when they
// don't lie as its kind wants them.
Err getMeasure(const Dimension& dimension, double& measure);

// Dimensions of one type look alike.
class DimensionStyle final : public ElementKind<DimensionStyle, ElementType> {
public:
    explicit DimensionStyle(const AString& name) { setName(name); }
    ~DimensionStyle() override;
};

// Says that two lines or planes lie in one place, as somebody saw in a view.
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

// Whether both lie in one place, seen in the plane. Without one they must be planes.
bool refsMatch(const ADocument& document, const GeomRef& first, const GeomRef& second, const Plane* plane);
