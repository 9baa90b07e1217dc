// Axes, the ground plane, and simple outlines that tests use.
#pragma once
#include "host/document/model/Units.h"
#include "host/geometry/curves/CurveLoop.h"

inline constexpr XYZ kX{1, 0, 0}, kY{0, 1, 0}, kZ = kUp;
inline const Plane kGround;
constexpr double kFoot = 0.3048;    // in metres; see also kFeetPerMetre

inline CurveLoop rectangle(double x, double y, double width, double depth, double z = 0) {
    return CurveLoop::polygon({{x, y, z}, {x + width, y, z}, {x + width, y + depth, z}, {x, y + depth, z}});
}
inline CurveLoop circle(const XYZ& center, double radius, const XYZ& x = kX, const XYZ& y = kY) {
    CurveLoop loop;
    loop.append(GArc(center, radius, x, y));
    return loop;
}
