// Files with circular references or excessive nesting: only what depends on these is lost, and the user is warned.
// Large files must not be mistaken for such files.
#include "module/import/session/ReadingGuard.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using CircularReferences = ProductFile;
using NestedAssemblies = ProductFile;
using ReadingGuards = ProductFile;

TEST_F(CircularReferences, LoseOnlyWhatDependsOnThem) {
    // The product #100 has the body #130, and may have the property #140. The product #90 is a valid box.
    struct Case {
        const char* name;
        std::string data;
        bool isLost;
    };
    const std::string extrusion = "#130=IFCEXTRUDEDAREASOLID(#131,#4,#6,1.);",
                      extrusionFromCurve = extrusion + "#131=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#132);",
                      box = "#130=IFCEXTRUDEDAREASOLID(#65,#4,#6,1.);";
    const Case cases[] = {
        {"a map in itself",
         "#130=IFCMAPPEDITEM(#131,#134);#131=IFCREPRESENTATIONMAP(#4,#132);"
         "#132=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(#130));",
         true},
        {"an operand", "#130=IFCBOOLEANRESULT(.DIFFERENCE.,#130,#60);", true},
        {"a profile",
         extrusion +
             "#131=IFCDERIVEDPROFILEDEF(.AREA.,$,#131,#133,$);#133=IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#64,$);",
         true},
        {"a trimmed curve",
         extrusionFromCurve +
             "#132=IFCTRIMMEDCURVE(#132,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(1.)),.T.,.PARAMETER.);",
         true},
        {"a chain",
         extrusionFromCurve +
             "#132=IFCCOMPOSITECURVE((#133),.F.);#133=IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#132);",
         true},
        {"an offset", extrusionFromCurve + "#132=IFCOFFSETCURVE2D(#132,1.,.F.);", true},
        {"a property", box + "#140=IFCCOMPLEXPROPERTY('Parts',$,'',(#140));", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        importProducts("#90=IFCBUILDINGELEMENTPROXY('box',$,$,$,$,#50,#91,$,$);" + body(91, "#61") +
                           "#100=IFCBUILDINGELEMENTPROXY('circle',$,$,$,$,#50,#101,$,$);" + body(101, "#130") +
                           fillIn(R"(
#134=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);
#150=IFCRELDEFINESBYPROPERTIES('d',$,$,$,(#100),#151);
#151=IFCPROPERTYSET('s',$,'Set',$,(%));
#152=IFCPROPERTYSINGLEVALUE('Plain',$,IFCLABEL('x'),$);)",
                                  (c.isLost ? std::string("#152") : "#140")) +
                           c.data,
                       "#90,#100");
        EXPECT_TRUE(find("box"));
        EXPECT_EQ(find("circle") != nullptr, !c.isLost);
        EXPECT_FALSE(warnings().empty());
    }
}

// Forty layers of two assemblies each. Both assemblies of a layer are parts of both in the layer above, or assigned to
// them. This gives more than 10^12 paths, which end at panes or at nothing.
TEST_F(NestedAssemblies, AreReadDespiteCountlessPaths) {
    for (const std::string relation :
         {"IFCRELAGGREGATES('r',$,$,$,#%,(#&,#@))", "IFCRELASSIGNSTOPRODUCT('r',$,$,$,(#&,#@),$,#%)"}) {
        SCOPED_TRACE(relation);
        document.reset();
        constexpr int kFirstId = 1000, kLastId = kFirstId + 40 * 10;
        std::string data =
            "#100=IFCCURTAINWALL('wall',$,$,$,$,#50,$,$);#101=IFCRELAGGREGATES('a',$,$,$,#100,(#1000,#1001));" +
            body(110, "#60");
        for (int layer = kFirstId; layer < kLastId; layer += 10)
            for (const int assembly : {layer, layer + 1}) {
                data += "#" + std::to_string(assembly) + "=IFCELEMENTASSEMBLY('w',$,$,$,$,#50,$,$,$,$);#" +
                        std::to_string(assembly + 2) + "=";
                for (const char c : relation)
                    data += c == '%'   ? std::to_string(assembly)
                            : c == '&' ? std::to_string(layer + 10)
                            : c == '@' ? std::to_string(layer + 11)
                                       : std::string(1, c);
                data += ";";
            }
        for (const int last : {kLastId, kLastId + 1})
            data += "#" + std::to_string(last) + "=IFCPLATE('pane" + std::to_string(last) + "',$,$,$,$,#50,#110,$);";
        importProducts(data, "#100");
        EXPECT_TRUE(importer->getElementIdFor(entity(kLastId)).isValid());
        document.reset();
        importProducts(data.substr(0, data.find("#" + std::to_string(kLastId) + "=IFCPLATE")), "#100");
        EXPECT_FALSE(importer->getElementIdFor(entity(kFirstId)).isValid());
    }
}

// Each line of a survey is read twice, as an item and as a curve.
TEST_F(ReadingGuards, AllowLargeDrawings) {
    std::string data;
    for (int line = 1; line <= 102'000; ++line) data += "#" + std::to_string(line) + "=IFCPOLYLINE($);\n";
    begin(data);
    std::vector<IFCAnyHandle> lines;
    importer->getFileOwner().getEDMModel().getEntityList(IFCEntityType::IfcPolyline, lines, IFCSubtypes::Include);
    ASSERT_EQ(lines.size(), 102'000u);
    ReadingGuard guard;
    ASSERT_TRUE(guard.enter(Reading::Product, lines[0]));
    for (const IFCAnyHandle& line : lines)
        for (const Reading purpose : {Reading::Item, Reading::Curve}) {
            ASSERT_TRUE(guard.enter(purpose, line)) << line.stepId();
            guard.leave();
        }
}

// In a grandstand with 350 rows of 350 seats, each row can be a mapped item that contains mapped seats. Items that are
// nested deeper are limited more strictly.
TEST_F(ReadingGuards, AllowManyRepeatedShapes) {
    std::string data;
    for (int item = 1; item <= 10; ++item) data += "#" + std::to_string(item) + "=IFCPOLYLINE($);\n";
    begin(data);
    std::vector<IFCAnyHandle> items;
    importer->getFileOwner().getEDMModel().getEntityList(IFCEntityType::IfcPolyline, items, IFCSubtypes::Include);
    for (const int depth : {2, 8}) {
        ReadingGuard guard;
        ASSERT_TRUE(guard.enter(Reading::Product, items[0]));
        for (int i = 0; i < depth; ++i) ASSERT_TRUE(guard.enter(Reading::Item, items[i]));
        int readCount = 0;
        for (; readCount < 350 * 350 && guard.enter(Reading::Item, items[9]); ++readCount) guard.leave();
        EXPECT_EQ(readCount == 350 * 350, depth == 2);
    }
}

// The wall is a part of one of its own parts, or of itself, and would wait for itself to be imported first.
TEST_F(CircularReferences, BetweenAssembliesLoseNoParts) {
    for (const std::string parts :
         {"#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110,#120));#102=IFCRELAGGREGATES('b',$,$,$,#110,(#100,#130));",
          "#101=IFCRELAGGREGATES('a',$,$,$,#100,(#100,#110,#120));#102=IFCRELAGGREGATES('b',$,$,$,#110,(#130));"}) {
        SCOPED_TRACE(parts);
        document.reset();
        importProducts(R"(
#100=IFCCURTAINWALL('wall',$,$,$,$,#50,$,$);
#110=IFCELEMENTASSEMBLY('unit',$,$,$,$,#50,$,$,$,$);)" +
                           parts + "#120=IFCPLATE('pane',$,$,$,$,#50,#121,$);" + body(121, "#60") +
                           "#130=IFCMEMBER('bar',$,$,$,$,#50,#131,$);" + body(131, "#61"),
                       "#100");
        for (const int product : {100, 110, 120, 130})
            EXPECT_TRUE(importer->getElementIdFor(entity(product)).isValid()) << product;
        EXPECT_THAT(warnings(), ::testing::ElementsAre(::testing::EndsWith(": #100")));
    }
}

// The pane inside all assemblies is still imported.
TEST_F(NestedAssemblies, MayBeThousandsDeep) {
    constexpr int kFirstId = 1000, kLastId = kFirstId + 5000;
    std::string data = body(110, "#60") + "#" + std::to_string(kLastId) + "=IFCPLATE('pane',$,$,$,$,#50,#110,$);";
    for (int assembly = kFirstId; assembly < kLastId; assembly += 2)
        data += numberRecords(assembly, R"(
@0=IFCELEMENTASSEMBLY('w',$,$,$,$,#50,$,$,$,$);
@1=IFCRELAGGREGATES('r',$,$,$,@0,(@2));)");
    importProducts(data, "#1000");
    EXPECT_TRUE(find("pane"));
    EXPECT_FALSE(warnings().empty());
}

// The position of the product, or the length unit, can't be determined.
TEST_F(CircularReferences, OfPlacementsAndUnitsCauseAWarning) {
    const std::string products = "#100=IFCBUILDINGELEMENTPROXY('box',$,$,$,$,#50,#101,$,$);" + body(101, "#61");
    struct Case {
        const char* name;
        const char* entity;
        const char* replacement;
        bool isLost;
    };
    const Case cases[] = {
        {"placement", "#11=IFCLOCALPLACEMENT($,#12);", "#11=IFCLOCALPLACEMENT(#50,#12);", true},
        {"unit", "#3=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);",
         "#3=IFCCONVERSIONBASEDUNIT(#8,.LENGTHUNIT.,'ROD',#9);"
         "#8=IFCDIMENSIONALEXPONENTS(1,0,0,0,0,0,0);#9=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(5.),#3);",
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        std::string data = building("#100") + products;
        data.replace(data.find(c.entity), std::string(c.entity).size(), c.replacement);
        begin(data);
        ASSERT_EQ(importer->import(nullptr, nullptr), ItfGenericError::Success);
        ASSERT_EQ(importer->endImport(), ItfGenericError::Success);
        EXPECT_EQ(find("box") == nullptr, c.isLost);
        EXPECT_THAT(warnings(), ::testing::Contains(::testing::HasSubstr(c.isLost ? "#100" : "#3")));
    }
}

}    // namespace
