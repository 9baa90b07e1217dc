#include "tests/valid/FindFaults.h"

#include "tests/StepText.h"
#include "tests/app/ProgramFixture.h"

namespace {

class FindFaultsTest : public ProgramFixture {};

// Some programs write 1,5 for 1.5.
TEST_F(FindFaultsTest, ReportsCommasInNumbers) {
    std::ofstream(folder / "in.ifc") << projectFile("#10=IFCDIRECTION((0,5,0,5,1,0));\n");
    EXPECT_THAT(valid::findFaults(folder / "in.ifc"),
                ::testing::Contains("#10 IfcDirection: DirectionRatios has 6 members, too many"));
}

}    // namespace
