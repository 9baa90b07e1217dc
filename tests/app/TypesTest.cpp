// Exports of element types, mostly after an import.
#include <gmock/gmock.h>

#include "host/document/model/Parameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/app/ExportTest.h"
#include "tests/valid/CheckedFile.h"

namespace {

using ::testing::HasSubstr;
using ::testing::UnorderedElementsAre;
using namespace std::string_view_literals;

// Three beams of two types with the same name, and a wall. Each beam is an in-place component, and has a type of its
// own in the document.
class TypesTest : public ExportTest {
protected:
    void SetUp() override {
        importProducts(R"(#10=IFCBEAM('0000000000000000000002',$,'1',$,'HEB 200',#8,#20,$);
#11=IFCBEAM('0000000000000000000003',$,'2',$,$,#8,#20,$);
#12=IFCBEAM('0000000000000000000004',$,'3',$,$,#8,#20,$);
#13=IFCWALL('000000000000000000000B',$,'4',$,$,#8,#26,$);
#14=IFCWALLTYPE('000000000000000000000C',$,'Brick',$,$,(#15),$,$,$,.STANDARD.);
#15=IFCPROPERTYSET('000000000000000000000D',$,'Pset_WallCommon',$,(#16));
#16=IFCPROPERTYSINGLEVALUE('LoadBearing',$,IFCBOOLEAN(.T.),$);
#17=IFCRELDEFINESBYTYPE('000000000000000000000E',$,$,$,(#13),#14);
#18=IFCRELASSOCIATESMATERIAL('000000000000000000000F',$,$,$,(#13),#19);
#19=IFCMATERIAL('Brick');
#26=IFCPRODUCTDEFINITIONSHAPE($,$,(#27));
#27=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#28));
#28=IFCEXTRUDEDAREASOLID(#29,#4,#7,3.);
#29=IFCRECTANGLEPROFILEDEF(.AREA.,$,#24,4.,0.2);
#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#21));
#21=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#22));
#22=IFCEXTRUDEDAREASOLID(#23,#4,#7,3.);
#23=IFCRECTANGLEPROFILEDEF(.AREA.,$,#24,0.2,0.2);
#24=IFCAXIS2PLACEMENT2D(#25,$);
#25=IFCCARTESIANPOINT((0.,0.));
#30=IFCBEAMTYPE('0000000000000000000005',$,'HEB 200',$,$,(#32),$,$,$,.BEAM.);
#31=IFCBEAMTYPE('0000000000000000000006',$,'HEB 200',$,$,(#33),$,$,$,.BEAM.);
#32=IFCPROPERTYSET('0000000000000000000007',$,'Steel',$,(#34));
#33=IFCPROPERTYSET('0000000000000000000008',$,'Steel',$,(#35));
#34=IFCPROPERTYSINGLEVALUE('Grade',$,IFCLABEL('S235'),$);
#35=IFCPROPERTYSINGLEVALUE('Grade',$,IFCLABEL('S355'),$);
#36=IFCRELDEFINESBYTYPE('0000000000000000000009',$,$,$,(#10,#11),#30);
#37=IFCRELDEFINESBYTYPE('000000000000000000000A',$,$,$,(#12),#31);
)");
    }
    void importProducts(const std::string& products) {
        std::ofstream(folder / "in.ifc") << projectFile(products);
        importInto(*document, "in.ifc");
    }
    // Exports the document, and returns name, products and properties of each type.
    std::vector<std::string> exportAndListTypes() {
        EXPECT_EQ(exportAs(kIFC2x3, *document), 0);
        expectValid(folder / "out.ifc");
        const valid::CheckedFile file(folder / "out.ifc");
        std::vector<std::string> types;
        for (const valid::Entity& relation : file.all("IfcRelDefinesByType")) {
            std::string& text = types.emplace_back(relation.entity("RelatingType").text("Name"));
            for (const valid::Entity& product : relation.entities("RelatedObjects"))
                (text += ' ') += product.text("Name");
            for (const valid::Entity& set : relation.entity("RelatingType").entities("HasPropertySets"))
                for (const valid::Entity& property : set.entities("HasProperties"))
                    for (const std::string_view word :
                         {" "sv, set.text("Name"), ":"sv, property.text("Name"), "="sv, property.text("NominalValue")})
                        text += word;
        }
        return types;
    }

    ElementId addParameter(const char* name, ElementId category, ParamBinding::Kind kind,
                           ElementId group = PG_IDENTITY_DATA) {
        const ParamDef def{.caption = name, .type = ParamType::Text, .group = group};
        const ElementId id = document->add(std::make_unique<ParamElemProject>(def)).getId();
        document->add(std::make_unique<ParamBinding>(id, category, kind));
        return id;
    }

    std::unique_ptr<ADocument> document = createNewProject();
};

TEST_F(TypesTest, KeepTheirProperties) {
    EXPECT_THAT(exportAndListTypes(), UnorderedElementsAre("HEB 200 1 2 Steel:Grade=S235", "HEB 200 3 Steel:Grade=S355",
                                                           "Brick 4 Pset_WallCommon:LoadBearing="));
    const valid::CheckedFile file(folder / "out.ifc");
    const auto getName = [](const valid::Entity& set) { return set.text("Name"); };
    EXPECT_EQ(std::ranges::count(file.all("IfcPropertySet"), "Steel", getName), 2)
        << "only the types have it, not the beams";

    // Beams 1 and 2 have the same type in the file. A user adds a parameter to the type of only one of them, so the
    // export writes two types.
    FamilyInstance& beam = *document->getElements<FamilyInstance>()[0];
    const ElementId cost =
        document->add(std::make_unique<ParamElemProject>(ParamDef{.caption = "Cost", .type = ParamType::Text})).getId();
    ASSERT_EQ(beam.getComputedSymbol()->addParam(cost, ParameterValue(AString("40 a metre"))), 0);
    const std::string name = beam.getName().toUtf8(), otherName = name == "1" ? "2" : "1";
    EXPECT_THAT(exportAndListTypes(),
                UnorderedElementsAre("HEB 200 " + name + " Steel:Grade=S235 User Parameters:Cost=40 a metre",
                                     "HEB 200 " + otherName + " Steel:Grade=S235", "HEB 200 3 Steel:Grade=S355",
                                     "Brick 4 Pset_WallCommon:LoadBearing="));

    // A wall that differs from its type gets a property of its own.
    const std::string nonBearing = "IFCPROPERTYSINGLEVALUE('LoadBearing',$,IFCBOOLEAN(.F.),$)";
    EXPECT_EQ(count(nonBearing), 0);
    document->getElements<VWall>()[0]->setWallStructuralUsage(StructuralWallUsage::NonBearing);
    exportAndListTypes();
    EXPECT_EQ(count(nonBearing), 1);
}

// In the set "Steel", a beam has another grade than its type. In its common set, it has the grade of the type.
TEST_F(TypesTest, DontReplacePropertiesInOtherSetsOfProducts) {
    std::string text = readText("in.ifc");
    text.insert(text.rfind("ENDSEC;"), R"(#40=IFCRELDEFINESBYPROPERTIES('000000000000000000000G',$,$,$,(#12),#32);
#41=IFCPROPERTYSET('000000000000000000000H',$,'Pset_BeamCommon',$,(#35));
#42=IFCRELDEFINESBYPROPERTIES('000000000000000000000I',$,$,$,(#12),#41);
)");
    std::ofstream(folder / "other.ifc") << text;
    document = createNewProject();
    importInto(*document, "other.ifc");
    exportAndListTypes();
    std::vector<std::string> grades;
    const valid::CheckedFile file(folder / "out.ifc");
    for (const valid::Entity& set : file.all("IfcPropertySet"))
        for (const valid::Entity& property : set.entities("HasProperties"))
            if (set.text("Name") == "Pset_BeamCommon" && property.text("Name") == "Grade")
                grades.emplace_back(property.text("NominalValue"));
    EXPECT_THAT(grades, UnorderedElementsAre("S355"));
}

TEST_F(TypesTest, ChangeForAllTheirProducts) {
    const auto getFirstType = [&]() -> FamilySymbol& {
        return *document->getElements<FamilyInstance>()[0]->getComputedSymbol();
    };
    FamilySymbol& type = getFirstType();
    const ElementId cost = addParameter("Cost", type.getCategoryId(), ParamBinding::Types);
    ASSERT_EQ(type.setParameterValue(cost, ParameterValue(AString("40 a metre"))), 0);
    type.setName("HEB 220");
    ASSERT_EQ(type.setParameterValue(FIRE_RATING, ParameterValue(AString("R 60"))), 0);
    EXPECT_THAT(exportAndListTypes(),
                UnorderedElementsAre(
                    "HEB 220 1 2 Steel:Grade=S235 User Parameters:Cost=40 a metre User Parameters:Fire Rating=R 60",
                    "HEB 200 3 Steel:Grade=S355", "Brick 4 Pset_WallCommon:LoadBearing="));
    EXPECT_EQ(count("IFCBEAM('0000000000000000000002',#5,'1',$,'HEB 220',"), 1);    // not "HEB 200:HEB 220"

    // The file repeats the rating on the beams, but they still follow their type.
    const std::string rating = "IFCPROPERTYSINGLEVALUE('FireRating',$,IFCLABEL('R ";
    EXPECT_EQ(count(rating + "60')"), 1);
    document = createNewProject();
    importInto(*document, "out.ifc");
    ASSERT_EQ(getFirstType().setParameterValue(FIRE_RATING, ParameterValue(AString("R 90"))), 0);
    exportAndListTypes();
    EXPECT_EQ(count(rating + "60')"), 0);
    EXPECT_EQ(count(rating + "90')"), 1);

    // A beam keeps a rating that a user gives it.
    FamilyInstance& beam = *document->getElements<FamilyInstance>()[0];
    const std::vector<ElementId> parameters = beam.listParamsWithValue();
    const auto ownRating = std::ranges::find(parameters, AString("FireRating"),
                                             [&](ElementId id) { return getParamDef(*document, id)->caption; });
    ASSERT_NE(ownRating, parameters.end());
    ASSERT_EQ(beam.setParameterValue(*ownRating, ParameterValue(AString("R 30"))), 0);
    exportAndListTypes();
    EXPECT_EQ(count(rating + "30')"), 1);
    EXPECT_EQ(count(rating + "90')"), 1);
}

TEST_F(TypesTest, KeepTheirComments) {
    Element& type = *document->getElement(document->getElements<VWall>()[0]->getTypeId());
    ASSERT_EQ(type.addParam(ALL_MODEL_TYPE_COMMENTS, ParameterValue(AString("frost-proof"))), 0);
    EXPECT_THAT(exportAndListTypes(), ::testing::Contains(HasSubstr(" User Parameters:Type Comments=frost-proof")));
    ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
    EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('Type Comments',$,IFCTEXT('frost-proof')", "again.ifc"), 1);
}

TEST_F(TypesTest, KeepTheirIdsWhenAProductNeedsAnotherType) {
    FamilyInstance& beam = *document->getElements<FamilyInstance>()[0];
    const ElementId exportTypeParam =
        addParameter("IFCExportType", beam.getCategoryId(), ParamBinding::Instances, PG_IFC);
    ASSERT_EQ(beam.setParameterValue(exportTypeParam, ParameterValue(AString("JOIST"))), 0);
    exportAndListTypes();
    const valid::CheckedFile file(folder / "out.ifc");
    std::map<std::string, std::string> idsByPredefinedType;
    for (const valid::Entity& type : file.all("IfcBeamType"))
        (idsByPredefinedType[std::string(type.literal("PredefinedType"))] += type.text("GlobalId")) += ' ';
    EXPECT_EQ(idsByPredefinedType["BEAM"], "0000000000000000000005 0000000000000000000006 ");
    EXPECT_EQ(idsByPredefinedType["JOIST"].size(), 23u);
}

// The products of each type differ: only one column is load-bearing, the boxes have two sizes, and one valve is
// mirrored.
TEST_F(TypesTest, AreWrittenOnceForAllTheirProducts) {
    document = createNewProject();
    importProducts(R"(#10=IFCCOLUMN('0000000000000000000002',$,'1',$,$,#8,#20,$);
#11=IFCCOLUMN('0000000000000000000003',$,'2',$,$,#8,#20,$);
#12=IFCFLOWCONTROLLER('0000000000000000000004',$,'3',$,$,#8,#20,$);
#13=IFCFLOWCONTROLLER('0000000000000000000005',$,'4',$,$,#8,#20,$);
#14=IFCCOLUMNTYPE('0000000000000000000006',$,'Post',$,$,$,(#29),$,$,.COLUMN.);
#15=IFCVALVETYPE('0000000000000000000007',$,'Valve',$,$,$,(#29),$,$,.CHECK.);
#16=IFCRELDEFINESBYTYPE('0000000000000000000008',$,$,$,(#10,#11),#14);
#17=IFCRELDEFINESBYTYPE('0000000000000000000009',$,$,$,(#12,#13),#15);
#18=IFCPROPERTYSINGLEVALUE('LoadBearing',$,IFCBOOLEAN(.T.),$);
#19=IFCPROPERTYSET('000000000000000000000A',$,'Pset_ColumnCommon',$,(#18));
#31=IFCRELDEFINESBYPROPERTIES('000000000000000000000B',$,$,$,(#10),#19);
#32=IFCBUILDINGELEMENTPROXY('000000000000000000000C',$,'5',$,$,#8,#20,$,.ELEMENT.);
#33=IFCBUILDINGELEMENTPROXY('000000000000000000000D',$,'6',$,$,#8,#36,$,.ELEMENT.);
#34=IFCBUILDINGELEMENTPROXYTYPE('000000000000000000000E',$,'Box',$,$,$,(#29,#39),$,$,.NOTDEFINED.);
#35=IFCRELDEFINESBYTYPE('000000000000000000000F',$,$,$,(#32,#33),#34);
#36=IFCPRODUCTDEFINITIONSHAPE($,$,(#37));
#37=IFCSHAPEREPRESENTATION(#2,'Body','MappedRepresentation',(#38));
#38=IFCMAPPEDITEM(#39,#30);
#39=IFCREPRESENTATIONMAP(#4,#40);
#40=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#41));
#41=IFCEXTRUDEDAREASOLID(#23,#4,#7,1.);
#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#27));
#27=IFCSHAPEREPRESENTATION(#2,'Body','MappedRepresentation',(#28));
#28=IFCMAPPEDITEM(#29,#30);
#29=IFCREPRESENTATIONMAP(#4,#21);
#30=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#25,$,$);
#21=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#22));
#22=IFCEXTRUDEDAREASOLID(#23,#4,#7,3.);
#23=IFCRECTANGLEPROFILEDEF(.AREA.,$,#24,0.2,0.2);
#24=IFCAXIS2PLACEMENT2D(#26,$);
#25=IFCCARTESIANPOINT((0.,0.,0.));
#26=IFCCARTESIANPOINT((0.,0.));
)");
    const std::vector<FamilyInstance*> components = document->getElements<FamilyInstance>();
    FamilyInstance& valve = **std::ranges::find(components, AString("3"), &FamilyInstance::getName);
    valve.flipX();
    EXPECT_EQ(exportAndListTypes().size(), 3u);

    // The valve that is written first gets a duplicate of the type, but the original must keep the GlobalId.
    const FamilySymbol& type = *valve.getComputedSymbol();
    FamilySymbol& duplicate = type.getSymbolFamily()->createSymbol("Other valve");
    duplicate.addParamsOf(type);
    ASSERT_EQ(valve.changeTypeIdInternal(duplicate.getId()), 0);
    EXPECT_EQ(exportAndListTypes().size(), 4u);
    EXPECT_EQ(count("IFCVALVETYPE('0000000000000000000007',#5,'Valve',"), 1);
}

// The changed wall may be written first or last.
TEST_F(TypesTest, KeepTheirIdWhenAWallGetsAnotherClass) {
    document = createNewProject();
    const ElementId level = document->add(std::make_unique<Level>("Ground", 0)).getId();
    BasicWallType& type = document->add(std::make_unique<BasicWallType>(1));
    type.setName("Brick");
    ASSERT_EQ(type.addParamAString(IFC_TYPE_GUID, "0000000000000000000002"), 0);
    const ElementId exportAsParam = addParameter("IFCExportAs", OST_Walls, ParamBinding::Instances, PG_IFC);
    VWall* const walls[] = {
        makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(9, 0, 0)), type.getId(), level, 9),
        makeNewWall(*document, std::make_unique<GLine>(XYZ(0, 9, 0), XYZ(9, 9, 0)), type.getId(), level, 9)};
    for (VWall* const wall : walls) {
        ASSERT_EQ(wall->setParameterValue(exportAsParam, ParameterValue(AString("IfcBuildingElementProxy"))), 0);
        exportAndListTypes();
        EXPECT_EQ(count("IFCWALLTYPE('0000000000000000000002',"), 1);
        ASSERT_EQ(wall->setParameterValue(exportAsParam, ParameterValue(AString())), 0);
    }
}

// One tank is exported as a wall, and one as a proxy. The flow segment and the footing have no type in the file, but
// new instances of them must get the same class.
TEST_F(TypesTest, FollowTheClassOfTheirProducts) {
    document = createNewProject();
    importProducts(R"(#10=IFCFLOWSTORAGEDEVICE('0000000000000000000002',$,'1',$,$,#8,#20,$);
#11=IFCFLOWSTORAGEDEVICE('0000000000000000000003',$,'2',$,$,#8,#20,$);
#12=IFCFLOWSEGMENT('0000000000000000000004',$,'3',$,$,#8,#20,$);
#13=IFCTANKTYPE('0000000000000000000005',$,'Tank',$,$,$,$,$,$,.PREFORMED.);
#14=IFCRELDEFINESBYTYPE('0000000000000000000006',$,$,$,(#10,#11,#16),#13);
#16=IFCFLOWSTORAGEDEVICE('0000000000000000000008',$,'5',$,$,#8,#20,$);
#15=IFCFOOTING('0000000000000000000007',$,'4',$,$,#8,#20,$,.PAD_FOOTING.);
#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#21));
#21=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#22));
#22=IFCEXTRUDEDAREASOLID(#23,#4,#7,3.);
#23=IFCRECTANGLEPROFILEDEF(.AREA.,$,#24,0.2,0.2);
#24=IFCAXIS2PLACEMENT2D(#25,$);
#25=IFCCARTESIANPOINT((0.,0.));
)");
    const std::vector<FamilyInstance*> components = document->getElements<FamilyInstance>();
    ASSERT_EQ(components.size(), 5u);
    const auto find = [&](const char* name) -> FamilyInstance& {
        return **std::ranges::find(components, AString(name), &FamilyInstance::getName);
    };
    const std::vector<ElementId> parameters = find("1").listParamsWithValue();
    const auto exportAsParam = std::ranges::find(parameters, AString("IFCExportAs"),
                                                 [&](ElementId id) { return getParamDef(*document, id)->caption; });
    ASSERT_NE(exportAsParam, parameters.end());
    ASSERT_EQ(find("1").setParameterValue(*exportAsParam, ParameterValue(AString("IfcWall"))), 0);
    ASSERT_EQ(find("5").setParameterValue(*exportAsParam, ParameterValue(AString("IfcBuildingElementProxy"))), 0);
    ASSERT_EQ(find("3").addParam(FIRE_RATING, ParameterValue(AString("EI 30"))), 0);
    // The footing is exported without a type object, so this property of its type is written for the footing itself.
    const ElementId category = find("4").getCategoryId();
    ASSERT_EQ(find("4").getComputedSymbol()->setParameterValue(addParameter("Cost", category, ParamBinding::Types),
                                                               ParameterValue(AString("900"))),
              0);
    ASSERT_EQ(find("4").setParameterValue(addParameter("Crew", category, ParamBinding::Instances),
                                          ParameterValue(AString("B"))),
              0);
    for (const char* name : {"3", "4"})
        FamilyInstance::create(*document, *find(name).getComputedSymbol(), Trf(), find(name).getAssocLevelId());
    exportAndListTypes();
    const valid::CheckedFile file(folder / "out.ifc");
    ASSERT_EQ(file.all("IfcTankType").size(), 1u);
    EXPECT_EQ(file.all("IfcTankType")[0].text("GlobalId"), "0000000000000000000005");
    for (const char* typeClass : {"IfcWallType", "IfcBuildingElementProxyType"})
        EXPECT_EQ(file.all(typeClass).size(), 1u) << typeClass;
    EXPECT_EQ(file.all("IfcFlowSegment").size(), 2u);
    for (const char* property :
         {"'Fire Rating',$,IFCTEXT('EI 30')", "'Cost',$,IFCTEXT('900')", "'Crew',$,IFCTEXT('B')"})
        EXPECT_EQ(count(std::string("IFCPROPERTYSINGLEVALUE(") + property), 1);
    EXPECT_EQ(std::ranges::count(file.all("IfcFooting"), "PAD_FOOTING",
                                 [](const valid::Entity& footing) { return footing.literal("PredefinedType"); }),
              2);
}

// The first bar gets the type of the second one, and a new bar the old type of the first.
TEST_F(TypesTest, DetermineTheSteelGradeOfBars) {
    document = createNewProject();
    importProducts(
        R"(#10=IFCREINFORCINGBAR('0000000000000000000002',$,'1',$,$,#8,#20,$,'B500A',0.012,0.000113,$,.MAIN.,$);
#11=IFCREINFORCINGBAR('0000000000000000000003',$,'2',$,$,#8,#20,$,'B500B',0.016,0.000201,$,.MAIN.,$);
#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#21));
#21=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#22));
#22=IFCEXTRUDEDAREASOLID(#23,#4,#7,3.);
#23=IFCCIRCLEPROFILEDEF(.AREA.,$,#24,0.006);
#24=IFCAXIS2PLACEMENT2D(#25,$);
#25=IFCCARTESIANPOINT((0.,0.));
)");
    const std::vector<FamilyInstance*> bars = document->getElements<FamilyInstance>();
    ASSERT_EQ(bars.size(), 2u);
    FamilyInstance::create(*document, *bars[0]->getComputedSymbol(), Trf(), bars[0]->getAssocLevelId());
    ASSERT_EQ(bars[0]->changeTypeIdInternal(bars[1]->getTypeId()), 0);
    exportAndListTypes();
    const valid::CheckedFile file(folder / "out.ifc");
    std::vector<std::string> grades;
    for (const valid::Entity& bar : file.all("IfcReinforcingBar")) grades.emplace_back(bar.text("SteelGrade"));
    EXPECT_THAT(grades, UnorderedElementsAre("B500A", "B500B", "B500B"));
}

// The category of a stair's parts doesn't determine which of their sides is the length.
TEST_F(TypesTest, DetermineHowNewProductsAreMeasured) {
    document = createNewProject();
    importProducts(R"(#10=IFCSTAIR('0000000000000000000002',$,$,$,$,#8,$,$,.NOTDEFINED.);
#11=IFCMEMBER('0000000000000000000003',$,'Stringer',$,$,#8,#20,$);
#12=IFCRELAGGREGATES('0000000000000000000004',$,$,$,#10,(#11));
#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#21));
#21=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#22));
#22=IFCEXTRUDEDAREASOLID(#23,#4,#7,0.3);
#23=IFCRECTANGLEPROFILEDEF(.AREA.,$,#24,4.,0.05);
#24=IFCAXIS2PLACEMENT2D(#25,$);
#25=IFCCARTESIANPOINT((0.,0.));
)");
    const std::vector<FamilyInstance*> components = document->getElements<FamilyInstance>();
    const auto stringer = std::ranges::find(components, AString("Stringer"), &FamilyInstance::getName);
    ASSERT_NE(stringer, components.end());
    FamilyInstance::create(*document, *(*stringer)->getComputedSymbol(), Trf(), (*stringer)->getAssocLevelId());
    exportAndListTypes();
    EXPECT_EQ(count("IFCMEMBER("), 2);
    EXPECT_EQ(count("IFCQUANTITYLENGTH('Length',$,$,4."), 2);
}

// The type has the standard property set of walls, but without an acoustic rating.
TEST_F(TypesTest, LetWallsHaveRatingsOfTheirOwn) {
    VWall& wall = *document->getElements<VWall>()[0];
    ASSERT_EQ(wall.setParameterValue(addParameter("Acoustic rating", OST_Walls, ParamBinding::Instances, PG_IFC),
                                     ParameterValue(AString("55 dB"))),
              0);
    exportAndListTypes();
    EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('AcousticRating',$,IFCLABEL('55 dB'),$)"), 1);
}

}    // namespace
