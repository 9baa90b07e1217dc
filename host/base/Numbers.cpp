#include "host/base/Numbers.h"

#include <cmath>

double withoutNoise(double value, int digits) {
    const int decimals = value == 0 ? 0 : digits - static_cast<int>(std::ceil(std::log10(std::abs(value))));
    if (decimals < 0 || decimals > 2 * digits) return value;
    const double power = std::pow(10, decimals);
    return std::round(value * power) / power;
}
