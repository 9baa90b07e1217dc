#include "module/import/creation/families/FamilyKey.h"

#include <gtest/gtest.h>

// The web of a steel beam reaches 3/16 of an inch to either side. Rotating it in plan and back changes that slightly.
TEST(FamilyKey, IgnoresRoundingErrorsOfLengths) {
    for (int sixtyFourths = -64; sixtyFourths <= 64; ++sixtyFourths) {
        const double length = sixtyFourths / (64. * 12);
        EXPECT_EQ(FamilyKey::snap(length + 1e-9), FamilyKey::snap(length - 1e-9)) << sixtyFourths << "/64 inch";
    }
}
