// Solids of families that turn or follow a path.
//
//   auto& handle = document.add(std::make_unique<SweepElem>(path->getId(), SweepProfile{.sketchId = circle->getId()}));
#pragma once

#include "host/elements/components/Family.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/sketch/DatumPlane.h"

// Turns its sketch about an axis in the sketch's plane, from one angle to another; at angle 0 it is where it was drawn.
class RevolutionElem final : public ElementKind<RevolutionElem, GenSweep> {
public:
    RevolutionElem(ElementId sketch, double start, double end) : ElementKind(std::vector{sketch}), angles_{start, end} {}
    ~RevolutionElem() override;

    ElementId getSketchId() const { return GenSweep::getSketchId(0); }
    double getAngle(int end) const { return angles_[end]; }
    void setAngle(int end, double angle);
    // A straight curve element. Fails for any other.
    Err setAxisOfRotation(ElementId curveElem);

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    double angles_[2];
    ElementId axisId_;
};

// A plane across a curve element, to draw a profile on. It follows the curve: its normal goes along it, and its y axis
// stands on the plane where the curve is drawn.
class ProfileRefPlane final : public ElementKind<ProfileRefPlane, DatumPlane> {
public:
    // 0 is the start of the curve, 1 its end.
    ProfileRefPlane(ElementId curveElem, double position) : ElementKind(Plane()), curveId_(curveElem), position_(position) {}
    ~ProfileRefPlane() override;

    Plane getPlane() const override;

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId curveId_;
    double position_;
};

// What is carried along a path: the loops of a sketch across it, or those of a profile family.
struct SweepProfile {
    ElementId sketchId;                        // on a ProfileRefPlane of the path, whose origin goes along it
    ElementId symbolId;                        // counts when there is no sketch
    UV offset;                                 // of the family's profile, as are the others
    double angle = 0;
    bool isFlipped = false;                    // left for right

    // In the profile's own plane, as x and y.
    Err getLoops(const ADocument& document, std::vector<CurveLoop>& loops) const;
};

// The loops that the family of a profile symbol is drawn with. Fails when none is closed.
Err getProfileLoopsFromFamSym(const FamilySymbol& symbol, std::vector<CurveLoop>& loops);

class SweepElem final : public ElementKind<SweepElem, GenSweep> {
public:
    SweepElem(ElementId pathSketch, const SweepProfile& profile);
    ~SweepElem() override;

    const SweepProfile& getProfile() const { return profile_; }
    void setProfile(const SweepProfile& profile);

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepProfile profile_;
};

// From one profile at the start of the path, a single curve, to another at its end.
class SweptBlendElem final : public ElementKind<SweptBlendElem, GenSweep> {
public:
    SweptBlendElem(ElementId pathSketch, const SweepProfile& start, const SweepProfile& end);
    ~SweptBlendElem() override;

    const SweepProfile& getProfile(int end) const { return profiles_[end]; }

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepProfile profiles_[2];
};
