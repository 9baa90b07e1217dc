// Planes to draw on and measure from, such as levels and reference planes.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/Surface.h"

class DatumPlane : public Element {
public:
    ~DatumPlane() override;

    virtual Plane getPlane() const { return plane_; }
    void setText(const AString& name) { setName(name); }

    // The id of the face by which other elements refer to the plane.
    static constexpr int getRefFaceId() { return 0; }

protected:
    explicit DatumPlane(const Plane& plane) : plane_(plane) {}
    DatumPlane(const DatumPlane&) = default;
    DatumPlane& operator=(const DatumPlane&) = default;
    void setPlane(const Plane& plane);

private:
    Plane plane_;
};

class Level final : public ElementKind<Level, DatumPlane> {
public:
    Level(const AString& name, double elevation);
    ~Level() override;

    double getElevation() const { return getPlane().getOrigin().z; }
    // Ignores NaN and infinity, which would lose everything on the level.
    void setElevation(double elevation);
};

// Returns the levels from the lowest to the highest. In a project, leaves out those in families.
std::vector<Level*> findAllLevels(const ADocument& document);

class RefPlane final : public ElementKind<RefPlane, DatumPlane> {
public:
    explicit RefPlane(const Plane& plane);
    ~RefPlane() override;
};
