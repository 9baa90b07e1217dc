#include "host/base/Numbers.h"

#include <cmath>

double roundToDigits(double value, int digits) {
    const int decimals = value == 0 ? 0 : digits - static_cast<int>(std::ceil(std::log10(std::abs(value))));
    if (decimals < 0 || decimals > 2 * digits) return value;
    const double power = std::pow(10, decimals);
    return std::round(value * power) / power;
}

double roundToDecimals(int decimals, double value) {
    constexpr double kPowers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14};
    while (decimals > 0 && std::abs(value) >= kPowers[14 - decimals]) --decimals;
    return std::round(value * kPowers[decimals]) / kPowers[decimals] + 0.0;    // never -0
}
