// The surfaces that faces lie on. A surface has two parameters, u and v; its normal has the direction of du x dv.
#pragma once

#include <memory>

#include "host/geometry/curves/Trf.h"

enum class SurfaceType {
    Plane = 1,
    Cylinder = 2,
    Extruded = 3,
    Revolution = 4,
    Ruled = 5,        // straight lines between two curves: the sides of a blend
    Stretched = 6,    // distorted by a transform; see StretchedSurf
};

struct SurfacePoint {
    XYZ point, du, dv, normal;    // the normal has length 1
};

// The extent of a face in its surface's parameters.
struct Envelope {
    UV min, max;

    UV getCenter() const { return {(min.u + max.u) / 2, (min.v + max.v) / 2}; }
    UV getDimensions() const { return {max.u - min.u, max.v - min.v}; }
};

class Surface {
public:
    virtual ~Surface() = default;

    virtual SurfaceType getType() const = 0;
    virtual SurfacePoint evaluate(UV at) const = 0;
    // Finds the parameters of the nearest point on the surface. For some classes, this is only exact if the given point
    // lies on the surface. For a point on the axis of a round surface, the call may fail or leave u unchanged.
    virtual Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const = 0;
    virtual std::unique_ptr<Surface> transformed(const Trf& trf) const = 0;

protected:
    Surface() = default;
    Surface(const Surface&) = default;
    Surface& operator=(const Surface&) = default;
};

// A plane. The point at (u, v) is u feet along x and v feet along y from the origin.
class Plane final : public Surface {
public:
    Plane() = default;                              // horizontal, through the origin
    Plane(const XYZ& normal, const XYZ& origin);    // equal normals give equal axes
    Plane(const XYZ& x, const XYZ& y, const XYZ& normal, const XYZ& origin)
        : x_(x), y_(y), normal_(normal), origin_(origin) {}

    const XYZ& getXVec() const { return x_; }
    const XYZ& getYVec() const { return y_; }
    const XYZ& getNorm() const { return normal_; }
    const XYZ& getOrigin() const { return origin_; }
    void getVecs(XYZ& x, XYZ& y, XYZ& normal, XYZ& origin) const;
    void setVecs(const XYZ& x, const XYZ& y, const XYZ& normal, const XYZ& origin) { *this = {x, y, normal, origin}; }
    Trf getTrf() const { return {x_, y_, normal_, origin_}; }

    // Returns a positive distance on the side that the normal points to.
    double signedDistance(const XYZ& point) const { return vecDot(point - origin_, normal_); }
    XYZ projectPntToPlane(const XYZ& point) const { return point - normal_ * signedDistance(point); }
    UV toUV(const XYZ& point) const { return {vecDot(point - origin_, x_), vecDot(point - origin_, y_)}; }
    XYZ toXYZ(UV at) const { return origin_ + x_ * at.u + y_ * at.v; }
    // Finds the transform that projects onto the plane along a direction. Fails if that is parallel to the plane.
    Err getProjection(const XYZ& direction, Trf& projection) const;
    bool isParallelTo(const Plane& other) const { return vecsAreParallel(normal_, other.normal_); }
    bool isParallelToVec(const XYZ& v) const { return vecsAreOrthogonal(normal_, v); }

    SurfaceType getType() const override { return SurfaceType::Plane; }
    SurfacePoint evaluate(UV at) const override { return {toXYZ(at), x_, y_, normal_}; }
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;
    // Returns the transformed plane. Its normal equals x cross y, even after mirroring.
    Plane transformedPlane(const Trf& trf) const;

private:
    XYZ x_{1, 0, 0}, y_{0, 1, 0}, normal_{0, 0, 1}, origin_;
};

inline double distPointToPlane(const XYZ& point, const Plane& plane) { return std::abs(plane.signedDistance(point)); }

// A cylinder. u is the angle from the x axis, v the height along the axis. The normal points outwards.
class CylSurf final : public Surface {
public:
    CylSurf(const XYZ& center, double radius, const XYZ& x, const XYZ& axis)
        : center_(center), x_(x), axis_(axis), radius_(radius) {}

    const XYZ& getCenter() const { return center_; }
    const XYZ& getAxis() const { return axis_; }
    double getRadius() const { return radius_; }

    SurfaceType getType() const override { return SurfaceType::Cylinder; }
    SurfacePoint evaluate(UV at) const override;
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    // Returns an ExtrudedSurf if the transform doesn't preserve angles, or null if the cross-section collapses.
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    XYZ center_, x_, axis_;
    double radius_;
};
