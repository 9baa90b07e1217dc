#include "sdai/step/StepNumbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace sdai {
namespace {

constexpr double kPowersOfTen[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                   1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};

constexpr auto kIntegerPowersOfTen = [] {
    std::array<std::uint64_t, 20> tens{1};
    for (std::size_t i = 1; i < tens.size(); ++i) tens[i] = tens[i - 1] * 10;
    return tens;
}();

// Parses numbers with more digits than a double holds exactly, or with a large exponent.
StepNumber parseSlowly(const char* begin, const char* end) {
    StepNumber number{StepNumber::Real};
    if (*begin == '+') ++begin;
    const std::errc error = std::from_chars(begin, end, number.real).ec;
    if (error != std::errc::result_out_of_range) return number;
    // Numbers too small for a double become 0. Those too large are errors.
    const char* const exponent = std::find_if(begin, end, [](char c) { return (c | 0x20) == 'e'; });
    const char* const first = begin + (*begin == '-');
    const bool isTooSmall = exponent != end ? exponent[1] == '-' : *first == '0' || *first == '.';
    if (!isTooSmall) number.kind = StepNumber::TooLarge;
    number.real = 0;
    return number;
}

}    // namespace

std::uint64_t parseMoreDigits(const char*& cursor, std::uint64_t value) {
    for (;;) {
        std::uint64_t digits;
        const int count = parseEightDigits(cursor, digits);
        value = value * kIntegerPowersOfTen[count] + digits;
        cursor += count;
        if (count < 8) return value;
    }
}

StepNumber parseStepNumber(const char*& cursor) {
    const char* const begin = cursor;
    const bool isNegative = *cursor == '-';
    if (isNegative || *cursor == '+') ++cursor;
    const char* const digits = cursor;
    std::uint64_t mantissa = parseDigits(cursor);
    std::ptrdiff_t digitCount = cursor - digits;
    if (*cursor != '.' && (*cursor | 0x20) != 'e') {
        if (digitCount == 0) return {};
        if (digitCount > 18) return parseSlowly(begin, cursor);
        const auto whole = static_cast<std::int64_t>(mantissa);
        return {StepNumber::Integer, isNegative ? -whole : whole, static_cast<double>(isNegative ? -whole : whole)};
    }

    int exponent = 0;
    if (*cursor == '.') {
        const char* const fraction = ++cursor;
        const std::uint64_t fractionAsInteger = parseDigits(cursor);
        const std::ptrdiff_t fractionLength = cursor - fraction;
        digitCount += fractionLength;
        exponent = -static_cast<int>(std::min<std::ptrdiff_t>(fractionLength, 1000));
        if (digitCount <= 19) mantissa = mantissa * kIntegerPowersOfTen[fractionLength] + fractionAsInteger;
    }
    if (digitCount == 0) return {};
    if ((*cursor | 0x20) == 'e') {
        const char* exponentCursor = cursor + 1;
        const bool isNegativeExponent = *exponentCursor == '-';
        if (isNegativeExponent || *exponentCursor == '+') ++exponentCursor;
        const char* const first = exponentCursor;
        auto magnitude = static_cast<int>(std::min<std::uint64_t>(parseDigits(exponentCursor), 100'000));
        if (exponentCursor - first > 19)
            magnitude = 100'000;    // parseDigits may have overflowed; parseSlowly reads it again
        if (exponentCursor != first) {
            exponent += isNegativeExponent ? -magnitude : magnitude;
            cursor = exponentCursor;
        }
    }

    // If both the digits and the power of ten are exact doubles, a single operation rounds correctly.
    constexpr std::uint64_t kLargestExactInteger = std::uint64_t{1} << 53;
    if (digitCount > 19 || mantissa > kLargestExactInteger || exponent < -22 || exponent > 22)
        return parseSlowly(begin, cursor);
    const auto exactMantissa = static_cast<double>(mantissa);
    const double real = exponent < 0 ? exactMantissa / kPowersOfTen[-exponent] : exactMantissa * kPowersOfTen[exponent];
    return {StepNumber::Real, 0, isNegative ? -real : real};
}

void appendInteger(std::int64_t number, std::string& out) {
    char digits[24];
    out.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

void appendStepReal(double value, std::string& out) {
    const double magnitude = std::fabs(value);
    const bool needsNoExponent = magnitude == 0 || (magnitude >= 1e-4 && magnitude < 1e16);
    const std::chars_format format = needsNoExponent ? std::chars_format::fixed : std::chars_format::scientific;
    char text[32];
    char* const end = std::to_chars(text, text + sizeof text, value, format).ptr;
    char* const exponent = std::find(text, end, 'e');
    out.append(text, exponent);
    if (std::find(text, exponent, '.') == exponent) out += '.';    // a real always has one
    if (exponent == end) return;
    out += 'E';
    const char* digits = exponent + 1;
    if (*digits == '-') out += '-';
    ++digits;    // to_chars writes exponents with a sign and at least two digits
    if (*digits == '0') ++digits;
    out.append(digits, static_cast<const char*>(end));
}

}    // namespace sdai
