// Curves head to tail: the outline of a profile, a hole, a path. The loop owns its curves.
//
//   CurveLoop outline = CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 8, 0}, {0, 8, 0}});
//   Plane plane;
//   if (Err err = outline.getPlane(plane)) return err;    // the loop runs counter-clockwise about its normal
//   for (const GCurve& curve : outline) draw(curve);
//
// A closed loop may be a single full circle or ellipse.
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

    // Lines between the points and back to the first, with the ids 0, 1, 2 …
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
    void insertAfter(int index, std::unique_ptr<GCurve> curve);    // -1 puts it first
    std::unique_ptr<GCurve> removeCurveFromLoop(int index);
    void shiftCurves(int by);    // curve `by` becomes the first

    // --- open or closed ---
    bool isOpen() const { return open_; }
    void setIsOpen(bool isOpen) { open_ = isOpen; }
    // Closed when the last curve ends within a vertex of where the first starts.
    void updateCurveLoopOpenStatus();
    // Every curve starts where the one before it ends, in a closed loop the first one too.
    bool isContinuousWithinTolerance(double tolerance = kVertexTolerance) const;
    // Continuous, of finite points, and without curves shorter than a vertex.
    bool isValid() const;

    // --- whole-loop changes ---
    std::unique_ptr<CurveLoop> copy() const { return std::make_unique<CurveLoop>(*this); }
    void flip();
    void move(const XYZ& by);
    // Fails when a curve is flattened to nothing, and then changes nothing.
    Err transform(const Trf& trf);
    // The same from one frame into another. That only turns and moves, so it can't fail.
    void place(const Trf& trf) { (void)transform(trf); }
    std::unique_ptr<CurveLoop> transformLoop(const Trf& trf) const;    // null when it fails
    // Turns curves round until they follow each other. Fails when they don't connect, and changes nothing.
    Err flipCurvesToMakeContinuous();
    // Prolongs or cuts neighbours until they meet, as after an offset. Fails when two don't, and changes nothing.
    Err trimCurvesToNbrs();
    // Joins lines that go on in the same direction. Fails when nothing would be left.
    Err aggregateAdjacentCurves();

    // --- measures ---
    // The plane whose normal sees the loop run counter-clockwise; its x axis follows the first straight curve.
    // Fails when the curves don't lie in one plane. Curves along one line have many planes: one of them comes
    // back, and `notUnique` is set.
    Err getPlane(Plane& plane, bool* notUnique = nullptr) const;
    bool isCCW(const XYZ& normal) const;
    // The enclosed area, as the length of a vector about which the loop runs counter-clockwise.
    XYZ getAreaVector() const;
    // Whether the loop is a rectangle along the plane's axes, and two of its opposite corners.
    bool isRectangular(const Plane& plane, UV& a, UV& b) const;
    double exactLengthSlowlyComputed() const;
    BBox getBBox() const;    // tight
    // Corners and points on curves, without the repeated first point.
    std::vector<XYZ> tessellate(const TessEpsCntrl& control = {}) const;

private:
    std::vector<std::unique_ptr<GCurve>> curves_;
    bool open_ = false;
};

// --- several loops: the first is the outer one, the others are holes -------------------------------------

struct CheckAndFlipCurveLoopsOptions {
    bool holesInside = true;    // refuse holes that lie outside the outer loop or each other, or cross
};

// Turns the outer loop counter-clockwise and the holes clockwise about the direction. Loops at different heights
// are judged as the direction sees them. Fails for loops that no extrusion can take, and changes nothing.
Err checkAndFlipCurveLoops(std::span<CurveLoop> loops, const XYZ& direction,
                           const CheckAndFlipCurveLoopsOptions& options = {});

namespace CurveLoopUtilities {
// The outer loop's area less that of the holes, whatever their directions. With a plane, as seen along its normal.
Err computeAreaOfCurveLoops(std::span<const CurveLoop> loops, double& area, const Plane* plane = nullptr);
}    // namespace CurveLoopUtilities

// Each outer loop with the holes in it, in the order in which the outer ones came. Loops inside holes are outer again.
std::vector<std::vector<CurveLoop>> groupCurveLoops(std::vector<CurveLoop> loops, const XYZ& direction);

// Whether the loop crosses or touches itself. A closed one may also run back on itself and enclose nothing; an open one
// may wind through space, where it never does.
bool curveLoopIntersectsSelf(const CurveLoop& loop);

// Whether it encloses nothing, seen along the normal: it stands on edge there, or is nowhere wider than a vertex.
bool isCurveLoopDegenerate(const CurveLoop& loop, const XYZ& normal);

// Drops curves shorter than a vertex and joins their neighbours. Fails with 9 when the loop would vanish.
Err removeShortCurvesFromLoop(CurveLoop& loop);

// Moves the loop onto the plane along a direction. Fails for a direction along the plane.
Err projectCurveLoopOntoSurface(const Plane& plane, const CurveLoop& loop, const XYZ& direction, CurveLoop& projected);
