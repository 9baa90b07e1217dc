#include "host/base/AString.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>

#include "host/base/Resources.h"

using namespace std::string_literals;

TEST(AString, ReadsAndWritesUtf8) {
    struct Case {
        const char* name;
        std::string utf8;
        std::u16string text;
    };
    const Case cases[] = {
        {"nothing", "", u""},
        {"ASCII", "Wall 1", u"Wall 1"},
        {"two, three and four bytes", "\xC3\x9F\xE2\x82\xAC\xF0\x9F\x8F\xA0!", u"\u00DF\u20AC\U0001F3E0!"},
        {"zero inside", "a\0b"s, u"a\0b"s},
        {"last character of Unicode", "\xF4\x8F\xBF\xBF", u"\U0010FFFF"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(AString(c.utf8).view(), c.text);
        EXPECT_EQ(AString(c.text).toUtf8(), c.utf8);
    }
}

TEST(AString, ReplacesInvalidCharacters) {
    struct Case {
        const char* name;
        std::string utf8;
        std::u16string text;
    };
    const Case cases[] = {
        {"stray continuation byte", "a\x80z", u"a\uFFFDz"},
        {"Latin-1", "T\xFCr", u"T\uFFFDr"},
        {"cut by the end", "a\xE2\x82", u"a\uFFFD"},
        {"cut by the next character", "\xE2\x82\xC3\x9F", u"\uFFFD\u00DF"},
        {"overlong encoding", "\xC0\xAF", u"\uFFFD"},
        {"a surrogate", "\xED\xA0\x80", u"\uFFFD"},
        {"beyond the last character", "\xF4\x90\x80\x80", u"\uFFFD"},
        {"no lead byte at all", "\xFF", u"\uFFFD"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(AString(c.utf8).view(), c.text);
    }
    EXPECT_EQ(AString(std::u16string{u'a', 0xD83C, u'b', 0xDFE0}).toUtf8(),
              "a\xEF\xBF\xBD"
              "b\xEF\xBF\xBD");
    EXPECT_TRUE(AString(static_cast<const char*>(nullptr)).empty());
}

TEST(AString, FormatsAsPrintfDoes) {
    const AString wall = "W\u00E4nde";
    struct Case {
        AString text;
        const char* expected;
    };
    const Case cases[] = {
        {AString::format("%s of %s: %d", wall, "house", -7), "W\u00E4nde of house: -7"},
        {AString::format("%lf %.2f %g", 2.5, 1.005e3, 1e-9), "2.500000 1005.00 1e-09"},
        {AString::format("[%5d|%-5d|%05d|%+d]", 42, 42, -42, 42), "[   42|42   |-0042|+42]"},
        {AString::format("[%8s|%-8s|%.3s]", wall, "ab", "abcdef"), "[   W\u00E4nde|ab      |abc]"},
        {AString::format("%x %02X %c", 255, 10, 'q'), "ff 0A q"},
        {AString::format("%lld %zu %u", std::int64_t{-1} << 62, std::size_t{5}, ~0u),
         "-4611686018427387904 5 4294967295"},
        {AString::format("100%% of %s", "it"), "100% of it"},
        // The argument's type counts, so a wrong conversion letter does no harm.
        {AString::format("%d %s %s", "text", 3, 0.5), "text 3 0.5"},
        {AString::format("%s and %s", "one"), "one and %s"},
        {AString::format("a lone %"), "a lone %"},
        // Conversions in the text of an argument aren't expanded.
        {AString::format("%s %s", "%s%n", "b"), "%s%n b"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.text, c.expected);

    EXPECT_EQ(AString::format("%.1000f", std::numeric_limits<double>::max()).size(), 309u + 1 + 1000);
    EXPECT_EQ(AString::format("%99999999999d", 1).size(), 1000u);
}

TEST(AString, ComparesIgnoringCase) {
    // clang-format off
    struct Case { const char* a; const char* b; int expected; };
    const Case cases[] = {
        {"IfcWall",      "IFCWALL",      0},
        {"T\u00DCR",     "t\u00FCr",     0},
        {"\u0160KODA",   "\u0161koda",   0},
        {"\u03A9\u0388", "\u03C9\u03AD", 0},
        {"\u0416\u0401", "\u0436\u0451", 0},
        {"\u00D7",       "\u00F7",       -1},    // ÷ isn't the lower case of ×
        {"Wall",         "WallType",     -1},
        {"b",            "A",            1},
    };
    // clang-format on
    for (const Case& c : cases) {
        const int result = AString(c.a).compareNoCase(c.b);
        EXPECT_EQ((result > 0) - (result < 0), c.expected) << c.a << " and " << c.b;
    }
    EXPECT_EQ(AString("\u017D\u00FF\u0441z[").toUpper(), "\u017D\u0178\u0421Z[");
}

// Warnings are searched by prefix in a sorted set, so texts with the same prefix must be adjacent.
TEST(AString, SortsByCodeUnits) {
    const AString texts[] = {"", "A", "AB", "a", "ab", "\u00E9", "\u20AC", "\uFFFD"};
    for (std::size_t i = 0; i + 1 < std::size(texts); ++i) EXPECT_LT(texts[i], texts[i + 1]);
}

TEST(AString, ReplacesAndExtractsParts) {
    AString lines = "a\r\nb\r\n\r\nc";
    lines.replaceAll("\r\n", "|");
    EXPECT_EQ(lines, "a|b||c");
    lines.replaceAll("|", "||");    // replacements aren't searched again
    EXPECT_EQ(lines, "a||b||||c");
    lines.replaceAll("", "x");
    EXPECT_EQ(lines, "a||b||||c");
    lines.removeAll(u'|');
    EXPECT_EQ(lines, "abc");

    EXPECT_EQ(lines.left(2), "ab");
    EXPECT_EQ(lines.right(2), "bc");
    EXPECT_EQ(lines.left(9) + lines.right(9), "abcabc");
    EXPECT_EQ(lines.mid(4), "");
    EXPECT_EQ(AString(" \t a b\r\n").trimmed(), "a b");
    EXPECT_EQ(AString(" \t").trimmed(), "");
}

TEST(Resources, CanBeReplaced) {
    EXPECT_EQ(AString::loadString(String_Zolvi_IFCZIPExt), ".ifcZIP");
    setResourceText(String_Zolvi_IFCZIPExt, ".zip");
    EXPECT_EQ(AString::loadString(String_Zolvi_IFCZIPExt), ".zip");
    setResourceText(String_Zolvi_IFCZIPExt, {});
    EXPECT_EQ(AString::loadString(String_Zolvi_IFCZIPExt), ".ifcZIP");
    EXPECT_EQ(AString::loadString(-5), "");
}
