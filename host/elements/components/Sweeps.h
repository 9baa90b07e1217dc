// Revolved and swept solids of families.
//
//   auto& handle = document.add(std::make_unique<SweepElem>(SweepPath{.sketchId = path->getId()},
//                                                           SweepProfile{.sketchId = circle->getId()}));
#pragma once

#include "host/elements/components/Family.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/References.h"
#include "host/elements/sketch/DatumPlane.h"

// A solid made by revolving a sketch about an axis in its plane, between two angles in radians. The sketch itself is at
// angle 0.
class RevolutionElem final : public ElementKind<RevolutionElem, GenSweep> {
public:
    RevolutionElem(ElementId sketch, double startAngle, double endAngle)
        : ElementKind(std::vector{sketch}), angles_{startAngle, endAngle} {}
    ~RevolutionElem() override;

    ElementId getSketchId() const { return GenSweep::getSketchId(0); }
    double getAngle(int end) const { return angles_[end]; }
    void setAngle(int end, double angle);
    // Takes a straight curve element, and fails for any other.
    Err setAxisOfRotation(ElementId curveElem);

    Err checkSketchValidity() const override;

protected:
    std::optional<DrawnSize> measure(DrawnSize::Kind kind) const override;    // the diameter, for sizes across the axis
    Err makeSolid(Geometry& solid) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    double angles_[2];
    ElementId axisId_;
};

// The path of a sweep: the curves of a sketch, or existing edges and curve elements, end to end.
struct SweepPath {
    ElementId sketchId;
    std::vector<GeomRef> pickedCurves;    // used if there is no sketch

    // Returns one chain, open or closed, and the direction that is upwards for profiles: the normal of the path's
    // plane, or the z axis if picked curves are straight or in no plane. Fails if the curves don't form a single chain.
    Err getCurves(const ADocument& document, CurveLoop& path, XYZ& up) const;
    void listParents(std::vector<ElementId>& parents) const;
};

// A plane across a curve of the path, to draw a profile on. It follows the path: the normal runs along it, and the y
// axis points upwards, as defined by SweepPath::getCurves, unless the curve itself runs in that direction.
class ProfileRefPlane final : public ElementKind<ProfileRefPlane, DatumPlane> {
public:
    // The position is 0 at the start of the curve, and 1 at its end.
    ProfileRefPlane(const SweepPath& path, int curveIndex, double positionOnCurve)
        : ElementKind(Plane()), path_(path), curveIndex_(curveIndex), positionOnCurve_(positionOnCurve) {}
    ~ProfileRefPlane() override;

    Plane getPlane() const override;
    // The element that the profile belongs to. The plane is deleted with it.
    void setUserId(ElementId user);

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepPath path_;
    ElementId userId_;
    int curveIndex_;
    double positionOnCurve_;
};

// A plane for dimensioning a profile. It runs through the origin of the profile's plane, perpendicular to one of the
// axes there, and follows that plane.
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

// The profile of a sweep: the loops of a sketch across the path, or those of a profile family.
struct SweepProfile {
    ElementId sketchId;              // on a ProfileRefPlane, which follows the path
    std::optional<Plane> drawnOn;    // the profile's plane when the curves were drawn; these don't follow the path
    ElementId symbolId;              // used if there is no sketch
    UV offset;                       // this and the fields below only apply to a family's profile
    double angle = 0;                // in radians
    bool isFlipped = false;          // mirrored from left to right

    // Returns the profile in the x and y coordinates of its plane.
    Err getLoops(const ADocument& document, std::vector<CurveLoop>& loops) const;
};

// Appends the closed loops of a profile symbol. Fails if it has none.
Err getProfileLoopsFromFamSym(const FamilySymbol& symbol, std::vector<CurveLoop>& loops);

class SweepElem final : public ElementKind<SweepElem, GenSweep> {
public:
    SweepElem(const SweepPath& path, const SweepProfile& profile);
    ~SweepElem() override;

    const SweepProfile& getProfile() const { return profile_; }
    // Curved parts of the path are replaced by straight segments, roughly one for each turn by this angle, in radians.
    // If it is 0, they stay curved.
    double getMaxSegmentAngle() const { return maxSegmentAngle_; }
    void setMaxSegmentAngle(double angle);

    Err checkSketchValidity() const override;

protected:
    Err makeSolid(Geometry& solid) const override;
    // The width or height of the path or, if it has none, of the profile.
    std::optional<DrawnSize> measure(DrawnSize::Kind kind) const override;
    void listParents(std::vector<ElementId>& parents) const override;

private:
    SweepPath path_;
    SweepProfile profile_;
    double maxSegmentAngle_ = 0;
};

// A sweep along a single curve, from one profile to another.
class SweptBlendElem final : public ElementKind<SweptBlendElem, GenSweep> {
public:
    SweptBlendElem(const SweepPath& path, const SweepProfile& start, const SweepProfile& end);
    ~SweptBlendElem() override;

    const SweepProfile& getProfile(int end) const { return profiles_[end]; }
    // Sets which corners of the two profiles are connected. By default, profiles with the same number of curves are
    // connected curve by curve. Others are connected at their nearest pair of corners, and from there all around.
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
