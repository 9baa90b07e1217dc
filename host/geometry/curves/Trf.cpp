#include "host/geometry/curves/Trf.h"

Trf Trf::rotation(const XYZ& axis, double angle) {
    XYZ a = axis;
    if (vecUnit(a)) return {};
    const double c = std::cos(angle), s = std::sin(angle);
    const auto rotated = [&](const XYZ& v) { return v * c + vecCross(a, v) * s + a * (vecDot(a, v) * (1 - c)); };
    return {rotated({1, 0, 0}), rotated({0, 1, 0}), rotated({0, 0, 1}), {}};
}

Err Trf::invert() {
    const double det = determinant();
    // The limit depends on the lengths of the axes, because small scales are valid: a file may scale a shape by 0.001.
    const double size = vecLength(x) * vecLength(y) * vecLength(z);
    if (!std::isfinite(det) || !(std::abs(det) > 1e-12 * size)) return 1;
    const XYZ rowX = vecCross(y, z) / det, rowY = vecCross(z, x) / det, rowZ = vecCross(x, y) / det;
    const XYZ movedOrigin(vecDot(rowX, origin), vecDot(rowY, origin), vecDot(rowZ, origin));
    *this = {{rowX.x, rowY.x, rowZ.x}, {rowX.y, rowY.y, rowZ.y}, {rowX.z, rowY.z, rowZ.z}, -movedOrigin};
    return 0;
}

Trf Trf::getInverse() const {
    Trf inverse = *this;
    (void)inverse.invert();    // a singular transform stays unchanged
    return inverse;
}

bool Trf::isIdentity(double tolerance) const {
    return vecAlmostEqual(x, {1, 0, 0}, tolerance) && vecAlmostEqual(y, {0, 1, 0}, tolerance) &&
           vecAlmostEqual(z, {0, 0, 1}, tolerance) && vecAlmostEqual(origin, {}, tolerance);
}

bool Trf::isConformal(bool* mirrored, double* scale) const {
    const double length = vecLength(x);
    const bool conformal = length > kTolerance && std::abs(vecLength(y) - length) <= kTolerance * length &&
                           std::abs(vecLength(z) - length) <= kTolerance * length && vecsAreOrthogonal(x, y) &&
                           vecsAreOrthogonal(y, z) && vecsAreOrthogonal(z, x);
    if (mirrored) *mirrored = determinant() < 0;
    if (scale) *scale = length;
    return conformal;
}
