#include "module/common/DirectionSnapping.h"

#include <array>

static constexpr double kAngleStep = kPi / 12;

// Returns the exactly rounded sine of a number of steps of 15 degrees. The last digit of std::sin is wrong for some of
// them.
static double sineOfSteps(int steps) {
    constexpr std::array<double, 7> kSines = {
        0, 0.25881904510252074, 0.5, 0.7071067811865476, 0.8660254037844386, 0.9659258262890683, 1};
    const int stepInTurn = (steps % 24 + 24) % 24, stepInHalfTurn = stepInTurn % 12;
    return (stepInTurn < 12 ? 1 : -1) * kSines[stepInHalfTurn <= 6 ? stepInHalfTurn : 12 - stepInHalfTurn];
}

void fixImportDirection(XYZ& unitVector) {
    for (int axis = 0; axis < 3; ++axis) {
        if (!(std::abs(unitVector[axis]) <= kSnapTolerance)) continue;
        double &cosine = unitVector[(axis + 1) % 3], &sine = unitVector[(axis + 2) % 3];
        const double steps = std::atan2(sine, cosine) / kAngleStep, nearest = std::round(steps);
        unitVector[axis] = 0;
        if (std::abs(steps - nearest) * kAngleStep > kSnapTolerance) continue;
        cosine = sineOfSteps(static_cast<int>(nearest) + 6);
        sine = sineOfSteps(static_cast<int>(nearest));
        return;
    }
    unitVector = vecNormalized(unitVector);
}
