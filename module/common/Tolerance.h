// Compares points within a tolerance, which is in the points' unit.
//
// All calls of isXYZEqual use the same tolerance, which a scope can change:
//
//   IFCToleranceSetter tolerance(kVertexTolerance);
//   if (isXYZEqual(line.start, line.end)) ...        // within the vertex tolerance
#pragma once

#include "host/geometry/curves/XYZ.h"

// Returns 1e-9 unless an IFCToleranceSetter exists.
double getTolerance();

class IFCToleranceSetter {
public:
    explicit IFCToleranceSetter(double tolerance);
    ~IFCToleranceSetter();
    IFCToleranceSetter(const IFCToleranceSetter&) = delete;
    IFCToleranceSetter& operator=(const IFCToleranceSetter&) = delete;

private:
    double previous_;
};

bool isXYZEqual(const XYZ& a, const XYZ& b);
