// Reads and writes numbers. A text is read as the nearest double, and a double is written with the fewest digits that
// are read as the same double.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <string>

namespace sdai {

// A number read from a STEP file.
struct StepNumber {
    enum Kind : std::uint8_t { None, Integer, Real, TooLarge } kind = None;
    std::int64_t integer = 0;
    double real = 0;    // also set for integers
};

// Reads the number at `cursor` and moves past it. At least eight readable bytes must follow the text.
StepNumber parseStepNumber(const char*& cursor);

void appendInteger(std::int64_t number, std::string& out);

// Writes "1.", "-0.35" or "1.5E-7". The number must be finite.
void appendStepReal(double value, std::string& out);

// Reads up to eight decimal digits at once and returns how many there are. The lowest bit that is set in `nonDigits`
// marks the first byte that isn't a digit. The digits before it are combined into numbers of two, then four and then
// eight digits.
inline int parseEightDigits(const char* cursor, std::uint64_t& value) {
    static_assert(std::endian::native == std::endian::little);
    std::uint64_t digits;
    std::memcpy(&digits, cursor, sizeof digits);
    digits ^= 0x3030'3030'3030'3030;
    const std::uint64_t nonDigits = ((digits + 0x7676'7676'7676'7676) | digits) & 0x8080'8080'8080'8080;
    const int count = nonDigits ? std::countr_zero(nonDigits) / 8 : 8;
    digits = count ? digits << (64 - 8 * count) : 0;
    digits = (digits * 10 + (digits >> 8)) & 0x00FF'00FF'00FF'00FF;
    digits = (digits * 100 + (digits >> 16)) & 0x0000'FFFF'0000'FFFF;
    value = (digits * 10'000 + (digits >> 32)) & 0xFFFF'FFFF;
    return count;
}

// Continues parseDigits after the first eight digits, whose value is passed.
std::uint64_t parseMoreDigits(const char*& cursor, std::uint64_t value);

// Reads decimal digits and moves `cursor` past them. More than nineteen can overflow, so check how far `cursor` has
// moved.
inline std::uint64_t parseDigits(const char*& cursor) {
    std::uint64_t value;
    const int count = parseEightDigits(cursor, value);
    cursor += count;
    if (count < 8 || *cursor < '0' || *cursor > '9') return value;
    // Numbers with nine digits are common, because some programs number instances from a hundred million on.
    if (cursor[1] < '0' || cursor[1] > '9') return value * 10 + static_cast<std::uint64_t>(*cursor++ - '0');
    return parseMoreDigits(cursor, value);
}

}    // namespace sdai
