// Profiles on their way to becoming solids. For host/geometry itself.
#pragma once

#include "host/geometry/curves/CurveLoop.h"

// The loop as edges need it: a circle alone comes in two halves, since it would make an edge with the same face on
// both sides, and curves that consist of others come as their parts. The curves keep their ids.
CurveLoop makeReadyForEdges(const CurveLoop& loop);

// The area between the loops and its middle, about a normal: loops that run clockwise count as holes.
struct ProfileMiddle {
    double area = 0;
    XYZ centroid;
};
ProfileMiddle findProfileMiddle(std::span<const CurveLoop> loops, const XYZ& normal);

// The integral of a function over 0 to 1; exact to the last digits for what arcs and lines make.
template <class Function>
auto integrate(const Function& f) -> decltype(f(0.)) {
    // Gauss's rule with five points in each of 16 pieces.
    constexpr double kAt[] = {0, 0.5384693101056831, 0.9061798459386640};
    constexpr double kWeight[] = {0.5688888888888889, 0.4786286704993665, 0.2369268850561891};
    constexpr int kPieces = 16;
    decltype(f(0.)) sum{};
    for (int piece = 0; piece < kPieces; ++piece) {
        const auto at = [&](double x) { return f((piece + 0.5 + x / 2) / kPieces); };
        sum += at(0) * kWeight[0];
        for (int i : {1, 2}) sum += (at(kAt[i]) + at(-kAt[i])) * kWeight[i];
    }
    return sum * (0.5 / kPieces);
}
