// Prepares and measures the profiles of solids. Internal to host/geometry.
#pragma once

#include "host/geometry/curves/CurveLoop.h"

// Splits a loop into curves that can become edges. A closed loop of a single curve, such as a circle, is split into
// halves, because it would make an edge with the same face on both sides. Polylines and polycurves are split into their
// parts. Ids are kept.
CurveLoop splitForEdges(const CurveLoop& loop);

// The area that loops enclose, and its centroid. Loops that run clockwise about the normal count as holes.
struct ProfileMeasures {
    double area = 0;
    XYZ centroid;
};
ProfileMeasures measureProfile(std::span<const CurveLoop> loops, const XYZ& normal);

// Integrates a function from 0 to 1. Integrals along arcs are exact to the last digits.
template <class Function>
auto integrate(const Function& f) -> decltype(f(0.)) {
    // Gaussian quadrature with five points in each of 16 pieces.
    constexpr double kNodes[] = {0, 0.5384693101056831, 0.9061798459386640};
    constexpr double kWeights[] = {0.5688888888888889, 0.4786286704993665, 0.2369268850561891};
    constexpr int kPieces = 16;
    decltype(f(0.)) sum{};
    for (int piece = 0; piece < kPieces; ++piece) {
        const auto evaluate = [&](double x) { return f((piece + 0.5 + x / 2) / kPieces); };
        sum += evaluate(0) * kWeights[0];
        for (int i : {1, 2}) sum += (evaluate(kNodes[i]) + evaluate(-kNodes[i])) * kWeights[i];
    }
    return sum * (0.5 / kPieces);
}
