/*
 * Checks the conversion of STEP texts and numbers in both directions. Tables pair raw forms with
 * expected results, and further tests send a value out and back again, which shows that what the
 * writer produces is read as the same value. Texts go through two small helpers that hold the
 * buffers, while numbers are parsed from text padded with zero bytes, by a pointer that the parser
 * moves forward.
 */
#include <gmock/gmock.h>

#include "sdai/step/StepText.h"

#include <cmath>
#include <limits>
#include <random>

#include "sdai/step/StepNumbers.h"

namespace {

using namespace std::string_literals;

std::string decode(std::string_view raw) {
    std::string buffer;
    return std::string(sdai::decodeStepText(raw, buffer));
}

std::string encode(std::string_view text) {
    std::string out;
    sdai::appendStepText(text, out);
    return out;
}

TEST(StepText, DecodesTextsFromFiles) {
    // clang-format off
    struct Case { const char* name; std::string raw, text; };
    // In FEFF67F100 the byte order mark and the two digits left over after 67F1 are dropped. Bytes
    // that aren't UTF-8 are taken as Windows-1252, in which 0x80 is €.
    const Case cases[] = {
        {"plain",                  "Outer wall",                        "Outer wall"},
        {"empty",                  "",                                  ""},
        {"quote and backslash",    R"(5'' \\ 3)",                       R"(5' \ 3)"},
        {"ISO 8859-1",             R"(T\S\|r)",                         "Tür"},
        {"another page",           R"(\PE\\S\0 \PA\\S\d)",              "А ä"},
        {"eight bits",             R"(\X\FCber)",                       "über"},
        {"sixteen bits",           R"(\X2\00FC20AC\X0\!)",              "ü€!"},
        {"thirty-two bits",        R"(\X4\0001F3E0\X0\)",               "🏠"},
        {"a pair of halves",       R"(\X2\D83CDFE0\X0\)",               "🏠"},
        {"half of a pair",         R"(\X2\D83C0041\X0\)",               "\uFFFDA"},
        {"end missing",            R"(\X2\00FC)",                       "ü"},
        {"bytes of the memory",    R"(A\X2\FEFF67F100\X0\B)",           "A柱B"},
        {"broken digits",          R"(\X2\00G0\X0\)",                   R"(\X2\00G0\X0\)"},
        {"outside Unicode",        R"(\X4\00110000\X0\)",               "\uFFFD"},
        {"plain UTF-8",            "Tür 🏠",                            "Tür 🏠"},
        {"Windows bytes",          "T\xFCr \x80",                       "Tür €"},
        {"UTF-8 beside an escape", R"(Tür \X\FC)",                      "Tür ü"},
        {"a path",                 R"(C:\Projects\House\Xavier\new)",   R"(C:\Projects\House\Xavier\new)"},
        {"a backslash at the end", R"(C:\)",                            R"(C:\)"},
        {"line break",             "one\r\ntwo",                        "one\r\ntwo"},
        {"zero bytes",             "a\0b\\X\\00"s,                      "a\uFFFDb\uFFFD"},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(decode(c.raw), c.text);
    }
}

TEST(StepText, EncodesInPrintableAscii) {
    struct Case {
        const char* name;
        std::string text, step;
    };
    const Case cases[] = {
        {"plain", "Outer wall", "'Outer wall'"},
        {"quote and backslash", R"(5' \ 3)", R"('5'' \\ 3')"},
        {"run of letters", "Tür äö", R"('T\X2\00FC\X0\r \X2\00E400F6\X0\')"},
        {"outside the plane", "ü🏠", R"('\X2\00FC\X0\\X4\0001F3E0\X0\')"},
        {"line break", "a\nb", R"('a\X2\000A\X0\b')"},
        {"not UTF-8",
         "a\xFF"
         "b",
         R"('a\X2\FFFD\X0\b')"},
        {"a cut character", "a\xE2(", R"('a\X2\FFFD\X0\(')"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(encode(c.text), c.step);
    }
    // Texts that look like escapes or quotes must come back as they were. The first is encoded
    // with doubled backslashes, otherwise it would be decoded as the letter A.
    for (const std::string& text : {"\\X2\\0041\\X0\\"s, "''"s, "\\"s, "\t\x7F€'🏠\\\\"s}) {
        const std::string step = encode(text);
        EXPECT_EQ(decode(std::string_view(step).substr(1, step.size() - 2)), text);
    }
}

TEST(StepNumber, ReadsAllForms) {
    using sdai::StepNumber;
    // clang-format off
    struct Case { const char* text; StepNumber::Kind kind; double value; std::size_t length; };
    // The length shows where the parser stops. In 1.E the exponent has no digits, so the E is left
    // unread and the length is 2. The number of twenty digits is beyond 64 bits and gives a Real.
    // An exponent of 2^64 + 1 would be 1 if its counter wrapped round, and must be TooLarge.
    const Case cases[] = {
        {"0",                          StepNumber::Integer,  0,                        1},
        {"-12,",                       StepNumber::Integer,  -12,                      3},
        {"+7",                         StepNumber::Integer,  7,                        2},
        {"123456789012345678)",        StepNumber::Integer,  123456789012345678.0,     18},
        {"98765432109876543210",       StepNumber::Real,     98765432109876543210.0,   20},
        {"1.",                         StepNumber::Real,     1,                        2},
        {"-0.",                        StepNumber::Real,     -0.0,                     3},
        {".5",                         StepNumber::Real,     0.5,                      2},
        {"6.1230318E-17,",             StepNumber::Real,     6.1230318E-17,            13},
        {"1.e+3",                      StepNumber::Real,     1000,                     5},
        {"1E3",                        StepNumber::Real,     1000,                     3},
        {"0.017453292519943295",       StepNumber::Real,     0.017453292519943295,     20},
        {"0.1000000000000000055511151231257827", StepNumber::Real, 0.1,                36},
        {"5E-324",                     StepNumber::Real,     5E-324,                   6},
        {"1E-999",                     StepNumber::Real,     0,                        6},
        {"1E999",                      StepNumber::TooLarge, 0,                        5},
        {"1.E18446744073709551617",    StepNumber::TooLarge, 0,                        23},    // 2^64 + 1
        {"-",                          StepNumber::None,     0,                        1},
        {".",                          StepNumber::None,     0,                        1},
        {"1.E",                        StepNumber::Real,     1,                        2},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        const std::string padded = c.text + std::string(8, '\0');
        const char* at = padded.data();
        const StepNumber number = sdai::parseStepNumber(at);
        EXPECT_EQ(number.kind, c.kind);
        EXPECT_EQ(number.real, c.value);
        // -0.0 equals 0.0, so only the sign bit shows whether the minus of -0. was kept.
        EXPECT_EQ(std::signbit(number.real), std::signbit(c.value));
        if (c.kind == StepNumber::Integer) {
            EXPECT_EQ(static_cast<double>(number.integer), c.value);
        }
        EXPECT_EQ(at - padded.data(), static_cast<std::ptrdiff_t>(c.length));
    }
}

TEST(StepNumber, WritesTheShortestReal) {
    struct Case {
        double value;
        const char* text;
    };
    // The shortest digits that still give the same double: 0.1 + 0.2 needs all 17, 1.5e-7 just
    // two. A point is written even when no digits follow it, as in 1.E22, which tells a real from
    // an integer.
    const Case cases[] = {
        {1, "1."},           {-0.35, "-0.35"},  {1.5e-7, "1.5E-7"}, {1e22, "1.E22"},
        {0, "0."},           {-0.0, "-0."},     {1e100, "1.E100"},  {0.1 + 0.2, "0.30000000000000004"},
        {100000, "100000."}, {0.0005, "0.0005"}};
    for (const Case& c : cases) {
        std::string text;
        sdai::appendStepReal(c.value, text);
        EXPECT_EQ(text, c.text);
    }
}

// Short decimals are read by a faster method. Its results must equal those of strtod.
TEST(StepNumber, IsReadAndWrittenExactly) {
    std::mt19937_64 random(1);
    for (int i = 0; i < 200'000; ++i) {
        // Shifting by 0 to 63 bits gives numbers of 1 to 20 digits rather than mostly the longest.
        std::string text = std::to_string(random() >> random() % 64);
        text.insert(random() % (text.size() + 1), ".");
        if (random() % 4 == 0) text += "E" + std::to_string(static_cast<int>(random() % 60) - 30);
        const std::string padded = text + std::string(8, '\0');
        const char* at = padded.data();
        ASSERT_EQ(sdai::parseStepNumber(at).real, std::strtod(text.c_str(), nullptr)) << text;

        // Random bits give doubles of all magnitudes, tiny ones included; infinities and NaN are
        // skipped.
        double value = std::bit_cast<double>(random());
        if (!std::isfinite(value)) continue;
        std::string written;
        sdai::appendStepReal(value, written);
        written.append(8, '\0');
        at = written.data();
        ASSERT_EQ(sdai::parseStepNumber(at).real, value) << written;
        // The pointer must stand on the first zero byte of the padding, so no written character
        // was left unread.
        ASSERT_EQ(*at, '\0') << written;
    }
}

}    // namespace
