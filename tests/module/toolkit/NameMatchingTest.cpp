/*
 * Names are compared without regard to case, spaces and underscores, and by a second function also
 * without regard to apostrophes. One table gives the expected result of both for each pair.
 */
#include "module/toolkit/NameMatching.h"

#include <gtest/gtest.h>

namespace {

TEST(Names, MatchIgnoringCaseSpacesAndUnderscores) {
    // clang-format off
    struct Case { const char* a; const char* b; bool match; bool matchIgnoringApostrophes; };
    // Separators are skipped wherever they stand, so "_ " matches an empty name. Ö matches ö, but
    // ö doesn't match o: case folding goes beyond ASCII and keeps accents.
    const Case cases[] = {
        {"Name Override", "name_override", true,  true},
        {"NAMEOVERRIDE",  "NameOverride",  true,  true},
        {" _Name_ ",      "name",          true,  true},
        {"Doors' Width",  "DoorsWidth",    false, true},
        {"",              "_ ",            true,  true},
        {"",              "a",             false, false},
        {"Name",          "Name2",         false, false},
        {"Name2",         "Name",          false, false},
        {"Höhe_über NN",  "HÖHE ÜBER_NN",  true,  true},
        {"Höhe",          "Hohe",          false, false},
        {"@",             "`",             false, false},    // differ only in the bit that marks lower case
    };
    // clang-format on
    for (const Case& c : cases) {
        EXPECT_EQ(namesMatch(c.a, c.b), c.match) << c.a << " and " << c.b;
        EXPECT_EQ(namesMatch(c.b, c.a), c.match) << c.b << " and " << c.a;
        EXPECT_EQ(namesMatchIgnoringApostrophes(c.a, c.b), c.matchIgnoringApostrophes) << c.a << " and " << c.b;
    }
}

}    // namespace
