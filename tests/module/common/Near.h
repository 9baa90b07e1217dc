// A matcher for points and transforms that are equal within the tolerance. Failures print them as numbers.
//
//   EXPECT_THAT(scope.getTrf().origin, Near(XYZ(32.8, 0, 0)));
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "host/geometry/curves/Trf.h"

inline void PrintTo(const XYZ& p, std::ostream* out) { *out << "(" << p.x << ", " << p.y << ", " << p.z << ")"; }
inline void PrintTo(const Trf& t, std::ostream* out) {
    *out << "x " << ::testing::PrintToString(t.x) << ", y " << ::testing::PrintToString(t.y) << ", z "
         << ::testing::PrintToString(t.z) << ", origin " << ::testing::PrintToString(t.origin);
}

inline bool areNear(const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b); }
inline bool areNear(const Trf& a, const Trf& b) {
    return areNear(a.x, b.x) && areNear(a.y, b.y) && areNear(a.z, b.z) && areNear(a.origin, b.origin);
}

MATCHER_P(Near, expected, "is near " + ::testing::PrintToString(expected)) { return areNear(arg, expected); }
