/*
 * Warning texts are compared in full by default, and by their first characters while a setter
 * object is alive. Two texts of which neither is less than the other are one entry to a std::set,
 * so a lookup can find a warning that differs only in its end. The length is shared by all
 * comparisons, and a setter's destructor brings back the previous one.
 */
#include "IFCWarningAString.h"

#include <gtest/gtest.h>

using Setter = IFCWarningAStringCompareLengthSetter;

TEST(IFCWarningAString, ComparesOnlyTheStartWhileALengthIsSet) {
    // clang-format off
    struct Case { int length; const char* a; const char* b; bool areSame; };
    const Case cases[] = {
        {-1, "wall 1", "wall 2",  false},
        {0,  "wall 1", "wall 2",  false},
        {4,  "wall 1", "wall 2",  true},
        {4,  "wala 1", "wall 1",  false},
        {4,  "wal",    "wall 1",  false},    // shorter than the length, so compared in full
        {4,  "wal",    "wal",     true},
        {6,  "wall 1", "wall 12", true},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(std::to_string(c.length) + ": " + c.a + ", " + c.b);
        Setter setter(c.length);
        const IFCWarningAString a = c.a, b = c.b;
        // In the cases that differ, a is the smaller text, so b < a is false in all of them.
        EXPECT_EQ(a < b, !c.areSame);
        EXPECT_FALSE(b < a);
    }
}

TEST(IFCWarningAString, ComparisonLengthsCanBeNested) {
    const IFCWarningAString a = "12345678a", b = "12345678b", c = "1234z";
    {
        Setter four(4);
        {
            Setter eight(8);
            EXPECT_FALSE(a < b);
            EXPECT_TRUE(a < c);
        }
        EXPECT_FALSE(a < c);
    }
    EXPECT_TRUE(a < b);
}

TEST(IFCWarningAString, FindsEntriesWithTheSameStart) {
    std::set<IFCWarningAString> warnings = {"Door #1", "Wall: no body #1", "Wall: no axis #7", "W", "Window #3"};
    const IFCWarningAString message = "Wall: no body #25";
    EXPECT_EQ(warnings.find(message), warnings.end());
    // The 14 characters are "Wall: no body ", so #1 and #25 are ignored while "Wall: no axis"
    // still differs.
    Setter setter(14);
    ASSERT_NE(warnings.find(message), warnings.end());
    EXPECT_EQ(*warnings.find(message), "Wall: no body #1");
}
