// Products that consist of others. Most have no body of their own.
#include <ranges>
#include <set>

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Groups.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"
#include "module/common/ElementParameters.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using ::testing::Contains;
using ::testing::HasSubstr;

class ProductsWithParts : public ProductFile {
protected:
    // Imports an assembly that has a property and two parts side by side: #110 with 2 m³, and #120 with 1 m³. If
    // `secondShape` is "$", #120 has no shape.
    void importAssembly(const std::string& assembly, const std::string& secondShape = "#121") {
        importProducts(fillIn(R"(
#100=%;
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110,#120));
#110=IFCPLATE('first',$,'Pane',$,$,#50,#111,$);)",
                              assembly) +
                           body(111, "#60") + fillIn("#120=IFCMEMBER('second',$,'Bar',$,$,#50,%,$);", secondShape) +
                           body(121, "#61") + R"(
#130=IFCRELDEFINESBYPROPERTIES('d',$,$,$,(#100),#131);
#131=IFCPROPERTYSET('s',$,'Pset_Mine',$,(#132));
#132=IFCPROPERTYSINGLEVALUE('Colour',$,IFCLABEL('green'),$);)",
                       "#100");
    }
    Element* elementOf(int stepId) const { return document->getElement(importer->getElementIdFor(entity(stepId))); }

    void expectAssembly(const Element& assembly) const {
        EXPECT_EQ(assembly.getName(), "Assembly");
        EXPECT_EQ(assembly.getParameterValue(IFC_GUID), StringParameterValue("assembly"));
        EXPECT_EQ(getStringParameterByName(&assembly, nullptr, "Colour"), "green");
        expectOnFirstFloor(assembly);
    }
    void expectPart(int stepId, const char* globalId, const char* name, double volume) const {
        const Element* part = elementOf(stepId);
        ASSERT_TRUE(part) << globalId;
        EXPECT_EQ(part->getName(), name);
        EXPECT_EQ(part->getParameterValue(IFC_GUID), StringParameterValue(globalId));
        EXPECT_NEAR(measure(*part).volume, volume, 1e-9);
        expectOnFirstFloor(*part);
    }
    void expectOnFirstFloor(const Element& element) const {
        const auto* level = document->getElementAs<Level>(element.findLevelId());
        ASSERT_TRUE(level);
        EXPECT_EQ(level->getName(), "First floor");
    }
};

TEST_F(ProductsWithParts, BecomeOneFamilyIfTheyAreCurtainWalls) {
    importAssembly("IFCCURTAINWALL('assembly',$,'Assembly',$,$,#50,$,$)");
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
    expectPart(110, "first", "Pane", 2);
    expectPart(120, "second", "Bar", 1);

    // The parts aren't placed in the building a second time.
    const std::vector<FamilyInstance*> instances = document->getElements<FamilyInstance>();
    ASSERT_EQ(instances.size(), 1u);
    FamilyInstance& wall = *instances.front();
    expectAssembly(wall);
    EXPECT_EQ(wall.getCategoryId(), OST_Walls);
    EXPECT_TRUE(wall.getComputedSymbol()->getSymbolFamily()->isInPlace());
    EXPECT_NEAR(measure(wall).volume, 3, 1e-9);
    EXPECT_THAT(measure(wall).box.min, Near(XYZ{10, 0, 4}));
    EXPECT_THAT(measure(wall).box.max, Near(XYZ{15, 1, 6.5}));

    // The whole wall moves with its storey, and only once.
    auto& level = *document->getElementAs<Level>(wall.findLevelId());
    level.setElevation(level.getElevation() + 2 / 0.3048);
    EXPECT_THAT(measure(wall).box.min, Near(XYZ{10, 0, 6}));
    wall.move({1 / 0.3048, 0, 0});
    EXPECT_THAT(measure(wall).box.min, Near(XYZ{11, 0, 6}));

    const ElementId part = elementOf(110)->getId();
    document->deleteElementAndChildren(wall.getId());
    EXPECT_FALSE(document->getElement(part));
}

TEST_F(ProductsWithParts, OfOtherClassesBecomeGroups) {
    // clang-format off
    struct Case { const char* assembly; ElementId category; const char* exportType; };
    const Case cases[] = {
        {"IFCSTAIR('assembly',$,'Assembly',$,$,#50,$,$,.SPIRAL_STAIR.)", OST_Stairs,     "SPIRAL_STAIR"},
        {"IFCRAMP('assembly',$,'Assembly',$,$,#50,$,$,.NOTDEFINED.)",    OST_Ramps,      ""},
        {"IFCROOF('assembly',$,'Assembly',$,$,#50,$,$,.FLAT_ROOF.)",     OST_Roofs,      "FLAT_ROOF"},
        {"IFCWALL('assembly',$,'Assembly',$,$,#50,$,$)",                 OST_Walls,      ""},
        {"IFCELEMENTASSEMBLY('assembly',$,'Assembly',$,$,#50,$,$,$,$)",  OST_Assemblies, ""},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.assembly);
        document.reset();
        importAssembly(c.assembly);
        EXPECT_THAT(warnings(), ::testing::IsEmpty());
        expectPart(110, "first", "Pane", 2);
        expectPart(120, "second", "Bar", 1);
        const auto* group = dynamic_cast<const Group*>(find("assembly"));
        ASSERT_TRUE(group);
        expectAssembly(*group);
        EXPECT_EQ(group->getCategoryId(), c.category);
        EXPECT_EQ(getStringParameterByName(group, nullptr, "IFCExportType").value_or(""), c.exportType);
        EXPECT_EQ(group->getMemberIds(), (std::set<ElementId>{find("first")->getId(), find("second")->getId()}));
    }
}

TEST_F(ProductsWithParts, LoseOnlyInvalidParts) {
    for (const char* assembly :
         {"IFCCURTAINWALL('assembly',$,'Assembly',$,$,#50,$,$)", "IFCSTAIR('assembly',$,'Assembly',$,$,#50,$,$,$)"}) {
        SCOPED_TRACE(assembly);
        document.reset();
        importAssembly(assembly, "$");
        ASSERT_TRUE(find("assembly"));
        expectAssembly(*find("assembly"));
        expectPart(110, "first", "Pane", 2);
        EXPECT_FALSE(elementOf(120));
        EXPECT_THAT(warnings(), Contains(HasSubstr("#120")));
    }
}

TEST_F(ProductsWithParts, UseTheStoreyOfTheirPartsIfTheyHaveNone) {
    importProducts(R"(
#100=IFCSTAIR('assembly',$,$,$,$,#50,$,$,$);
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110));
#110=IFCSTAIRFLIGHT('flight',$,$,$,$,#50,#111,$,$,$,$,$);)" +
                       body(111, "#60"),
                   "#110");
    ASSERT_TRUE(find("assembly") && find("flight"));
    expectOnFirstFloor(*find("assembly"));
    expectOnFirstFloor(*find("flight"));
}

// The curtain wall consists of a unit, which is an assembly with a pane.
TEST_F(ProductsWithParts, MayBePartsOfCurtainWalls) {
    importProducts(R"(
#100=IFCCURTAINWALL('assembly',$,$,$,$,#50,$,$);
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110));
#110=IFCELEMENTASSEMBLY('unit',$,$,$,$,#50,$,$,$,$);
#111=IFCRELAGGREGATES('b',$,$,$,#110,(#120));
#120=IFCPLATE('pane',$,$,$,$,#50,#121,$);)" +
                       body(121, "#60"),
                   "#100");
    EXPECT_EQ(document->getElements<FamilyInstance>(),
              std::vector{dynamic_cast<FamilyInstance*>(document->getElement(find("assembly")->getId()))});
    EXPECT_NEAR(measure(*find("assembly")).volume, 2, 1e-9);
    EXPECT_TRUE(elementOf(110));
}

// Each assembly contains a door and two other parts. The door's opening, 1 m wide and 2 m high, cuts only the first of
// these two.
TEST_F(ProductsWithParts, CutOpeningsIntoTheirParts) {
    struct Case {
        const char *assembly, *part;
    };
    const Case cases[] = {
        {"IFCWALL('assembly',$,$,$,$,#50,$,$)", "IFCBUILDINGELEMENTPROXY('first',$,$,$,$,#50,#111,$,$)"},
        {"IFCWALL('assembly',$,$,$,$,#50,$,$)",
         "IFCWALLSTANDARDCASE('first',$,$,$,$,#50,#111,$);#103=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#110),#104);"
         "#104=IFCMATERIAL('Stone')"},
        {"IFCCURTAINWALL('assembly',$,$,$,$,#50,$,$)", "IFCPLATE('first',$,$,$,$,#50,#111,$)"},
        {"IFCELEMENTASSEMBLY('assembly',$,$,$,$,#50,$,$,$,$)",
         "IFCELEMENTASSEMBLY('unit',$,$,$,$,#50,$,$,$,$);#102=IFCRELAGGREGATES('u',$,$,$,#110,(#115));"
         "#115=IFCPLATE('first',$,$,$,$,#50,#111,$)"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.part);
        document.reset();
        importProducts(fillIn(R"(
#100=%;
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#90,#110,#120));
#110=%;)",
                              c.assembly, c.part) +
                           body(111, "#60") + "#120=IFCPLATE('second',$,$,$,$,#50,#121,$);" + body(121, "#61") +
                           "#130=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#131,$);" + body(131, "#140") + R"(
#135=IFCRELVOIDSELEMENT('v',$,$,$,#100,#130);
#136=IFCRELFILLSELEMENT('f',$,$,$,#130,#90);
#140=IFCEXTRUDEDAREASOLID(#141,#4,#6,2.);
#141=IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,1.,1.);
#142=IFCAXIS2PLACEMENT2D(#143,$);
#143=IFCCARTESIANPOINT((2.,0.));
#90=IFCDOOR('door',$,$,$,$,#50,#91,$,$,$);
#91=IFCPRODUCTDEFINITIONSHAPE($,$,(#92));
#92=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(#93));
#93=IFCMAPPEDITEM(#94,#95);
#94=IFCREPRESENTATIONMAP(#4,#132);
#95=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);)",
                       "#100");
        EXPECT_THAT(warnings(), ::testing::IsEmpty());
        const int cutPartId = std::string(c.part).find("unit") == std::string::npos ? 110 : 115;
        ASSERT_TRUE(elementOf(cutPartId) && elementOf(120) && elementOf(90));
        EXPECT_NEAR(measure(*elementOf(cutPartId)).volume, 2 - 0.4, 1e-9);
        EXPECT_NEAR(measure(*elementOf(120)).volume, 1, 1e-9);
        EXPECT_NEAR(measure(*elementOf(90)).volume, 2, 1e-9);
        const Element& assembly = *elementOf(100);
        const auto* group = dynamic_cast<const Group*>(&assembly);
        if (group) EXPECT_TRUE(group->getMemberIds().contains(elementOf(90)->getId()));
        else EXPECT_NEAR(measure(assembly).volume, 1.6 + 1 + 2, 1e-9);
    }
}

// Two triangular slabs form a square. The opening lies in the second one, but within the bounding boxes of both.
TEST_F(ProductsWithParts, CutOpeningsOnlyIntoPartsThatTheyMeet) {
    importProducts(R"(
#100=IFCROOF('assembly',$,$,$,$,#50,$,$,.FLAT_ROOF.);
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110,#120));
#110=IFCSLAB('first',$,$,$,$,#50,#111,$,.ROOF.);
#120=IFCSLAB('second',$,$,$,$,#50,#121,$,.ROOF.);
#130=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#131,$);
#135=IFCRELVOIDSELEMENT('v',$,$,$,#100,#130);)" +
                       body(111, "#140") + body(121, "#141") + body(131, "#142") + R"(
#140=IFCEXTRUDEDAREASOLID(#143,#4,#6,1.);
#141=IFCEXTRUDEDAREASOLID(#144,#4,#6,1.);
#142=IFCEXTRUDEDAREASOLID(#145,#4,#6,1.);
#143=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#146);
#144=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#147);
#145=IFCRECTANGLEPROFILEDEF(.AREA.,$,#148,1.,1.);
#146=IFCPOLYLINE((#151,#152,#154,#151));
#147=IFCPOLYLINE((#152,#153,#154,#152));
#148=IFCAXIS2PLACEMENT2D(#155,$);
#151=IFCCARTESIANPOINT((0.,0.));
#152=IFCCARTESIANPOINT((4.,0.));
#153=IFCCARTESIANPOINT((4.,4.));
#154=IFCCARTESIANPOINT((0.,4.));
#155=IFCCARTESIANPOINT((3.,3.));
#160=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#110,#120),#161);
#161=IFCMATERIALLAYERSETUSAGE(#162,.AXIS3.,.POSITIVE.,0.);
#162=IFCMATERIALLAYERSET((#163),$);
#163=IFCMATERIALLAYER($,1.,$);)",
                   "#100");
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
    ASSERT_TRUE(find("first") && find("second") && find("hole"));
    EXPECT_NEAR(measure(*find("first")).volume, 8, 1e-9);
    EXPECT_NEAR(measure(*find("second")).volume, 7, 1e-9);
}

// An opening through two layers of a wall becomes two elements. Each needs a GlobalId of its own.
TEST_F(ProductsWithParts, GiveOpeningsTheSameIdsAfterEachImport) {
    std::set<AString> ids;
    for (int i = 0; i < 2; ++i) {
        document.reset();
        importProducts(R"(
#100=IFCWALL('assembly',$,$,$,$,#50,$,$);
#101=IFCRELAGGREGATES('a',$,$,$,#100,(#110,#120));
#110=IFCWALLSTANDARDCASE('first',$,$,$,$,#50,#111,$);
#120=IFCWALLSTANDARDCASE('second',$,$,$,$,#50,#111,$);
#130=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#131,$);
#135=IFCRELVOIDSELEMENT('v',$,$,$,#100,#130);
#140=IFCEXTRUDEDAREASOLID(#141,#4,#6,2.);
#141=IFCRECTANGLEPROFILEDEF(.AREA.,$,#63,1.,1.);
#150=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#110,#120),#151);
#151=IFCMATERIAL('Stone');)" +
                           body(111, "#60") + body(131, "#140"),
                       "#100");
        const auto openings = document->getElements<OpeningBase>();
        EXPECT_EQ(std::ranges::distance(openings), 2);
        for (const OpeningBase* opening : openings) {
            const auto id = opening->getParameterValue(IFC_GUID);
            ASSERT_TRUE(id);
            ids.insert(id->asString());
        }
    }
    EXPECT_EQ(ids.size(), 2u);
}

TEST_F(ProductsWithParts, ShowTheirOwnBodyIfThePartsAreMissing) {
    importProducts("#100=IFCCURTAINWALL('assembly',$,$,$,$,#50,#101,$);" + body(101, "#60"), "#100");
    ASSERT_TRUE(find("assembly"));
    EXPECT_NEAR(measure(*find("assembly")).volume, 2, 1e-9);
}

// Curtain walls are an exception, and are imported even without parts.
TEST_F(ProductsWithParts, AreOmittedIfThePartsAreMissing) {
    importProducts("#100=IFCSTAIR('assembly',$,$,$,$,#50,$,$,$);#110=IFCCURTAINWALL('front',$,$,$,$,#50,$,$);",
                   "#100,#110");
    EXPECT_FALSE(find("assembly"));
    EXPECT_THAT(warnings(), ::testing::ElementsAre(HasSubstr("#100")));
    ASSERT_TRUE(find("front"));
    expectOnFirstFloor(*find("front"));
}

}    // namespace
