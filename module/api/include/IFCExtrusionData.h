// One extrusion found in the host's geometry: a body, or an opening in one.
#pragma once

#include "QuorbinApi.h"
#include "host/base/Arr.h"
#include "host/geometry/curves/CurveLoop.h"

// Flags for the directions that an analysis tries. None means all three axes and, when a body is written, other
// directions that suit it.
namespace IFCDirectionsToTry {
enum Enum { None = 0, X = 1, Y = 2, Z = 4, Custom = 8 };
}

namespace IFCExtrusionBasis {
enum Enum { None = -1, BasisX, BasisY, BasisZ, Custom };
}

class QUORBIN_API IFCExtrusionData {
public:
    // Whether there is a profile.
    bool isDataValid() const { return !loops_.empty(); }
    // The outline, followed by its holes, in feet and in the coordinates of the analysed geometry. Pointers are valid
    // until the loops change.
    const Arr<CurveLoop>& getLoops() const { return loops_; }
    Arr<CurveLoop*> getDataLoops();
    void addLoop(const CurveLoop* loop);    // copies the loop
    void removeLoopAt(int index);           // throws an ArgumentException if there is no such loop
    void clearLoops() { loops_.clear(); }

    const XYZ& getExtrusionDirection() const { return direction_; }
    void setExtrusionDirection(const XYZ& direction) { direction_ = direction; }
    // The extent perpendicular to the profile, in the file's unit.
    double getScaledExtrusionSize() const { return scaledSize_; }
    void setScaledExtrusionSize(double size) { scaledSize_ = size; }
    // The direction that the analysis was trying when it recognised the body. For an opening, the axis closest to its
    // direction.
    IFCExtrusionBasis::Enum getExtrusionBasis() const { return basis_; }
    void setExtrusionBasis(IFCExtrusionBasis::Enum basis) { basis_ = basis; }
    int getExtrusionAxis() const { return basis_; }
    void setExtrusionAxis(int axis) { basis_ = static_cast<IFCExtrusionBasis::Enum>(axis); }
    IFCExtrusionData* __cloneForAPIOnly() const { return new IFCExtrusionData(*this); }

private:
    Arr<CurveLoop> loops_;
    XYZ direction_;
    double scaledSize_ = 0;
    IFCExtrusionBasis::Enum basis_ = IFCExtrusionBasis::None;
};
