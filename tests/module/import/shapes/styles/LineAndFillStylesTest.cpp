// Line styles and fill patterns of a file, which become those of the document.
#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/MaterialData.h"
#include "module/import/shapes/styles/StyledItems.h"
#include "tests/SimpleGeometry.h"
#include "tests/StepText.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::DoubleNear;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pointwise;

class FileStyles : public ImportFile {
protected:
    // Begins the import of a file with the given styles, in metres and degrees. #10 is red, and #11 a continuous curve
    // font. `viewScale` is 0.02 for a view at 1:50.
    void beginWithStyles(const std::string& styles, double viewScale = 1) {
        begin(R"(
#1=IFCPROJECT('p',$,$,$,$,$,$,$,#2);
#2=IFCUNITASSIGNMENT((#3,#4));
#3=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);
#4=IFCCONVERSIONBASEDUNIT(#5,.PLANEANGLEUNIT.,'DEGREE',#6);
#5=IFCDIMENSIONALEXPONENTS(0,0,0,0,0,0,0);
#6=IFCMEASUREWITHUNIT(IFCPLANEANGLEMEASURE(0.0174532925199433),#7);
#7=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);
#10=IFCCOLOURRGB($,1.,0.,0.);
#11=IFCDRAUGHTINGPREDEFINEDCURVEFONT('continuous');)" +
              styles);
        ASSERT_EQ(importer->import(nullptr, nullptr), ItfGenericError::Success);    // reads the units
        session().getImportInfoIFC().setViewScale(viewScale);
    }
    IFCAnyHandle get(IFCEntityType type, std::size_t index = 0) const {
        std::vector<IFCAnyHandle> all;
        importer->getFileOwner().getEDMModel().getEntityList(type, all, IFCSubtypes::Include);
        return index < all.size() ? all[index] : IFCAnyHandle();
    }
    // Returns the line style of the styled item.
    GStyle readLineStyle(std::size_t index = 0) {
        CurveLoop loop(true);
        loop.append(GLine({0, 0, 0}, {1, 0, 0}));
        EXPECT_EQ(processIFCStyledItem(get(IFCEntityType::IfcStyledItem, index), session(), StyleKind::Curve,
                                       {.curves = &loop}),
                  0);
        const GStyleElem* const style = categories().getGStyle(loop[0].getGStyleId());
        return style ? style->get() : GStyle{.pen = 0};
    }
    const CategoryTableInterface& categories() const { return *document->getStyleSettings()->getCategoryTable(); }
    double penWidth(int pen) const { return document->getStyleSettings()->getPenWidthTable()->getDraftPen(pen); }

    static std::string writeStyledItem(int id, const std::string& style) {
        const std::string assignment = "#" + std::to_string(id + 1);
        return "#" + std::to_string(id) + "=IFCSTYLEDITEM($,(" + assignment + "),$);" + assignment +
               "=IFCPRESENTATIONSTYLEASSIGNMENT((" + style + "));";
    }
};

TEST_F(FileStyles, OfLinesAreImported) {
    const std::string dashedFont = R"(
#31=IFCCURVESTYLEFONT('Dashes',(#32,#33));
#32=IFCCURVESTYLEFONTPATTERN(1.2,0.3);
#33=IFCCURVESTYLEFONTPATTERN(0.,0.3);)";
    const std::vector<LineSeg> segmentsOnPaper{{LineSeg::Dash, 0.012 * kFeetPerMetre},
                                               {LineSeg::Space, 0.003 * kFeetPerMetre},
                                               {LineSeg::Dot, 0},
                                               {LineSeg::Space, 0.003 * kFeetPerMetre}};
    // clang-format off
    struct Case { const char* name; std::string style, moreRecords; PackedColor color; double widthMm; std::vector<LineSeg> segments; double viewScale = 1, lengthFactor = 1; };
    const Case cases[] = {
        {"plain",                  "$,$,$",                                  "",      0,                     0.1,  {}},
        {"coloured",               "#11,IFCPOSITIVELENGTHMEASURE(0.0007),#10", "",    packColor(255, 0, 0),  0.7,  {}},
        {"a width of its own",     "$,IFCPOSITIVELENGTHMEASURE(0.0123),$",   "",      0,                     12.3, {}},
        {"a colour by name",       "$,IFCDESCRIPTIVEMEASURE('ByLayer'),#31", "#31=IFCDRAUGHTINGPREDEFINEDCOLOUR('BLUE');", packColor(0, 0, 255), 0.1, {}},
        {"dashed",                 "#31,$,$",                                dashedFont, 0,                  0.1,  segmentsOnPaper},
        {"dashed at 1:50",         "#31,$,$",                                dashedFont, 0,                  0.1,  segmentsOnPaper, 0.02, 2},
        {"dashed twice as long",   "#34,$,$", dashedFont + "#34=IFCCURVESTYLEFONTANDSCALING('Long',#31,2.);", 0, 0.1,  segmentsOnPaper, 1, 2},
        {"in units of their own",  "#31,IFCPOSITIVELENGTHMEASURE(25.),$", "#31=IFCCURVESTYLEFONT('Dashes',(#32));#32=IFCCURVESTYLEFONTPATTERN(1500.,500.);",
         0, 0.25, {{LineSeg::Dash, 0.015 * kFeetPerMetre}, {LineSeg::Space, 0.005 * kFeetPerMetre}}},
        {"dashed by name",         "#31,$,$", "#31=IFCDRAUGHTINGPREDEFINEDCURVEFONT('dashed');", 0, 0.1, {{LineSeg::Dash, 0.004 * kFeetPerMetre}, {LineSeg::Space, 0.001 * kFeetPerMetre}}},
        {"what nobody can read",   "#34,IFCPOSITIVELENGTHMEASURE(-1.),#35",
         "#34=IFCCURVESTYLEFONTANDSCALING('',#34,1.);#35=IFCDRAUGHTINGPREDEFINEDCOLOUR('orange');",     0,     0.1,  {}},
        {"dashes without length",  "#31,$,$", "#31=IFCCURVESTYLEFONT('',(#32));#32=IFCCURVESTYLEFONTPATTERN(0.,0.);", 0, 0.1, {}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        beginWithStyles(writeStyledItem(20, "#22") + "#22=IFCCURVESTYLE('Lines'," + c.style + ");" + c.moreRecords,
                        c.viewScale);
        const GStyle lineStyle = readLineStyle();
        EXPECT_EQ(lineStyle.color, c.color);
        EXPECT_NEAR(penWidth(lineStyle.pen) * 304.8, c.widthMm, 0.001);
        const LinePattern* const pattern =
            document->getStyleSettings()->getLinePatternTable()->get(lineStyle.linePatternId);
        EXPECT_EQ(lineStyle.linePatternId == kSolidLinePattern, c.segments.empty());
        ASSERT_EQ(pattern ? pattern->segments.size() : 0, c.segments.size());
        for (std::size_t i = 0; i < c.segments.size(); ++i) {
            EXPECT_EQ(pattern->segments[i].kind, c.segments[i].kind);
            EXPECT_NEAR(pattern->segments[i].length, c.segments[i].length * c.lengthFactor, 1e-9);
        }
        EXPECT_TRUE(categories().findSubcategory(OST_Lines, "Lines").isValid());
    }
}

// A new project has a red line style "Lines", and the file has a black and a red one of this name. The black one
// replaces that of the project, with one warning. The red one gets another name.
TEST_F(FileStyles, OfTheSameNameStaySeparate) {
    document = createNewProject();
    CategoryTableInterface& categoryTable = *document->getStyleSettingsForWrite()->getCategoryTableForWrite();
    const ElementId linesCategory = categoryTable.addCategory({.name = "Lines", .parentId = OST_Lines});
    categoryTable.setGStyle(linesCategory, GStyleKind::Projection, {.pen = 2, .color = packColor(255, 0, 0)});
    const std::string styles =
        writeStyledItem(20, "#22") + writeStyledItem(30, "#32") +
        "#22=IFCCURVESTYLE('Lines',$,IFCPOSITIVELENGTHMEASURE(0.0123),$);#32=IFCCURVESTYLE('Lines',$,$,#10);";
    beginWithStyles(styles);
    const std::size_t before = importer->getGenericUserWarnings().size();
    EXPECT_EQ(readLineStyle(0).color, 0u);
    EXPECT_EQ(readLineStyle(1).color, packColor(255, 0, 0));
    EXPECT_EQ(readLineStyle(0).color, 0u);
    ASSERT_EQ(importer->getGenericUserWarnings().size(), before + 1);

    beginWithStyles(styles);
    EXPECT_EQ(readLineStyle(0).color, 0u);    // as in the first import
    EXPECT_EQ(readLineStyle(1).color, packColor(255, 0, 0));
    EXPECT_EQ(importer->getGenericUserWarnings().size(), before);
}

// Some programs write a new style for each line.
TEST_F(FileStyles, WithoutNamesAreMergedIfEqual) {
    const auto dashed = [](const std::string& style, const std::string& font, const std::string& pattern) {
        return style + "=IFCCURVESTYLE($," + font + ",$,#10);" + font + "=IFCCURVESTYLEFONT($,(" + pattern + "));" +
               pattern + "=IFCCURVESTYLEFONTPATTERN(1.2,0.3);";
    };
    beginWithStyles(writeStyledItem(20, "#22") + writeStyledItem(30, "#32") + dashed("#22", "#23", "#24") +
                    dashed("#32", "#33", "#34"));
    const std::size_t before = document->getStyleSettings()->getLinePatternTable()->getIds().size();
    const GStyle first = readLineStyle(0);
    EXPECT_EQ(readLineStyle(1), first);
    EXPECT_EQ(document->getStyleSettings()->getLinePatternTable()->getIds().size(), before + 1);
    EXPECT_TRUE(categories().findSubcategory(OST_Lines, "IfcCurveStyle #22").isValid());
    EXPECT_FALSE(categories().findSubcategory(OST_Lines, "IfcCurveStyle #32").isValid());
}

// Exports omit the width of the first pen, so an imported line of that width gets another pen.
TEST_F(FileStyles, AvoidTheFirstPen) {
    beginWithStyles(writeStyledItem(20, "#22") + "#22=IFCCURVESTYLE('Lines',$,IFCPOSITIVELENGTHMEASURE(0.0001),$);");
    const int pen = readLineStyle().pen;
    EXPECT_GT(pen, 1);
    EXPECT_NEAR(penWidth(pen) * 304.8, 0.1, 0.001);
}

TEST_F(FileStyles, UseTheClosestPenOnceAllAreTaken) {
    std::string styles;
    for (int i = 0; i < 16; ++i) {
        const int id = 100 + 10 * i;
        styles += writeStyledItem(id, "#" + std::to_string(id + 2)) + "#" + std::to_string(id + 2) +
                  "=IFCCURVESTYLE($,$,IFCPOSITIVELENGTHMEASURE(" + std::to_string(0.1 + 0.01 * i) + "),$);";
    }
    beginWithStyles(styles);
    for (int i = 0; i < 16; ++i) {
        const int pen = readLineStyle(i).pen;
        EXPECT_EQ(pen, i < 14 ? i + 2 : 15);    // pens 1 and 16 keep their widths
        EXPECT_NEAR(penWidth(pen), std::min(0.1 + 0.01 * i, 0.23) * kFeetPerMetre, 1e-6);
    }
}

TEST_F(FileStyles, OfAreasAreImported) {
    const std::string lineStyle = "#40=IFCCURVESTYLE('Line',#11,$,#10);", point = "#41=IFCCARTESIANPOINT((0.1,0.2));";
    const auto hatch = [](const std::string& distance, const std::string& pointsAndAngle) {
        return "#30=IFCFILLAREASTYLEHATCHING(#40," + distance + "," + pointsAndAngle + ");";
    };
    const std::string halfMetre = "IFCPOSITIVELENGTHMEASURE(0.5)";
    // The angle is in degrees, and lengths are in metres.
    struct Grid {
        double angle, x, y, shift, spacing;
        std::vector<double> dashes = {};
    };
    struct Case {
        const char* name;
        std::string styles, moreRecords;
        std::vector<Grid> grids;
        PackedColor color = packColor(255, 0, 0);
    };
    const Case cases[] = {
        {"a colour", "#10", "", {}},
        {"a hatch", "#30", lineStyle + hatch(halfMetre, "$,$,45."), {{45, 0, 0, 0, 0.5}}},
        {"beside the origin", "#30", lineStyle + point + hatch(halfMetre, "#41,#41,0."), {{0, 0.2, 0.4, 0, 0.5}}},
        {"two directions",
         "#30",
         lineStyle + hatch("#42", "$,$,0.") + R"(
#42=IFCTWODIRECTIONREPEATFACTOR(#43,#44);
#43=IFCVECTOR(#45,0.5);
#44=IFCVECTOR(#46,2.);
#45=IFCDIRECTION((0.,1.));
#46=IFCDIRECTION((0.6,0.8));)",
         {{0, 0, 0, 0, 0.5}, {0, 0, 0, 1.2, 1.6}}},
        {"upright lines",
         "#30",
         lineStyle + hatch("#42", "$,$,90.") + R"(
#42=IFCTWODIRECTIONREPEATFACTOR(#43,#44);
#43=IFCVECTOR(#45,0.5);
#44=IFCVECTOR(#46,2.);
#45=IFCDIRECTION((1.,0.));
#46=IFCDIRECTION((0.,1.));)",
         {{90, 0, 0, 0, 0.5}}},
        {"dashes",
         "#30",
         hatch(halfMetre, "$,$,0.") + "#40=IFCCURVESTYLE('Line',#42,$,$);#42=IFCCURVESTYLEFONT('',(#43));"
                                      "#43=IFCCURVESTYLEFONTPATTERN(0.2,0.1);",
         {{0, 0, 0, 0, 0.5, {0.2, 0.1}}},
         0},
        {"dashes in millimetres",
         "#30",
         hatch(halfMetre, "$,$,0.") + "#40=IFCCURVESTYLE('Line',#42,$,$);#42=IFCCURVESTYLEFONT('',(#43));"
                                      "#43=IFCCURVESTYLEFONTPATTERN(650.,5350.);",
         {{0, 0, 0, 0, 0.5, {0.65, 5.35}}},
         0},
        {"dashed by name",
         "#30",
         hatch(halfMetre, "$,$,0.") +
             "#40=IFCCURVESTYLE('Line',#42,$,$);#42=IFCDRAUGHTINGPREDEFINEDCURVEFONT('dashed');",
         {{0, 0, 0, 0, 0.5, {0.4, 0.1}}},
         0},
        {"beside tiles", "#10,#30", "#30=IFCEXTERNALLYDEFINEDHATCHSTYLE($,$,'Fish');", {}},
        {"beside a hatch without a spacing",
         "#10,#30",
         hatch("$", "$,$,0.") + "#40=IFCCURVESTYLE('Line',$,$,#41);#41=IFCCOLOURRGB($,0.,0.,1.);",
         {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        beginWithStyles(writeStyledItem(20, "#22") + "#22=IFCFILLAREASTYLE('Area',(" + c.styles + "));" +
                        c.moreRecords);
        // Areas have patterns in the size of the model. Cut patterns of materials are on paper, a hundred times
        // smaller.
        for (const bool isMaterial : {false, true}) {
            Face face;
            IFCImportMaterialData material;
            const StyledTarget target{.face = isMaterial ? nullptr : &face, .record = isMaterial ? &material : nullptr};
            ASSERT_EQ(processIFCStyledItem(get(IFCEntityType::IfcStyledItem), session(), StyleKind::FillArea, target),
                      0);
            const GFilling filling =
                isMaterial ? GFilling{*material.appearance.cutPattern, material.appearance.cutPatternColor}
                           : *face.getFilling();
            EXPECT_EQ(filling.color, c.color);
            const FillPattern& pattern = *document->getStyleSettings()->getFillPatternTable()->get(filling.patternId);
            EXPECT_EQ(pattern.name, "Area");
            EXPECT_EQ(pattern.target,
                      isMaterial || c.grids.empty() ? FillPatternTarget::Drafting : FillPatternTarget::Model);
            ASSERT_EQ(pattern.grids.size(), c.grids.size());
            const double unit = isMaterial ? kFeetPerMetre / 100 : kFeetPerMetre;
            for (std::size_t i = 0; i < c.grids.size(); ++i) {
                const Grid& grid = c.grids[i];
                std::vector<double> dashes;
                for (double dash : pattern.grids[i].dashes) dashes.push_back(dash / unit);
                EXPECT_NEAR(pattern.grids[i].angle * 180 / kPi, grid.angle, 1e-6);
                EXPECT_THAT(pattern.grids[i].origin,
                            ElementsAre(DoubleNear(grid.x * unit, 1e-9), DoubleNear(grid.y * unit, 1e-9)));
                EXPECT_THAT(pattern.grids[i].deltas,
                            ElementsAre(DoubleNear(grid.shift * unit, 1e-9), DoubleNear(grid.spacing * unit, 1e-9)));
                EXPECT_THAT(dashes, Pointwise(DoubleNear(1e-9), grid.dashes));
            }
        }
    }
}

// Reading a hatch without a valid spacing fails each time, and leaves no pattern in the document.
TEST_F(FileStyles, FillNothingWithoutASpacing) {
    const auto countPatterns = [&] { return document->getStyleSettings()->getFillPatternTable()->getIds().size(); };
    for (const char* distance : {"IFCPOSITIVELENGTHMEASURE(0.)", "IFCLABEL('wide')", "$", "#42"}) {
        SCOPED_TRACE(distance);
        document.reset();
        beginWithStyles(writeStyledItem(20, "#22") + fillIn(R"(
#22=IFCFILLAREASTYLE('Area',(#30));
#40=IFCCURVESTYLE('Line',#11,$,#10);
#30=IFCFILLAREASTYLEHATCHING(#40,%,$,$,0.);
#42=IFCONEDIRECTIONREPEATFACTOR(#43);
#43=IFCVECTOR(#44,0.);
#44=IFCDIRECTION((0.,1.));)",
                                                            distance));
        const std::size_t before = countPatterns();
        for (int round = 0; round < 2; ++round) {
            Face face;
            EXPECT_NE(processIFCStyledItem(get(IFCEntityType::IfcStyledItem), session(), StyleKind::FillArea,
                                           {.face = &face}),
                      0);
            EXPECT_FALSE(face.getFilling());
        }
        EXPECT_EQ(countPatterns(), before);
        EXPECT_TRUE(importer->getGenericUserWarnings().contains(loadAndFormatResourceString(IDS_IFC_STYLE_NOT_SHOWN) +
                                                                " \"Area\""));
    }
}

}    // namespace
