#include "host/elements/sketch/Grid.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using Grids = ProductFile;

// One axis runs against its curve, one has no tag, and one has a corner. The grid is at 10 m along x.
TEST_F(Grids, BecomeOneElementPerAxis) {
    importProducts(R"(
#100=IFCGRID('grid',$,$,$,$,#50,$,(#101,#102),(#103,#104),$);
#101=IFCGRIDAXIS('A',#110,.T.);
#102=IFCGRIDAXIS('B',#110,.F.);
#103=IFCGRIDAXIS($,#110,.T.);
#104=IFCGRIDAXIS('C',#111,.T.);
#110=IFCPOLYLINE((#112,#113));
#111=IFCPOLYLINE((#112,#113,#114));
#112=IFCCARTESIANPOINT((0.,0.));
#113=IFCCARTESIANPOINT((0.,5.));
#114=IFCCARTESIANPOINT((3.,5.));)",
                   "#100");
    std::vector<std::pair<std::string, double>> axes;    // their names, and the y coordinates of their starts
    for (const Grid* axis : document->getElements<Grid>()) {
        EXPECT_NEAR(axis->getCurve().getEnd(0).x * 0.3048, 10, 1e-9);
        axes.emplace_back(axis->getName().toUtf8(), std::round(axis->getCurve().getEnd(0).y * 0.3048));
    }
    EXPECT_THAT(axes, ::testing::ElementsAre(std::pair("A", 0), std::pair("B", 5), std::pair("3", 0)));
    EXPECT_THAT(warnings(), ::testing::ElementsAre(::testing::EndsWith("#104")));
}

// The file is in millimetres. The grid is turned to the left by 90 degrees, at 2 m along x.
TEST_F(Grids, FollowTheirPlacement) {
    std::string data = building("#100") + R"(
#100=IFCGRID('grid',$,$,$,$,#120,$,(#101),(#102),$);
#101=IFCGRIDAXIS('A',#110,.T.);
#102=IFCGRIDAXIS('B',#111,.T.);
#110=IFCPOLYLINE((#112,#113));
#111=IFCCIRCLE(#115,1000.);
#112=IFCCARTESIANPOINT((0.,0.));
#113=IFCCARTESIANPOINT((5000.,0.));
#115=IFCAXIS2PLACEMENT2D(#112,$);
#120=IFCLOCALPLACEMENT(#31,#121);
#121=IFCAXIS2PLACEMENT3D(#122,$,#123);
#122=IFCCARTESIANPOINT((2000.,0.,0.));
#123=IFCDIRECTION((0.,1.,0.));)";
    begin(data.replace(data.find(".LENGTHUNIT.,$"), 14, ".LENGTHUNIT.,.MILLI."));
    ASSERT_EQ(importer->import(nullptr, nullptr), ItfGenericError::Success);
    const std::vector<Grid*> axes = document->getElements<Grid>();
    ASSERT_EQ(axes.size(), 1u);
    EXPECT_THAT(axes[0]->getCurve().getEnd(0) * 0.3048, Near(XYZ(2, 0, 0.004)));
    EXPECT_THAT(axes[0]->getCurve().getEnd(1) * 0.3048, Near(XYZ(2, 5, 0.004)));
}

}    // namespace
