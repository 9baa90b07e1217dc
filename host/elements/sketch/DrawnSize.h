// The width or height of a drawing. If it changes, thin parts, such as the frame of a window, keep their thickness.
// Setting a former size restores the shape.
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

    // The width is horizontal, or along x on a horizontal plane. Only drawings on vertical planes have a height.
    DrawnSize(std::vector<CurveElem*> curves, const Plane& plane, Kind kind);
    // Call this for a shape that is revolved about the line. The size across the line is then the diameter, and the
    // line stays in place. If the line is oblique to the size's direction, there is no such size.
    void setRevolutionAxis(const GCurve& line);

    static ElementId getParameter(Kind kind);

    double get() const { return 2 * halfSize_; }    // 0 when there is no such size
    // A width grows equally on both sides, and a height only upwards, unless it is the diameter of a revolved shape.
    // Fails, and changes nothing, if the drawing can't have this size, for example because a round curve is in the way.
    Err set(double size) const;

    // How the start and the end of a curve move, relative to the drawing's middle, when the drawing grows: 1 in the
    // direction of the size, -1 against it, 0 not at all. A curve keeps this for each kind of size until it is redrawn.
    using EndMoves = std::array<signed char, 2>;

private:
    double getOffsetFromMiddle(const XYZ& point) const { return vecDot(point, direction_) - middle_; }
    std::vector<EndMoves> decideEndMoves() const;
    double getRadiusOfCircles() const;
    Err setDiameter(double diameter) const;
    Err scaleArc(const GArc& arc, double size) const;

    std::vector<CurveElem*> curves_;
    Kind kind_;
    XYZ direction_;                       // a null vector if there is no such size
    double middle_ = 0, halfSize_ = 0;    // along the direction
    bool isRevolved_ = false;
};

// The parameter for a size of elements that have getSize and setSize.
template <class Class, DrawnSize::Kind kind>
KindParameter sizeParameter() {
    return {DrawnSize::getParameter(kind),
            [](const Element& e) { return ParameterValue(static_cast<const Class&>(e).getSize(kind)); },
            [](Element& e, const ParameterValue& v) { return static_cast<Class&>(e).setSize(kind, v.asDouble()); }};
}
