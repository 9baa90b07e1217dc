#include "module/common/Tolerance.h"

#include <utility>

#include "host/base/Diagnostics.h"

static double tolerance = kTolerance;

double getTolerance() { return tolerance; }

IFCToleranceSetter::IFCToleranceSetter(double newTolerance) : previous_(std::exchange(tolerance, newTolerance)) {}
IFCToleranceSetter::~IFCToleranceSetter() { tolerance = previous_; }

bool isXYZEqual(const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b, tolerance); }

Err invertTrf(Trf& trf) {
    const Err err = trf.invert();
    if (err && !trf.isConformal()) dbgWarn("IFC: trf.invert() failed due to non-conformal transform; correct.");
    return err;
}
