// Exports of components, such as columns, doors and windows, and of curtain walls.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "host/document/model/Parameters.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/project/SampleFamilies.h"
#include "host/elements/shells/CurtainElements.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "tests/SimpleGeometry.h"
#include "tests/app/ExportTest.h"
#include "tests/valid/CheckedFile.h"

namespace {

using ::testing::DoubleNear;
using ::testing::ElementsAre;
using ::testing::UnorderedElementsAre;

class FamiliesTest : public ExportTest {
protected:
    // Imports a file, and returns class, volume and box of each product that has a body.
    std::vector<std::string> listBodies(const std::string& file) const {
        std::istringstream rows(run("import " + file + " --list").output);
        std::vector<std::string> bodies;
        for (std::string row; std::getline(rows, row);) {
            std::istringstream rowStream(row);
            std::vector<std::string> cells;
            for (std::string text; std::getline(rowStream, text, '\t');) cells.push_back(text);
            if (cells.size() < 14 || cells[0] == "step") continue;
            std::string body = cells[1] + ' ' + cells[7];
            for (int i = 8; i < 14; ++i) body += ' ' + cells[i].substr(0, cells[i].find('.') + 3);
            bodies.push_back(body);
        }
        return bodies;
    }

    void write() {
        ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
        expectValid(folder / "out.ifc");
    }
    // A second export must keep the products, and a third one the number of entities.
    void expectStableRoundTrip() const {
        ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
        ASSERT_EQ(run("export again.ifc third.ifc").exitCode, 0);
        EXPECT_THAT(listBodies("again.ifc"), ::testing::UnorderedElementsAreArray(listBodies("out.ifc")));
        EXPECT_EQ(countEntities("third.ifc"), countEntities("again.ifc"));
    }

    // The column is one extrusion. Its length is in metres.
    const FamilySymbol& addColumnFamily(const CurveLoop& outline, double length) {
        Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column");
        Sketch* const sketch = createSketchForCurveLoops(*document, {&outline, 1});
        ExtrusionElem& post =
            document->add(std::make_unique<ExtrusionElem>(sketch->getId(), 0, length * kFeetPerMetre));
        sketch->setUserId(post.getId());
        EXPECT_EQ(registerElementWithFamily(*document, family.getId(), post.getId()), 0);
        return *document->getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]);
    }

    const std::unique_ptr<ADocument> document = createNewProject();
    Level& ground = document->add(std::make_unique<Level>("Ground", 0));
    Level& upper = document->add(std::make_unique<Level>("Upper", 3 * kFeetPerMetre));
};

// The first table is on the upper storey, which mustn't affect the shared shape. The last one is mirrored.
TEST_F(FamiliesTest, WritesSharedShapesOnce) {
    Family& family = document->add(std::make_unique<Family>("Table", OST_Furniture));
    addBox(*document, family, {0, 0, 0}, XYZ(2, 1, 1) * kFeetPerMetre);
    addBox(*document, family, XYZ(0, 0, 1) * kFeetPerMetre, XYZ(1, 1, 1) * kFeetPerMetre);
    const FamilySymbol& symbol = family.createSymbol("Small");
    const XYZ x(1, 0, 0), y(0, 1, 0);
    const auto addTable = [&](const Trf& axes, const XYZ& position, const Level& level) {
        FamilyInstance::create(*document, symbol, {axes.x, axes.y, axes.z, position * kFeetPerMetre}, level.getId());
    };
    addTable({}, {10, 0, 3}, upper);
    addTable({y, -x, kUp, {}}, {20, 0, 0}, ground);
    addTable({-x, -y, kUp, {}}, {30, 0, 0}, ground);
    addTable({-y, x, kUp, {}}, {40, 0, 0}, ground);
    addTable({-x, y, kUp, {}}, {50, 0, 0}, ground);
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_EQ(count("IFCREPRESENTATIONMAP("), 2);
    EXPECT_EQ(count("IFCMAPPEDITEM("), 5);
    EXPECT_THAT(listBodies("out.ifc"), UnorderedElementsAre("IfcFurnishingElement 3 10.00 0.00 3.00 12.00 1.00 5.00",
                                                            "IfcFurnishingElement 3 19.00 0.00 0.00 20.00 2.00 2.00",
                                                            "IfcFurnishingElement 3 28.00 -1.00 0.00 30.00 0.00 2.00",
                                                            "IfcFurnishingElement 3 40.00 -2.00 0.00 41.00 0.00 2.00",
                                                            "IfcFurnishingElement 3 48.00 0.00 0.00 50.00 1.00 2.00"));
    expectStableRoundTrip();
}

// The table is made of oak, and no solid has the material of its polish. So only the polish is written as a user
// parameter, which has the type IfcText.
TEST_F(FamiliesTest, WritesMaterialParametersThatNoSolidUses) {
    Family& family = document->add(std::make_unique<Family>("Table", OST_Furniture));
    const ElementId solid = addBox(*document, family, {}, XYZ(2, 1, 1) * kFeetPerMetre).getId();
    const auto addParameter = [&](const char* name, const char* value) {
        const ElementId material =
            document->getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = value});
        return createParamDefFamily(family, {.caption = name, .type = ParamType::Material}, ParamStorage(material));
    };
    ASSERT_EQ(family.bindProp(solid, MATERIAL_ID_PARAM, addParameter("Wood", "Oak")), 0);
    ASSERT_TRUE(addParameter("Polish", "Beeswax").isValid());
    FamilySymbol& symbol = family.createSymbol("Small");
    ASSERT_EQ(symbol.setParams(family.getDefaultParams()), 0);
    FamilyInstance::create(*document, symbol, Trf(), ground.getId());
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_EQ(count("IFCMATERIAL('Oak')"), 1);
    EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('Wood',$,IFCTEXT("), 0);
    EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('Polish',$,IFCTEXT("), 1);
}

TEST_F(FamiliesTest, WritesCutColumnsAsFaces) {
    Family& plain = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column");
    addBox(*document, plain, {}, XYZ(0.3, 0.3, 3) * kFeetPerMetre);
    const auto& symbol = *document->getElementAs<FamilySymbol>(plain.collectExistingMasterIds()[0]);
    FamilyInstance::create(*document, symbol, Trf(), ground.getId());
    FamilyInstance::create(*document, symbol, Trf(), ground.getId()).setIsInvisible(true);

    // The top of the other column is cut off at 45 degrees.
    Family& cut = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Cut column");
    const ElementId post = addBox(*document, cut, {}, XYZ(0.3, 0.3, 3) * kFeetPerMetre).getId();
    const CurveLoop wedge = CurveLoop::polygon({XYZ(0, 0, 3) * kFeetPerMetre, XYZ(0.3, 0, 2.7) * kFeetPerMetre,
                                                XYZ(1, 0, 2.7) * kFeetPerMetre, XYZ(1, 0, 4) * kFeetPerMetre,
                                                XYZ(0, 0, 4) * kFeetPerMetre});
    Sketch* const sketch = createSketchForCurveLoops(*document, {&wedge, 1});
    ExtrusionElem& cutter =
        document->add(std::make_unique<ExtrusionElem>(sketch->getId(), -kFeetPerMetre, kFeetPerMetre));
    sketch->setUserId(cutter.getId());
    cutter.setCutting(true);
    ASSERT_EQ(registerElementWithFamily(*document, cut.getId(), cutter.getId()), 0);
    ASSERT_EQ(cutGenSweepsInFamily(*document, cut.getId(), {{post, {cutter.getId()}}}), 0);
    FamilyInstance::create(*document, *document->getElementAs<FamilySymbol>(cut.collectExistingMasterIds()[0]),
                           Trf::translation(XYZ(5, 0, 0) * kFeetPerMetre), ground.getId());

    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_EQ(count("IFCCOLUMN("), 2);
    EXPECT_EQ(count("IFCCOLUMNTYPE("), 2);
    EXPECT_EQ(count("IFCEXTRUDEDAREASOLID("), 1) << "the cut column has faces";
    EXPECT_THAT(listBodies("out.ifc"), UnorderedElementsAre("IfcColumn 0.27 0.00 0.00 0.00 0.30 0.30 3.00",
                                                            "IfcColumn 0.2565 5.00 0.00 0.00 5.30 0.30 3.00"));
    const valid::CheckedFile file(folder / "out.ifc");
    std::vector<double> lengths, sectionAreas;    // in feet and square feet
    for (const valid::Entity& quantity : file.all("IfcQuantityLength"))
        if (quantity.text("Name") == "Length") lengths.push_back(quantity.number("LengthValue"));
    for (const valid::Entity& quantity : file.all("IfcQuantityArea"))
        if (quantity.text("Name") == "CrossSectionArea") sectionAreas.push_back(quantity.number("AreaValue"));
    EXPECT_THAT(lengths, ElementsAre(DoubleNear(3 * kFeetPerMetre, 1e-6), DoubleNear(3 * kFeetPerMetre, 1e-6)));
    EXPECT_THAT(sectionAreas, ElementsAre(DoubleNear(0.09 * kFeetPerMetre * kFeetPerMetre, 1e-6),
                                          DoubleNear(0.09 * kFeetPerMetre * kFeetPerMetre, 1e-6)));
    expectStableRoundTrip();
}

// The columns share their shape, which is vertical.
TEST_F(FamiliesTest, EachColumnHasItsOwnSlope) {
    Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column");
    addBox(*document, family, {}, XYZ(0.3, 0.3, 3) * kFeetPerMetre);
    const auto& symbol = *document->getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]);
    const double cos30Degrees = std::sqrt(0.75);
    for (const Trf& place :
         {Trf(), Trf({cos30Degrees, 0, -0.5}, {0, 1, 0}, {0.5, 0, cos30Degrees}, XYZ(5, 0, 0) * kFeetPerMetre)})
        FamilyInstance::create(*document, symbol, place, ground.getId());
    ASSERT_NO_FATAL_FAILURE(write());
    const valid::CheckedFile file(folder / "out.ifc");
    std::vector<double> slopes;    // in degrees from the vertical
    for (const valid::Entity& property : file.all("IfcPropertySingleValue"))
        if (property.text("Name") == "Slope") slopes.push_back(property.number("NominalValue"));
    EXPECT_THAT(slopes, UnorderedElementsAre(::testing::DoubleNear(0, 1e-9), ::testing::DoubleNear(30, 1e-9)));
}

// Three of the columns extend into the upper storey. One of them has a capital, so it isn't a single extrusion. The
// 5 cm above the roof level aren't split off.
TEST_F(FamiliesTest, SplitsColumnsByStorey) {
    const auto addColumn = [&](double x, double bottom, double height) -> Family& {
        Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column " + std::to_string(x));
        addBox(*document, family, {}, XYZ(0.3, 0.3, height) * kFeetPerMetre);
        FamilyInstance::create(*document, *document->getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]),
                               Trf::translation(XYZ(x, 0, bottom) * kFeetPerMetre), ground.getId());
        return family;
    };
    document->add(std::make_unique<Level>("Roof", 5.95 * kFeetPerMetre));
    addColumn(0, 0, 6);
    addColumn(1, 0.5, 5);
    addColumn(2, 0, 3);
    addBox(*document, addColumn(3, 0, 5.5), XYZ(0, 0, 5.5) * kFeetPerMetre, XYZ(0.6, 0.6, 0.5) * kFeetPerMetre);
    const auto listColumns = [&] { return list("out.ifc", "IfcColumn", {LevelName, Volume, Bottom, Top}); };
    const auto expectSplit = [&](ADocument& building) {
        ASSERT_EQ(exportAs(kSplitByStorey, building), 0);
        expectValid(folder / "out.ifc");
        std::vector<std::string> volumes;
        const valid::CheckedFile file(folder / "out.ifc");
        for (const valid::Entity& volume : file.all("IfcQuantityVolume"))
            volumes.push_back(
                AString::format("%.3f", volume.number("VolumeValue") / std::pow(kFeetPerMetre, 3)).toUtf8());
        EXPECT_THAT(volumes, UnorderedElementsAre("0.270", "0.270", "0.225", "0.225", "0.270", "0.270", "0.405"));
        EXPECT_THAT(listColumns(), UnorderedElementsAre("Ground 0.27 0.0000 3.0000", "Upper 0.27 3.0000 6.0000",
                                                        "Ground 0.225 0.5000 3.0000", "Upper 0.225 3.0000 5.5000",
                                                        "Ground 0.27 0.0000 3.0000", "Ground 0.27 0.0000 3.0000",
                                                        "Upper 0.405 3.0000 6.0000"));
    };
    expectSplit(*document);
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_THAT(listColumns(), UnorderedElementsAre("Ground 0.54 0.0000 6.0000", "Ground 0.45 0.5000 5.5000",
                                                    "Ground 0.27 0.0000 3.0000", "Ground 0.675 0.0000 6.0000"));

    const std::unique_ptr<ADocument> imported = createNewProject();
    ASSERT_NO_FATAL_FAILURE(importInto(*imported, "out.ifc"));
    expectSplit(*imported);
}

// Each piece keeps the profile that the family was drawn with, however the column is turned.
TEST_F(FamiliesTest, KeepsProfilesOfSplitColumns) {
    CurveLoop circle;
    circle.append(GArc({}, 0.2 * kFeetPerMetre, {1, 0, 0}, {0, 1, 0}));
    const FamilySymbol& round = addColumnFamily(circle, 5);
    const FamilySymbol& wedge =
        addColumnFamily(CurveLoop::polygon({XYZ(), XYZ(2, 0, 0) * kFeetPerMetre, XYZ(0, 1, 0) * kFeetPerMetre}), 5);
    const XYZ x(1, 0, 0), y(0, 1, 0);
    FamilyInstance::create(*document, round, Trf::translation(XYZ(10, 0, 0) * kFeetPerMetre), ground.getId());
    FamilyInstance::create(*document, wedge, {y, -x, kUp, XYZ(20, 0, 0) * kFeetPerMetre}, ground.getId());
    FamilyInstance::create(*document, wedge, {-x, y, kUp, XYZ(30, 0, 0) * kFeetPerMetre},
                           ground.getId());    // mirrored
    FamilyInstance::create(*document, wedge, {x, -y, -kUp, XYZ(40, 0, 5) * kFeetPerMetre},
                           ground.getId());                      // upside down
    ASSERT_EQ(exportAs(InterfaceFileType{23}, *document), 0);    // split by storey, with quantities
    expectValid(folder / "out.ifc");
    EXPECT_EQ(count("IFCCIRCLEPROFILEDEF("), 2);
    EXPECT_EQ(count("IFCEXTRUDEDAREASOLID("), 8);
    EXPECT_THAT(
        listBodies("out.ifc"),
        UnorderedElementsAre(
            "IfcColumn 0.376991 9.80 -0.20 0.00 10.20 0.20 3.00", "IfcColumn 0.251327 9.80 -0.20 3.00 10.20 0.20 5.00",
            "IfcColumn 3 19.00 0.00 0.00 20.00 2.00 3.00", "IfcColumn 2 19.00 0.00 3.00 20.00 2.00 5.00",
            "IfcColumn 3 28.00 0.00 0.00 30.00 1.00 3.00", "IfcColumn 2 28.00 0.00 3.00 30.00 1.00 5.00",
            "IfcColumn 3 40.00 -1.00 0.00 42.00 0.00 3.00", "IfcColumn 2 40.00 -1.00 3.00 42.00 0.00 5.00"));
    const valid::CheckedFile file(folder / "out.ifc");
    std::multiset<long> lengths;    // in metres
    for (const valid::Entity& quantity : file.all("IfcQuantityLength"))
        if (quantity.text("Name") == "Length")
            lengths.insert(std::lround(quantity.number("LengthValue") / kFeetPerMetre));
    EXPECT_THAT(lengths, ElementsAre(2, 2, 2, 2, 3, 3, 3, 3));
}

// Bottom and top of the column are parallel slopes. It is extruded from its side, but looks like a vertical extrusion.
TEST_F(FamiliesTest, SplitsColumnBetweenSlopes) {
    const CurveLoop side = CurveLoop::polygon(
        {XYZ(), XYZ(0.3, 0, 0.3) * kFeetPerMetre, XYZ(0.3, 0, 5.3) * kFeetPerMetre, XYZ(0, 0, 5) * kFeetPerMetre});
    FamilyInstance::create(*document, addColumnFamily(side, 0.3), Trf(), ground.getId());
    ASSERT_EQ(exportAs(kSplitByStorey, *document), 0);
    expectValid(folder / "out.ifc");
    EXPECT_THAT(list("out.ifc", "IfcColumn", {LevelName, Volume, Bottom, Top}),
                UnorderedElementsAre("Ground 0.2565 0.0000 3.0000", "Upper 0.1935 3.0000 5.3000"));
}

// A window goes through the column of 0.9 by 0.9 m in its lower storey.
TEST_F(FamiliesTest, SplitsColumnWithOpening) {
    FamilyInstance& column =
        FamilyInstance::create(*document, addColumnFamily(rectangle(0, 0, 0.9 * kFeetPerMetre, 0.9 * kFeetPerMetre), 5),
                               Trf(), ground.getId());
    const FamilySymbol& window =
        addDoorOrWindowFamily(*document, OST_Windows, 0.3 * kFeetPerMetre, 0.5 * kFeetPerMetre);
    ASSERT_EQ(
        FamilyInstance::create(*document, window, Trf::translation(XYZ(0.45, 0.45, 1) * kFeetPerMetre), ground.getId())
            .setHostId(column.getId()),
        0);
    ASSERT_EQ(exportAs(kSplitByStorey, *document), 0);
    expectValid(folder / "out.ifc");
    EXPECT_THAT(list("out.ifc", "IfcColumn", {LevelName, Volume, Bottom, Top}),
                UnorderedElementsAre("Ground 2.295 0.0000 3.0000", "Upper 1.62 3.0000 5.0000"));
}

// The pieces are cut horizontally. Their lengths and volumes add up to those of the column, and their cross-sections
// are the same as the column's.
TEST_F(FamiliesTest, MeasuresSplitLeaningColumn) {
    Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column");
    addBox(*document, family, {}, XYZ(0.3, 0.3, 6) * kFeetPerMetre);
    const double cos30Degrees = std::sqrt(0.75);
    FamilyInstance::create(*document, *document->getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]),
                           Trf({cos30Degrees, 0, -0.5}, {0, 1, 0}, {0.5, 0, cos30Degrees}, {}), ground.getId());
    ASSERT_EQ(exportAs(kSplitByStorey, *document), 0);
    expectValid(folder / "out.ifc");
    const valid::CheckedFile file(folder / "out.ifc");
    std::map<std::string, double> sums;    // in feet, square feet and cubic feet
    for (const char* kind : {"Length", "Area", "Volume"})
        for (const valid::Entity& quantity : file.all(std::string("IfcQuantity") + kind))
            sums[std::string(quantity.text("Name"))] += quantity.number(std::string(kind) + "Value");
    ASSERT_EQ(file.all("IfcColumn").size(), 2u);
    EXPECT_NEAR(sums["Length"], 6 * kFeetPerMetre, 1e-6);
    EXPECT_NEAR(sums["CrossSectionArea"], 2 * 0.09 * kFeetPerMetre * kFeetPerMetre, 1e-6);
    EXPECT_NEAR(sums["GrossVolume"], 0.54 * std::pow(kFeetPerMetre, 3), 1e-6);
}

// The types are 0.3 and 0.6 m wide, and so is the line that plans show of each.
TEST_F(FamiliesTest, SplitsColumnsOfTwoTypes) {
    Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_Columns, "Column");
    const ElementId post = addBox(*document, family, {}, XYZ(0.3, 0.3, 5) * kFeetPerMetre).getId();
    const ElementId plane = createNewSketchPlane(*document, Plane()).getId();
    auto curve = std::make_unique<GLine>(XYZ(), XYZ(0.3, 0, 0) * kFeetPerMetre);
    const ElementId line = document->add(std::make_unique<CurveElem>(std::move(curve), plane)).getId();
    ASSERT_EQ(registerElementWithFamily(*document, family.getId(), line), 0);
    const ElementId width =
        createParamDefFamily(family, {.caption = "Breadth", .type = ParamType::Value, .unit = UnitType::Length},
                             ParamStorage(0.3 * kFeetPerMetre));
    for (const ElementId element : {post, line}) ASSERT_EQ(family.bindProp(element, FAMILY_WIDTH_PARAM, width), 0);
    for (const double metres : {0.6, 0.3}) {
        FamilyTypePair type{AString::format("%g m", metres), family.getDefaultParams()};
        ASSERT_EQ(type.params.setValue(width, ParamStorage(metres * kFeetPerMetre)), 0);
        family.getFamilyTypeTableForWrite().appendOne(type);
    }
    ASSERT_EQ(family.finishEditing(), 0);
    for (const ElementId type : family.collectExistingMasterIds())
        FamilyInstance::create(*document, *document->getElementAs<FamilySymbol>(type), Trf(), ground.getId());
    ASSERT_EQ(exportAs(InterfaceFileType{23}, *document), 0);
    expectValid(folder / "out.ifc");
    EXPECT_THAT(listBodies("out.ifc"), UnorderedElementsAre("IfcColumn 0.54 -0.15 0.00 0.00 0.45 0.30 3.00",
                                                            "IfcColumn 0.36 -0.15 0.00 3.00 0.45 0.30 5.00",
                                                            "IfcColumn 0.27 0.00 0.00 0.00 0.30 0.30 3.00",
                                                            "IfcColumn 0.18 0.00 0.00 3.00 0.30 0.30 5.00"));
    const valid::CheckedFile file(folder / "out.ifc");
    std::vector<double> lineLengths;    // in feet
    for (const valid::Entity& set : file.all("IfcGeometricCurveSet"))
        for (const valid::Entity& planLine : set.entities("Elements")) {
            const std::vector<valid::Entity> points = planLine.entities("Points");
            const auto getX = [](const valid::Entity& point) { return point.numbers("Coordinates")[0]; };
            lineLengths.push_back(std::abs(getX(points.back()) - getX(points.front())));
        }
    EXPECT_THAT(lineLengths, UnorderedElementsAre(::testing::DoubleNear(0.6 * kFeetPerMetre, 1e-9),
                                                  ::testing::DoubleNear(0.3 * kFeetPerMetre, 1e-9)));
}

// Doors flipped in all ways, in a straight wall of 12 m and in a quarter circle with a radius of 10 m. Those that are
// flipped once are mirrored.
TEST_F(FamiliesTest, KeepsFlippedDoors) {
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.3 * kFeetPerMetre)).getId();
    const FamilySymbol& symbol = addDoorOrWindowFamily(*document, OST_Doors, 0.9 * kFeetPerMetre, 2.1 * kFeetPerMetre);
    const XYZ x(1, 0, 0), y(0, 1, 0);
    std::vector<std::unique_ptr<GCurve>> locationLines;
    locationLines.push_back(std::make_unique<GLine>(XYZ(0, -5, 0) * kFeetPerMetre, XYZ(12, -5, 0) * kFeetPerMetre));
    locationLines.push_back(std::make_unique<GArc>(XYZ(), 10 * kFeetPerMetre, x, y, 0, kPi / 2));
    for (const std::unique_ptr<GCurve>& line : locationLines) {
        const VWall& wall = *makeNewWall(*document, line->copy(), type, ground.getId(), 3 * kFeetPerMetre);
        for (int flipFlags = 0; flipFlags < 4; ++flipFlags) {
            const CurvePoint position = line->evaluate(0.2 + 0.2 * flipFlags, true);
            FamilyInstance& door = FamilyInstance::create(
                *document, symbol, Trf(position.tangent, vecCross(kUp, position.tangent), kUp, position.point),
                ground.getId());
            ASSERT_EQ(door.setHostId(wall.getId()), 0);
            if (flipFlags & 1) door.flipX();
            if (flipFlags & 2) door.flipY();
        }
    }
    ASSERT_NO_FATAL_FAILURE(write());
    for (const char* relation : {"IFCOPENINGELEMENT(", "IFCRELVOIDSELEMENT(", "IFCRELFILLSELEMENT("})
        EXPECT_EQ(count(relation), 8) << relation;
    EXPECT_EQ(count("IFCREPRESENTATIONMAP("), 2);
    // In the curved wall, each door takes the part of the ring that is 0.9 m wide: 0.27009 m².
    EXPECT_THAT(list("out.ifc", "IfcWallStandardCase", {Volume}), UnorderedElementsAre("8.532", "11.8684"));
    expectStableRoundTrip();
}

TEST_F(FamiliesTest, WritesPlanSymbolsOfDoors) {
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.3 * kFeetPerMetre)).getId();
    VWall& wall = *makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(6 * kFeetPerMetre, 0, 0)), type,
                               ground.getId(), 3 * kFeetPerMetre);
    FamilySymbol& symbol = addDoorOrWindowFamily(*document, OST_Doors, 1 * kFeetPerMetre, 2 * kFeetPerMetre);
    const Family& family = *symbol.getSymbolFamily();
    const auto draw = [&](std::unique_ptr<GCurve> curve) {
        const ElementId line = document->add(std::make_unique<CurveElem>(std::move(curve), ElementId())).getId();
        FamElemVisibility inPlan(false);
        inPlan.set(FamElemVisibility::Plan, true);
        ASSERT_EQ(registerElementWithFamily(*document, family.getId(), line, inPlan), 0);
    };
    draw(std::make_unique<GLine>(XYZ(-0.5, 0, 0) * kFeetPerMetre, XYZ(0.5, 0, 0) * kFeetPerMetre));
    draw(std::make_unique<GArc>(XYZ(-0.5, 0, 0) * kFeetPerMetre, 1 * kFeetPerMetre, XYZ(1, 0, 0), XYZ(0, 1, 0), 0,
                                kPi / 2));
    ASSERT_EQ(FamilyInstance::create(*document, symbol, Trf::translation(XYZ(3, 0, 0) * kFeetPerMetre), ground.getId())
                  .setHostId(wall.getId()),
              0);

    ASSERT_NO_FATAL_FAILURE(write());
    const valid::CheckedFile file(folder / "out.ifc");
    const std::vector<valid::Entity> styles = file.all("IfcDoorStyle"), sets = file.all("IfcGeometricSet");
    ASSERT_EQ(styles.size(), 1u);
    EXPECT_EQ(styles[0].literal("OperationType"), "SINGLE_SWING_LEFT");
    EXPECT_EQ(styles[0].entities("RepresentationMaps").size(), 2u);
    ASSERT_EQ(sets.size(), 1u);
    std::vector<double> xCoordinates;
    for (const valid::Entity& curve : sets[0].entities("Elements"))
        for (const valid::Entity& point : curve.entities("Points"))
            xCoordinates.push_back(point.numbers("Coordinates")[0]);
    // Like the body, the symbol begins at the corner of the opening.
    EXPECT_THAT(xCoordinates,
                UnorderedElementsAre(::testing::DoubleNear(0, 1e-6), ::testing::DoubleNear(kFeetPerMetre, 1e-6)));
    expectStableRoundTrip();
}

// If a door's operation is unknown, an export finds it in the plan symbol that the import drew. Hinged double doors
// have no symbol here, because the file doesn't describe their leaves.
TEST_F(FamiliesTest, DoorOperationsAreFoundInPlanSymbols) {
    const std::vector<std::string> operations{
        "SINGLE_SWING_LEFT",        "SINGLE_SWING_RIGHT",       "DOUBLE_SWING_LEFT", "DOUBLE_SWING_RIGHT",
        "DOUBLE_DOOR_SINGLE_SWING", "DOUBLE_DOOR_DOUBLE_SWING", "REVOLVING"};
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.3 * kFeetPerMetre)).getId();
    const VWall& wall = *makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(20 * kFeetPerMetre, 0, 0)), type,
                                     ground.getId(), 3 * kFeetPerMetre);
    double x = 0;
    for (const std::string& operation : operations) {
        FamilySymbol& symbol = addDoorOrWindowFamily(*document, OST_Doors, 1.6 * kFeetPerMetre, 2 * kFeetPerMetre);
        ASSERT_EQ(symbol.addParamAString(DOOR_OPERATION_TYPE, operation.c_str()), 0);
        const Trf place = Trf::translation(XYZ(x += 2.5, 0, 0) * kFeetPerMetre);
        ASSERT_EQ(FamilyInstance::create(*document, symbol, place, ground.getId()).setHostId(wall.getId()), 0);
    }
    const auto listOperations = [&] {
        std::vector<std::string> found;
        const valid::CheckedFile file(folder / "out.ifc");
        for (const valid::Entity& style : file.all("IfcDoorStyle")) found.emplace_back(style.literal("OperationType"));
        return found;
    };
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_THAT(listOperations(), ::testing::UnorderedElementsAreArray(operations));

    const std::unique_ptr<ADocument> imported = createNewProject();
    ASSERT_NO_FATAL_FAILURE(importInto(*imported, "out.ifc"));
    for (FamilySymbol* symbol : imported->getElements<FamilySymbol>())
        (void)symbol->setParameterValue(DOOR_OPERATION_TYPE, ParameterValue(AString()));
    ASSERT_EQ(exportAs(kIFC2x3, *imported), 0);
    expectValid(folder / "out.ifc");
    EXPECT_THAT(listOperations(), UnorderedElementsAre("SINGLE_SWING_LEFT", "SINGLE_SWING_RIGHT", "DOUBLE_SWING_LEFT",
                                                       "DOUBLE_SWING_RIGHT", "NOTDEFINED", "NOTDEFINED", "REVOLVING"));
}

TEST_F(FamiliesTest, HingesOfFlippedWindowsAreOnTheOtherSide) {
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.3 * kFeetPerMetre)).getId();
    const VWall& wall = *makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(20 * kFeetPerMetre, 0, 0)), type,
                                     ground.getId(), 3 * kFeetPerMetre);
    FamilySymbol& symbol = addDoorOrWindowFamily(*document, OST_Windows, 1 * kFeetPerMetre, 1 * kFeetPerMetre);
    ASSERT_EQ(symbol.addParamAString(WINDOW_OPERATION_TYPE, "TRIPLE_PANEL_LEFT"), 0);
    for (const auto& [name, text] :
         {std::pair{"PanelOperation1", "TILTANDTURNRIGHTHAND"}, {"PanelPosition1", "LEFT"}}) {
        const ElementId parameter =
            document->add(std::make_unique<ParamElemProject>(ParamDef{.caption = name, .type = ParamType::Text}))
                .getId();
        ASSERT_EQ(symbol.addParam(parameter, ParameterValue(AString(text))), 0);
    }
    for (const double x : {3., 6.}) {
        FamilyInstance& window =
            FamilyInstance::create(*document, symbol, Trf::translation(XYZ(x, 0, 1) * kFeetPerMetre), ground.getId());
        ASSERT_EQ(window.setHostId(wall.getId()), 0);
        if (x > 3) window.flipX();
    }
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_EQ(count("IFCWINDOWSTYLE("), 2);
    const std::string text = readText("out.ifc");
    for (const char* words : {",.TILTANDTURNRIGHTHAND.,.LEFT.,", ",.TILTANDTURNLEFTHAND.,.RIGHT.,",
                              ",.TRIPLE_PANEL_LEFT.,", ",.TRIPLE_PANEL_RIGHT.,"})
        EXPECT_NE(text.find(words), text.npos) << words;
}

// --- curtain walls ---------------------------------------------------------------------------------------------------

class CurtainWallTest : public FamiliesTest {
protected:
    ElementId addPanel(ElementId category) {
        Family& family = document->add(std::make_unique<Family>("Panel", category));
        addBox(*document, family, {}, XYZ(0.9, 0.1, 2) * kFeetPerMetre);
        return FamilyInstance::create(*document, family.createSymbol(),
                                      Trf::translation(XYZ(nextX_++, 0, 0) * kFeetPerMetre), ground.getId())
            .getId();
    }
    ElementId addMullion() {
        auto body = std::make_shared<Geometry>();
        const XYZ corner = XYZ(nextX_++, 0, 0) * kFeetPerMetre, x = XYZ(0.1, 0, 0) * kFeetPerMetre,
                  y = XYZ(0, 0.1, 0) * kFeetPerMetre;
        const CurveLoop profile = CurveLoop::polygon({corner, corner + x, corner + x + y, corner + y});
        EXPECT_EQ(body->extrudeCurveLoops({&profile, 1}, kUp, 2 * kFeetPerMetre), 0);
        return document->add(std::make_unique<MullionBase>(std::move(body))).getId();
    }
    void addCurtainWall(std::vector<ElementId> panels) {
        const ElementId line = document->add(std::make_unique<CurtainGridLine>(std::vector{addMullion()})).getId();
        document->add(std::make_unique<CurtainElement>(upper.getId()))
            .setCurtainGrids({{.panelIds = std::move(panels), .gridLineIds = {line}}});
    }
    // Returns the class of each part and of its type.
    std::vector<std::string> listParts() const {
        const valid::CheckedFile file(folder / "out.ifc");
        const auto typeRelations = file.findReferrers("IfcRelDefinesByType", "RelatedObjects");
        std::vector<std::string> parts;
        for (const auto& [part, relations] : file.findReferrers("IfcRelAggregates", "RelatedObjects")) {
            if (!relations[0].entity("RelatingObject").is("IfcCurtainWall")) continue;
            const auto type = typeRelations.find(part);
            parts.push_back(part.typeName() + (type == typeRelations.end()
                                                   ? ""
                                                   : ' ' + type->second[0].entity("RelatingType").typeName()));
        }
        return parts;
    }

private:
    int nextX_ = 0;    // of the next panel or mullion, in metres
};

TEST_F(CurtainWallTest, HoldsPartsOfManyKinds) {
    std::vector<ElementId> panels;
    for (const ElementId category : {OST_CurtainWallPanels, OST_CurtainWallMullions, OST_Doors, OST_Windows,
                                     OST_Furniture, OST_GenericModel, OST_Floors, OST_Railings, OST_Mass, OST_Ceilings})
        panels.push_back(addPanel(category));
    addCurtainWall(panels);
    // A curtain wall whose panels were deleted.
    document->add(std::make_unique<CurtainElement>(ground.getId())).setCurtainGrids({{}});
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_EQ(count("IFCCURTAINWALL("), 2);
    EXPECT_THAT(listParts(), ElementsAre("IfcPlate IfcPlateType", "IfcMember IfcMemberType", "IfcDoor IfcDoorStyle",
                                         "IfcWindow IfcWindowStyle", "IfcFurnishingElement IfcFurnitureType",
                                         "IfcPlate IfcPlateType", "IfcBuildingElementProxy", "IfcBuildingElementProxy",
                                         "IfcBuildingElementProxy", "IfcBuildingElementProxy", "IfcMember"));
    const std::vector<std::string> bodies = listBodies("out.ifc");
    EXPECT_EQ(std::ranges::count_if(bodies, [](const std::string& body) { return body.find(" 0.18 ") != body.npos; }),
              10);
    EXPECT_THAT(bodies, ::testing::IsSupersetOf({"IfcPlate 0.18 0.00 0.00 0.00 0.90 0.10 2.00",
                                                 "IfcMember 0.02 10.00 0.00 0.00 10.10 0.10 2.00"}));
}

TEST_F(CurtainWallTest, HasOneBodyIfAWallIsAPanel) {
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.1 * kFeetPerMetre)).getId();
    const ElementId wall =
        makeNewWall(*document, std::make_unique<GLine>(XYZ(5, 0, 0) * kFeetPerMetre, XYZ(6, 0, 0) * kFeetPerMetre),
                    type, ground.getId(), 2 * kFeetPerMetre)
            ->getId();
    addCurtainWall({addPanel(OST_CurtainWallPanels), wall});
    ASSERT_NO_FATAL_FAILURE(write());
    EXPECT_THAT(listParts(), ElementsAre());
    EXPECT_EQ(count("IFCWALLSTANDARDCASE("), 0);
    EXPECT_THAT(listBodies("out.ifc"), ElementsAre("IfcCurtainWall 0.4 0.00 -0.05 0.00 6.00 0.10 2.00"));
}

}    // namespace
