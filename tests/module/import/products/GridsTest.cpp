#include "host/sketch/Grid.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using Grids = ProductFile;

// One axis runs against its curve, one has no tag, and one has a corner. The grid is 10 m along x.
TEST_F(Grids, BecomeTheirAxes) {
    importProducts("#100=IFCGRID('grid',$,$,$,$,#50,$,(#101,#102),(#103,#104),$);#101=IFCGRIDAXIS('A',#110,.T.);#102=IFCGRIDAXIS('B',#110,.F.);"
                   "#103=IFCGRIDAXIS($,#110,.T.);#104=IFCGRIDAXIS('C',#111,.T.);#110=IFCPOLYLINE((#112,#113));#111=IFCPOLYLINE((#112,#113,#114));"
                   "#112=IFCCARTESIANPOINT((0.,0.));#113=IFCCARTESIANPOINT((0.,5.));#114=IFCCARTESIANPOINT((3.,5.));", "#100");
    std::vector<std::pair<std::string, double>> axes;    // and where they begin
    for (const Grid* axis : document->getElements<Grid>()) {
        EXPECT_NEAR(axis->getCurve().getEnd(0).x * 0.3048, 10, 1e-9);
        axes.emplace_back(axis->getName().toUtf8(), std::round(axis->getCurve().getEnd(0).y * 0.3048));
    }
    EXPECT_THAT(axes, ::testing::ElementsAre(std::pair("A", 0), std::pair("B", 5), std::pair("3", 0)));
    EXPECT_THAT(warnings(), ::testing::ElementsAre(::testing::EndsWith("#104")));
}

}  // namespace
