// Solids of families that turn or follow a path.
//
//   auto& handle = document.add(std::make_unique<SweepElem>(SweepPath{.sketchId = path->getId()}, SweepProfile{.sketchId = circle->getId()}));
#pragma once

#include "host/elements/components/Family.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/References.h"
#include "host/elements/sketch/DatumPlane.h"

// Turns its sketch about an axis in the sketch's plane, from one angle to another; at angle 0 it is where it was drawn.
class RevolutionElem final : public ElementKind<RevolutionElem, GenSweep> {
public:
    RevolutionElem(ElementId sketch, double start, double end)
        : ElementKind(std::vector{sketch}), angles_{start, end} {}
    ~RevolutionElem() override;

    ElementId getSketchId() const { return GenSweep::getSketchId(0); }
    double getAngle(int end) const { return angles_[end]; }
    void setAngle(int end, double angle);
    // A straight curve element. Fails for any other.
    Err setAxisOfRotation(ElementId curveElem);

    Err checkSketchValidity() const override;

protected:
    std::optional<DrawnSize> measure(DrawnSize::Kind kind) const override;    // across the axis, the diameter
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    double angles_[2];
    ElementId axisId_;
};

// What a profile is carried along: the curves of a sketch, or edges and curve elements that are there
// already, head to tail.
struct SweepPath {
    ElementId sketchId;
    std::vector<GeomRef> picks;    // count when there is no sketch

    // One chain, closed or not, and what counts as upwards across it: the normal of its plane. Fails for anything else.
    Err getCurves(const ADocument& document, CurveLoop& path, XYZ& up) const;
    void listParents(std::vector<ElementId>& parents) const;
};

// A plane across one of the path's curves, to draw a profile on. It follows the path: its normal goes along it, and its
// y axis points upwards.
class ProfileRefPlane final : public ElementKind<ProfileRefPlane, DatumPlane> {
public:
    // 0 is the start of the curve, 1 its end.
    ProfileRefPlane(const SweepPath& path, int curve, double position)
        : ElementKind(Plane()), path_(path), curve_(curve), position_(position) {}
    ~ProfileRefPlane() override;

    Plane getPlane() const override;
    // The element that the profile belongs to; the plane goes with it.
    void setUserId(ElementId user);

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepPath path_;
    ElementId user_;
    int curve_;
    double position_;
};

// What users dimension a profile against: a plane through the middle of its plane, at right angles to one of the axes
// there. It follows that plane.
class ProfileCentrePlane final : public ElementKind<ProfileCentrePlane, DatumPlane> {
public:
    enum Axis { X, Y };

    ProfileCentrePlane(ElementId profilePlane, Axis axis)
        : ElementKind(Plane()), profilePlaneId_(profilePlane), axis_(axis) {}
    ~ProfileCentrePlane() override;

    Plane getPlane() const override;

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId profilePlaneId_;
    Axis axis_;
};

// What is carried along a path: the loops of a sketch across it, or those of a profile family.
struct SweepProfile {
    ElementId sketchId;              // on a ProfileRefPlane of the path, whose origin goes along it
    std::optional<Plane> drawnOn;    // where that plane lay then: it moves with the path, and the curves stay
    ElementId symbolId;              // counts when there is no sketch
    UV offset;                       // of the family's profile, as are the others
    double angle = 0;
    bool isFlipped = false;    // left for right

    // In the profile's own plane, as x and y.
    Err getLoops(const ADocument& document, std::vector<CurveLoop>& loops) const;
};

// The loops that the family of a profile symbol is drawn with. Fails when none is closed.
Err getProfileLoopsFromFamSym(const FamilySymbol& symbol, std::vector<CurveLoop>& loops);

class SweepElem final : public ElementKind<SweepElem, GenSweep> {
public:
    SweepElem(const SweepPath& path, const SweepProfile& profile);
    ~SweepElem() override;

    const SweepProfile& getProfile() const { return profile_; }
    // What is round in the path becomes straight pieces, none of which turns by more than the angle; 0 leaves it round.
    double getMaxSegmentAngle() const { return maxSegmentAngle_; }
    void setMaxSegmentAngle(double angle);

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    // The size of the profile, where the path goes the other way.
    std::optional<DrawnSize> measure(DrawnSize::Kind kind) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepPath path_;
    SweepProfile profile_;
    double maxSegmentAngle_ = 0;
};

// From one profile at the start of the path, a single curve, to another at its end.
class SweptBlendElem final : public ElementKind<SweptBlendElem, GenSweep> {
public:
    SweptBlendElem(const SweepPath& path, const SweepProfile& start, const SweepProfile& end);
    ~SweptBlendElem() override;

    const SweepProfile& getProfile(int end) const { return profiles_[end]; }
    // Without any, the nearest corners belong together.
    void setVtxConnections(VtxConnections connections);

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepPath path_;
    SweepProfile profiles_[2];
    VtxConnections connections_;
};
