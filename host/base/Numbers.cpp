#include "host/base/Numbers.h"

#include <cmath>

double withoutNoise(double value, int digits) {
    const int decimals = value == 0 ? 0 : digits - static_cast<int>(std::ceil(std::log10(std::abs(value))));
    if (decimals < 0 || decimals > 2 * digits) return value;
    const double power = std::pow(10, decimals);
    return std::round(value * power) / power;
}

// Whole numbers that a double holds exactly are divided without any noise of their own. Zero is never negative.
static double roundTo(double value, double parts) { return std::round(value * parts) / parts + 0.0; }

double roundMeasure(double value) { return std::abs(value) < 1e5 ? roundTo(value, 1e9) : withoutNoise(value, 14); }
double roundDirection(double component) { return std::abs(component) < 10 ? roundTo(component, 1e14) : component; }
