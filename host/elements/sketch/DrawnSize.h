// How wide and how high drawn curves are, and how they grow: their sides move apart where there is most room between
// them, so that what is thin stays as thin as it was drawn. A size that comes back brings the shape back.
//
//   if (Err err = sketch.measure(DrawnSize::Width).set(3)) return err;
#pragma once

#include <array>
#include <optional>

#include "host/document/model/Element.h"
#include "host/geometry/curves/GCurve.h"

class CurveElem;

class DrawnSize {
public:
    enum Kind { Width, Height };

    // The width runs level, or along x on a level plane. Only upright planes have a height.
    DrawnSize(std::vector<CurveElem*> curves, const Plane& plane, Kind kind);
    // As for a form that turns about the line: across it, the size is the diameter, and the line stays where it is.
    void turnAbout(const GCurve& line);

    static ElementId getParameter(Kind kind);

    double get() const { return 2 * half_; }    // 0 when there is no such size
    // Both sides move equally far; of a height, the foot stays. Fails, and changes nothing, when a round curve is in
    // the way, or when nothing would be left between the sides.
    Err set(double size) const;

    // Which way each end of a curve goes when the drawing grows: -1, 0 or 1. Curves keep that for both kinds of size,
    // until they are drawn anew.
    using Sides = std::array<signed char, 2>;

private:
    double getPlace(const XYZ& point) const { return vecDot(point, way_) - middle_; }
    std::vector<Sides> decideSides() const;
    double getRadiusOfCircles() const;
    Err setDiameter(double diameter) const;
    Err scaleArc(const GArc& arc, double size) const;

    std::vector<CurveElem*> curves_;
    Kind kind_;
    XYZ way_;                         // null when there is no such size
    double middle_ = 0, half_ = 0;    // along it
    bool turns_ = false;
};

// The parameter for a size of elements that have getSize and setSize.
template <class Class, DrawnSize::Kind kind>
KindParameter sizeParameter() {
    return {DrawnSize::getParameter(kind),
            [](const Element& e) { return ParameterValue(static_cast<const Class&>(e).getSize(kind)); },
            [](Element& e, const ParameterValue& v) { return static_cast<Class&>(e).setSize(kind, v.asDouble()); }};
}
