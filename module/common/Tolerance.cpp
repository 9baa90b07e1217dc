#include "module/common/Tolerance.h"

#include <utility>

static double tolerance = kTolerance;

double getTolerance() { return tolerance; }

IFCToleranceSetter::IFCToleranceSetter(double newTolerance) : previous_(std::exchange(tolerance, newTolerance)) {}
IFCToleranceSetter::~IFCToleranceSetter() { tolerance = previous_; }

bool isXYZEqual(const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b, tolerance); }
