// Finds numerically where a function is smallest. Internal to host/geometry.
#pragma once

#include <algorithm>
#include <span>

// Returns the argument for which `f` is smallest. `samples` must ascend, and be so dense that the best of them lies
// next to the minimum.
template <class Function>
double findArgumentOfMinimum(std::span<const double> samples, const Function& f) {
    std::size_t best = 0;
    for (std::size_t i = 1; i < samples.size(); ++i)
        if (f(samples[i]) < f(samples[best])) best = i;
    double low = samples[best == 0 ? 0 : best - 1], high = samples[std::min(best + 1, samples.size() - 1)];
    for (int i = 0; i < 80; ++i) {
        const double a = low + (high - low) / 3, b = high - (high - low) / 3;
        if (f(a) < f(b)) high = b;
        else low = a;
    }
    return (low + high) / 2;
}
