// Sketches: curves on a plane, from which elements are made.
//
//   Sketch* sketch = createSketchForCurveLoops(document, outline, &plane);
//   Floor& floor = document.add(std::make_unique<Floor>(type, sketch->getId(), level));
//   sketch->setUserId(floor.getId());
#pragma once

#include "host/document/model/ADocument.h"
#include "host/elements/sketch/DrawnSize.h"
#include "host/elements/sketch/LevelBoundElem.h"
#include "host/geometry/curves/CurveLoop.h"

// The plane of a sketch: its own, or that of a level, a reference plane or a plan view.
class SketchPlane final : public ElementKind<SketchPlane, LevelBoundElem> {
public:
    explicit SketchPlane(const Plane& plane) : plane_(plane) {}
    explicit SketchPlane(ElementId planeOwner) : planeOwner_(planeOwner) {}
    ~SketchPlane() override;

    Plane getPlane() const;
    ElementId getPlaneOwnerId() const { return planeOwner_; }    // a level, reference plane or view, or -1
    // The only sketch on the plane, or -1 if others may use the plane. The plane is deleted with this sketch.
    ElementId getSketchId() const { return sketchId_; }
    void setSketchId(ElementId sketch);
    void moveBy(const Trf& by);

protected:
    void listParents(std::vector<ElementId>& parents) const override;
    void raiseBy(double height) const override { plane_ = plane_.transformedPlane(Trf::translation({0, 0, height})); }

private:
    mutable Plane plane_;
    ElementId planeOwner_, sketchId_;
};

SketchPlane& createNewSketchPlane(ADocument& document, const Plane& plane);

// A further meaning of a sketch curve, such as a slope arrow or a riser.
class CurveUserData {
public:
    virtual ~CurveUserData();
    virtual std::unique_ptr<CurveUserData> copy() const = 0;
};

// A curve as an element. Curves of a sketch aren't visible.
class CurveElem final : public ElementKind<CurveElem, LevelBoundElem> {
public:
    CurveElem(std::unique_ptr<GCurve> curve, ElementId sketchPlane, ElementId sketch = {});
    CurveElem(const CurveElem& other);
    CurveElem& operator=(const CurveElem& other);
    ~CurveElem() override;

    const GCurve* getCurve() const {
        followLevel();
        return curve_.get();
    }
    void setCurve(std::unique_ptr<GCurve> curve);
    void move(const XYZ& by);
    ElementId getSketchPlaneId() const { return sketchPlane_; }
    ElementId getSketchAny() const { return sketch_; }    // the sketch that the curve belongs to, or -1
    ElementId getGStyleId() const { return gStyle_; }
    void setGStyleId(ElementId id);
    const CurveUserData* getUserData() const { return userData_.get(); }
    void setUserData(std::unique_ptr<CurveUserData> data);

    double getSize(DrawnSize::Kind kind) const { return measure(kind).get(); }
    Err setSize(DrawnSize::Kind kind, double size) { return measure(kind).set(size); }
    using EndMovesBySize = std::array<std::optional<DrawnSize::EndMoves>, 2>;    // for each kind of size
    const EndMovesBySize& getEndMoves() const { return endMoves_; }
    void setEndMoves(const EndMovesBySize& endMoves);

protected:
    Err makeGRep(GRep& rep) const override;
    std::span<const KindParameter> getKindParameters() const override;
    void listParents(std::vector<ElementId>& parents) const override;
    void raiseBy(double height) const override;

private:
    DrawnSize measure(DrawnSize::Kind kind) const;
    void changeDrawing();

    AnyCurve curve_;
    ElementId sketchPlane_, sketch_, gStyle_;
    EndMovesBySize endMoves_;
    std::unique_ptr<CurveUserData> userData_;
};

class Sketch final : public ElementKind<Sketch> {
public:
    explicit Sketch(ElementId sketchPlane) : sketchPlane_(sketchPlane) {}
    ~Sketch() override;

    ElementId getSketchPlaneId() const { return sketchPlane_; }
    Plane getPlane() const;
    XYZ getNorm() const { return getPlane().getNorm(); }

    // The element made from the sketch, or -1. The sketch is deleted with this element.
    ElementId getUser() const { return user_; }
    void setUserId(ElementId user);

    // Moves the sketch to a family, with its plane and curves.
    void moveToFamily(ElementId family);

    const std::vector<ElementId>& getCurveIds() const;    // makes the elements of all curves
    // Returns all curves, but makes no elements for them.
    std::vector<const GCurve*> getCurves() const;
    // Makes the sketch move with the level. Sketches of floors and walls needn't, because these elements determine
    // their height themselves.
    void setAssocLevelId(ElementId id) override;
    // Finds a curve by its number, which faces store in FaceHist::tag.
    ElementId getCurveElementIdFromTag(int tag) const;    // -1 for none
    // Returns closed loops and, in `open`, chains that stay open. If a line of a loop runs back over the one before, as
    // in drawings by hand, the part that is drawn twice is left out.
    Err getCurveLoops(std::vector<CurveLoop>& closed, std::vector<CurveLoop>* open = nullptr) const;

    // Measures all curves except `excludedId`, such as an axis.
    DrawnSize measure(DrawnSize::Kind kind, ElementId excludedId = {}) const;

    // Returns null if the curve is too short or leaves the plane.
    CurveElem* addCurve(const GCurve& curve);
    // Adds curves that are known to be valid. In a family that isn't being edited, they only become elements when one
    // is needed: an import draws hundreds of thousands, and hardly any are needed.
    void addLoop(CurveLoop loop);
    // Moves the curves, and the plane unless other elements may use it. If it stays, the curves must not leave it.
    void moveBy(const Trf& by);

private:
    ElementId sketchPlane_, user_;
    std::vector<ElementId> curveIds_;    // by the number of the curve
    // Curves that aren't elements yet, but have reserved ids. After a roll-back, the list may also contain curves that
    // have become elements. Their ids are no longer reserved.
    mutable std::vector<std::shared_ptr<const CurveLoop>> pendingLoops_;

protected:
    void listParents(std::vector<ElementId>& parents) const override;
};

// Connects curves end to end, and reverses them if necessary. Chains that don't close go to `open`.
void chainCurves(std::vector<std::unique_ptr<GCurve>> curves, std::vector<CurveLoop>& closed,
                 std::vector<CurveLoop>* open = nullptr);

// Options for sketches that may contain more than separate closed loops.
struct SketchRules {
    bool mayHaveOpenLines = false;
    bool mayLoopsMeet = false;    // for example, a floor's opening may cross its edge
};
// Returns 0 if the sketch is valid, or one of the kSketch… codes. A missing sketch counts as empty.
Err checkSketch(const Sketch* sketch, const SketchRules& rules = {});
// The rules for walls, slabs and their openings.
inline constexpr SketchRules kHostSketchRules{.mayHaveOpenLines = true, .mayLoopsMeet = true};

// Fails, and adds no curves, if one of them is too short or leaves the sketch's plane.
Err addCurveLoopToSketch(const CurveLoop& loop, Sketch& sketch);
CurveElem* addGCurveToSketchAsCurveElem(const GCurve& curve, Sketch& sketch);

// Makes a sketch on the plane or, if that is null, on the plane of the first loop. Returns null, and adds nothing, if
// there is no such plane, or if a curve is too short or leaves it.
Sketch* createSketchForCurveLoops(ADocument& document, std::span<const CurveLoop> loops, const Plane* plane = nullptr);

// Makes an empty sketch on a level or reference plane, or on a copy of a sketch plane, so that others can still use the
// original. Returns null if there is no such plane.
Sketch* createSketchOnPlane(ADocument& document, ElementId planeId);
