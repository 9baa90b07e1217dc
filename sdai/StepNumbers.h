// Numbers between text and machine, exactly: what was written is read as the nearest double, and a double is
// written with the fewest digits that read back as itself.
#pragma once

#include <cstdint>
#include <string>

namespace sdai {

// What a number of a STEP file turned out to be.
struct StepNumber {
    enum Is : std::uint8_t { None, Integer, Real, TooLarge } is = None;
    std::int64_t integer = 0;
    double real = 0;    // of an integer too
};

// Reads the number at `at` and moves behind it. At least eight readable bytes must follow the text's end.
StepNumber parseStepNumber(const char*& at);

// "1.", "-0.35", "1.5E-7". The number must be finite.
void appendStepReal(double value, std::string& out);

// Decimal digits at `at`, moving behind them. More than nineteen overflow; the caller sees by the distance.
std::uint64_t parseDigits(const char*& at);

}  // namespace sdai
