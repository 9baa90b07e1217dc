// Connected curves: an outline, a hole or a path. The loop owns its curves.
//
//   CurveLoop outline = CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 8, 0}, {0, 8, 0}});
//   Plane plane;
//   if (Err err = outline.getPlane(plane)) return err;    // the loop runs counter-clockwise about the plane's normal
//   for (const GCurve& curve : outline) draw(curve);
//
// A closed loop may be a single curve, such as a full circle.
#pragma once

#include <iterator>
#include <span>

#include "host/geometry/curves/GCurve.h"

template <class Curve>
class CurveLoopIterOf {
public:
    using iterator_category = std::random_access_iterator_tag;
    using value_type = Curve;
    using difference_type = std::ptrdiff_t;
    using pointer = Curve*;
    using reference = Curve&;

    CurveLoopIterOf() = default;
    explicit CurveLoopIterOf(const std::unique_ptr<GCurve>* at) : at_(at) {}
    reference operator*() const { return **at_; }
    pointer operator->() const { return at_->get(); }
    CurveLoopIterOf& operator++() {
        ++at_;
        return *this;
    }
    CurveLoopIterOf operator++(int) { return CurveLoopIterOf(at_++); }
    CurveLoopIterOf& operator+=(difference_type n) {
        at_ += n;
        return *this;
    }
    friend difference_type operator-(CurveLoopIterOf a, CurveLoopIterOf b) { return a.at_ - b.at_; }
    friend bool operator==(CurveLoopIterOf, CurveLoopIterOf) = default;

private:
    const std::unique_ptr<GCurve>* at_ = nullptr;
};
using CurveLoopIter = CurveLoopIterOf<GCurve>;
using CurveLoopCIter = CurveLoopIterOf<const GCurve>;

class CurveLoop {
public:
    CurveLoop() = default;
    explicit CurveLoop(bool isOpen) : open_(isOpen) {}
    CurveLoop(const CurveLoop& other);
    CurveLoop& operator=(const CurveLoop& other);
    CurveLoop(CurveLoop&&) noexcept = default;
    CurveLoop& operator=(CurveLoop&&) noexcept = default;

    // Returns a closed polygon. Its sides have the ids 0, 1, 2 …
    static CurveLoop polygon(std::span<const XYZ> points);
    static CurveLoop polygon(std::initializer_list<XYZ> points) { return polygon({points.begin(), points.size()}); }

    // --- the curves ---
    int numCurves() const { return static_cast<int>(curves_.size()); }
    bool isEmpty() const { return curves_.empty(); }
    GCurve& operator[](int i) { return *curves_[i]; }
    const GCurve& operator[](int i) const { return *curves_[i]; }
    GCurve* first() { return isEmpty() ? nullptr : curves_.front().get(); }
    const GCurve* first() const { return isEmpty() ? nullptr : curves_.front().get(); }
    GCurve* last() { return isEmpty() ? nullptr : curves_.back().get(); }
    const GCurve* last() const { return isEmpty() ? nullptr : curves_.back().get(); }
    CurveLoopIter begin() { return CurveLoopIter(curves_.data()); }
    CurveLoopIter end() { return CurveLoopIter(curves_.data() + curves_.size()); }
    CurveLoopCIter begin() const { return CurveLoopCIter(curves_.data()); }
    CurveLoopCIter end() const { return CurveLoopCIter(curves_.data() + curves_.size()); }

    void append(std::unique_ptr<GCurve> curve) { curves_.push_back(std::move(curve)); }
    void append(const GCurve& curve) { curves_.push_back(curve.copy()); }
    void insertAfter(int index, std::unique_ptr<GCurve> curve);    // -1 inserts at the front
    std::unique_ptr<GCurve> removeCurveFromLoop(int index);
    void shiftCurves(int by);    // curve `by` becomes the first

    // --- open or closed ---
    bool isOpen() const { return open_; }
    void setIsOpen(bool isOpen) { open_ = isOpen; }
    // Makes the loop closed if the last curve ends where the first one starts, and open otherwise.
    void updateCurveLoopOpenStatus();
    // Whether each curve starts where the one before it ends, and in a closed loop also the first one. Returns false
    // for an empty loop.
    bool isContinuousWithinTolerance(double tolerance = kVertexTolerance) const;
    // Whether the loop is continuous, with finite ends and only curves longer than kVertexTolerance.
    bool isValid() const;

    // --- whole-loop changes ---
    std::unique_ptr<CurveLoop> copy() const { return std::make_unique<CurveLoop>(*this); }
    void flip();
    void move(const XYZ& by);
    // Only fails if a curve collapses, and then leaves the loop unchanged.
    Err transform(const Trf& trf);
    // Applies a transform that can't make a curve collapse, such as a rotation.
    void place(const Trf& trf) { (void)transform(trf); }
    std::unique_ptr<CurveLoop> transformLoop(const Trf& trf) const;    // null if it fails
    // Reverses curves so that each starts where the one before ends. Fails if they don't connect, and changes nothing.
    Err flipCurvesToMakeContinuous();
    // Extends or trims adjacent curves until they meet, for example after an offset. Fails, and changes nothing, if two
    // don't meet in a point, or if nothing would be left of a curve.
    Err trimCurvesToNbrs();
    // Merges consecutive lines with the same direction. Fails, and changes nothing, if a closed loop would become a
    // single line.
    Err aggregateAdjacentCurves();

    // --- measures ---
    // Finds the plane about whose normal the loop runs counter-clockwise. Its x axis follows the first line. Fails if
    // the curves aren't coplanar. Collinear curves lie in many planes: one is returned, and `notUnique` is set.
    Err getPlane(Plane& plane, bool* notUnique = nullptr) const;
    bool isCCW(const XYZ& normal) const;
    // Returns a vector about which the loop runs counter-clockwise. Its length is the enclosed area.
    XYZ getAreaVector() const;
    // Whether the loop is a rectangle in the plane, with sides along its axes. If so, `a` is the corner with the lowest
    // u and v, and `b` the one with the highest.
    bool isRectangular(const Plane& plane, UV& a, UV& b) const;
    double exactLengthSlowlyComputed() const;    // approximate for ellipses and splines
    BBox getBBox() const;                        // exact, except for polycurves and splines
    // Returns the corners and the points along curves, without a repeated first point.
    std::vector<XYZ> tessellate(const TessEpsCntrl& control = {}) const;

private:
    std::vector<std::unique_ptr<GCurve>> curves_;
    bool open_ = false;
};

// --- functions for loops ---------------------------------------------------------------------------------

struct CheckAndFlipCurveLoopsOptions {
    bool checksHoles = true;    // refuse holes that aren't inside the outer loop, or that meet or contain each other
};

// Orients an outline and its holes for an extrusion: the first loop counter-clockwise about the direction, the others
// clockwise. The loops may lie at different heights. Fails, and changes nothing, if a loop is open, invalid or seen
// edge-on, or if the options refuse a hole.
Err checkAndFlipCurveLoops(std::span<CurveLoop> loops, const XYZ& direction,
                           const CheckAndFlipCurveLoopsOptions& options = {});

namespace CurveLoopUtilities {
// Computes the area of the largest loop minus that of the others, whatever their order and orientation. With a plane,
// areas are projected onto it. Fails if there are no loops, or if one is empty or open.
Err computeAreaOfCurveLoops(std::span<const CurveLoop> loops, double& area, const Plane* plane = nullptr);
}    // namespace CurveLoopUtilities

// Groups each outer loop with the holes in it, as seen along the direction. Loops inside holes are outer again. The
// order of the outer loops stays the same.
std::vector<std::vector<CurveLoop>> groupCurveLoops(std::vector<CurveLoop> loops, const XYZ& direction);

// Whether the loop crosses or touches itself. Returns true for a closed loop that isn't flat, or that encloses nothing,
// and false for an open one that isn't flat.
bool curveLoopIntersectsSelf(const CurveLoop& loop);

// Whether the loop has hardly any area as seen along the normal, for example because it is seen edge-on, or is on
// average no wider than kVertexTolerance.
bool isCurveLoopDegenerate(const CurveLoop& loop, const XYZ& normal);

// Removes curves no longer than kVertexTolerance, and stretches adjacent lines to close the gaps. Fails with
// kDegenerateCurve, and changes nothing, if no curve is left or a closed loop encloses nothing.
Err removeShortCurvesFromLoop(CurveLoop& loop);

// Projects the loop onto the plane along a direction. Fails if the direction is parallel to the plane, or if a line,
// arc or ellipse collapses.
Err projectCurveLoopOntoSurface(const Plane& plane, const CurveLoop& loop, const XYZ& direction, CurveLoop& projected);
