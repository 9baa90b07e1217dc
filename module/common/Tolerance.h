// When points count as equal. The file's and the host's units alike.
//
// Points are compared with one tolerance for the whole module, which a scope may change:
//
//   IFCToleranceSetter tolerance(kVertexTolerance);
//   if (isXYZEqual(line.start, line.end)) ...        // to within a vertex
#pragma once

#include "host/geometry/curves/Trf.h"

// 1e-9 unless a setter is alive.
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

// Coordinate by coordinate.
bool isXYZEqual(const XYZ& a, const XYZ& b);

// Fails, and changes nothing, when the transform flattens space. Warns when that comes from oblique or uneven axes.
Err invertTrf(Trf& trf);
