// Curves drawn on a plane, and the elements that are made from them.
//
//   Sketch* sketch = createSketchForCurveLoops(document, outline, plane);
//   Floor& floor = document.add(std::make_unique<Floor>(type, sketch->getId(), level));
//   sketch->setUserId(floor.getId());
#pragma once

#include "host/document/model/ADocument.h"
#include "host/elements/sketch/DrawnSize.h"
#include "host/elements/sketch/LevelBound.h"
#include "host/geometry/curves/CurveLoop.h"

// Where sketches lie: on a plane of their own, or on that of a level, a reference plane or a plan view.
class SketchPlane final : public ElementKind<SketchPlane, LevelBound> {
public:
    explicit SketchPlane(const Plane& plane) : plane_(plane) {}
    explicit SketchPlane(ElementId planeOwner) : planeOwner_(planeOwner) {}
    ~SketchPlane() override;

    // Of a view's sketch plane, the view is the owner too.
    Plane getPlane() const;
    ElementId getPlaneOwnerId() const { return planeOwner_; }
    // The sketch that alone uses the plane, which goes with it; -1 for a plane that anybody may draw on.
    ElementId getSketchId() const { return sketchId_; }
    void setSketchId(ElementId sketch);
    void moveBy(const Trf& by);

protected:
    void listParents(std::vector<ElementId>& parents) const override;
    void rise(double height) const override { plane_ = plane_.transformedPlane(Trf::translation({0, 0, height})); }

private:
    mutable Plane plane_;
    ElementId planeOwner_, sketchId_;
};

SketchPlane& createNewSketchPlane(ADocument& document, const Plane& plane);

// What else a curve of a sketch means: a slope arrow, a riser.
class CurveUserData {
public:
    virtual ~CurveUserData();
    virtual std::unique_ptr<CurveUserData> copy() const = 0;
};

// A curve that is an element. On its own it can be seen; in a sketch it only describes.
class CurveElem final : public ElementKind<CurveElem, LevelBound> {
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
    ElementId getSketchAny() const { return sketch_; }    // -1 when it stands alone
    ElementId getGStyleId() const { return gStyle_; }
    void setGStyleId(ElementId id);
    const CurveUserData* getUserData() const { return userData_.get(); }
    void setUserData(std::unique_ptr<CurveUserData> data);

    double getSize(DrawnSize::Kind kind) const { return measure(kind).get(); }
    Err setSize(DrawnSize::Kind kind, double size) { return measure(kind).set(size); }
    using KnownSides = std::array<std::optional<DrawnSize::Sides>, 2>;    // for each kind of size
    const KnownSides& getSides() const { return sides_; }
    void setSides(const KnownSides& sides);

protected:
    Err makeGRep(GRep& rep) const override;
    std::span<const KindParameter> getKindParameters() const override;    // width and height
    void listParents(std::vector<ElementId>& parents) const override;
    void rise(double height) const override;

private:
    DrawnSize measure(DrawnSize::Kind kind) const;
    void changeDrawing();

    AnyCurve curve_;
    ElementId sketchPlane_, sketch_, gStyle_;
    KnownSides sides_;
    std::unique_ptr<CurveUserData> userData_;
};

class Sketch final : public ElementKind<Sketch> {
public:
    explicit Sketch(ElementId sketchPlane) : sketchPlane_(sketchPlane) {}
    ~Sketch() override;

    ElementId getSketchPlaneId() const { return sketchPlane_; }
    Plane getPlane() const;
    XYZ getNorm() const { return getPlane().getNorm(); }

    // The element that is made from the sketch; the sketch goes with it.
    ElementId getUser() const { return user_; }
    void setUserId(ElementId user);

    // With its plane and its curves.
    void moveToFamily(ElementId family);

    const std::vector<ElementId>& getCurveIds() const;
    // The same curves, which needn't become elements for it.
    std::vector<const GCurve*> getCurves() const;
    // The sketch goes where the level goes. Those of floors and walls needn't: their elements take the
    // height from their own.
    void setAssocLevelId(ElementId id) override;
    // The number that a curve of the sketch carries: faces made from it remember it (FaceHist::second).
    ElementId getCurveElementIdFromTag(int tag) const;    // -1 for none
    // Closed loops in the order in which they were drawn, then what stays open. Where a line is drawn back over the one
    // before, as happens by hand, the loop turns round earlier.
    Err getCurveLoops(std::vector<CurveLoop>& closed, std::vector<CurveLoop>* open = nullptr) const;

    // Without one of its curves, such as an axis.
    DrawnSize measure(DrawnSize::Kind kind, ElementId without = {}) const;

    // Null for a curve that is too short or leaves the plane.
    CurveElem* addCurve(const GCurve& curve);
    // The same for curves that are known to be sound. Those in a family that isn't being edited become elements when
    // somebody asks for one, as hardly anybody does after an import, which draws hundreds of thousands.
    void addLoop(CurveLoop loop);
    // With its plane, when that is its own; otherwise the curves should stay in it.
    void moveBy(const Trf& by);

private:
    ElementId sketchPlane_, user_;
    std::vector<ElementId> curves_;    // each curve's number is its place
    // What becomes elements. Roll-backs may bring back what has, and then its ids are no longer reserved.
    mutable std::vector<std::shared_ptr<const CurveLoop>> drawn_;

protected:
    void listParents(std::vector<ElementId>& parents) const override;
};

// Puts curves head to tail, whatever their order and direction. Hands out the closed loops, and what stays open.
void chainCurves(std::vector<std::unique_ptr<GCurve>> curves, std::vector<CurveLoop>& closed,
                 std::vector<CurveLoop>* open = nullptr);

// Whether a body can be made over the sketch: 0, or what is wrong with it. A sketch that isn't there is an empty one.
struct SketchRules {
    bool mayHaveOpenLines = false;
    bool mayLoopsMeet = false;    // as a hole that reaches over the edge
};
Err checkSketch(const Sketch* sketch, const SketchRules& rules = {});
// The rules for walls, floors and roofs.
inline constexpr SketchRules kHostSketchRules{.mayHaveOpenLines = true, .mayLoopsMeet = true};

// All curves or none.
Err addCurveLoopToSketch(const CurveLoop& loop, Sketch& sketch);
CurveElem* addGCurveToSketchAsCurveElem(const GCurve& curve, Sketch& sketch);

// On the plane, or on that of the first loop. Null, and nothing is left behind, when a loop is refused.
Sketch* createSketchForCurveLoops(ADocument& document, std::span<const CurveLoop> loops, const Plane* plane = nullptr);

// An empty one on a copy of a sketch plane, on which others may go on drawing, or on a level or reference plane. Null
// when there is no such plane.
Sketch* createSketchOnPlane(ADocument& document, ElementId plane);
