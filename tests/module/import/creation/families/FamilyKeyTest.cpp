#include "module/import/creation/families/FamilyKey.h"

#include <gtest/gtest.h>

// Many lengths are multiples of 1/64 inch, such as half the thickness of a steel beam's web. Rotating a shape in plan
// and back changes them slightly, but mustn't change the key.
TEST(FamilyKey, IgnoresRoundingErrorsOfLengths) {
    for (int sixtyFourths = -64; sixtyFourths <= 64; ++sixtyFourths) {
        const double length = sixtyFourths / (64. * 12);
        EXPECT_EQ(FamilyKey::snap(length + 1e-9), FamilyKey::snap(length - 1e-9)) << sixtyFourths << "/64 inch";
    }
}
