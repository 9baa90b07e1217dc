#include "module/common/DirectionSnapping.h"

#include <array>

static constexpr double kStep = kPi / 12;

// Returns the exactly rounded sine of a number of steps of 15 degrees. The last digit of std::sin is wrong for some of
// them.
static double sineOfSteps(int steps) {
    constexpr std::array<double, 7> kSines = {
        0, 0.25881904510252074, 0.5, 0.7071067811865476, 0.8660254037844386, 0.9659258262890683, 1};
    const int stepsInTurn = (steps % 24 + 24) % 24, stepsInHalfTurn = stepsInTurn % 12;
    return (stepsInTurn < 12 ? 1 : -1) * kSines[stepsInHalfTurn <= 6 ? stepsInHalfTurn : 12 - stepsInHalfTurn];
}

void fixImportDirection(XYZ& unit) {
    for (int axis = 0; axis < 3; ++axis) {
        if (!(std::abs(unit[axis]) <= kSnapAngle)) continue;
        double &first = unit[(axis + 1) % 3], &second = unit[(axis + 2) % 3];
        const double steps = std::atan2(second, first) / kStep, nearest = std::round(steps);
        unit[axis] = 0;
        if (std::abs(steps - nearest) * kStep > kSnapAngle) continue;
        first = sineOfSteps(static_cast<int>(nearest) + 6);
        second = sineOfSteps(static_cast<int>(nearest));
        return;
    }
    unit = vecNormalized(unit);
}
