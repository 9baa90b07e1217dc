/*
 * Creates walls, floors and roofs through the element creators and checks the bodies, types and
 * parameters that result. The fixture registers a level and a wall type under the ids 1 and 2, and
 * addWall() adds walls that refer to both. Tests adjust the creators, run create() once all are in
 * the set, and then look up elements by creator id. Expected volumes are written as products of
 * the input sizes, so that they can be followed by hand.
 */
#include "module/import/creation/HostElementCreators.h"

#include "host/document/model/Parameters.h"
#include "host/elements/sketch/DatumPlane.h"
#include "module/import/creation/HostTypeCreators.h"
#include "module/import/creation/LevelElementCreator.h"
#include "module/import/session/ImportTexts.h"
#include "tests/module/import/creation/CreatorTest.h"

namespace {

using ::testing::ElementsAre;

class HostElements : public CreatorTest {
protected:
    HostElements() {
        set.addCreator(1, std::make_unique<LevelElementCreator>("First floor", 10, ""));
        auto type = std::make_unique<BasicWallTypeElementCreator>("Brick", WallFunction::Exterior, "type");
        // The layers add up to 0.8, the default thickness in addWall(), so a plain wall fits this
        // type as it is.
        type->addLayer(invalidCreatorId, 0.1);
        type->addLayer(invalidCreatorId, 0.7);
        set.addCreator(2, std::move(type));
    }
    // The set owns the creator, and the returned reference lets a test change it until create()
    // runs.
    VWallElementCreator& addWall(int id, double thickness = 0.8) {
        auto wall = std::make_unique<VWallElementCreator>("wall");
        wall->setLevelCreatorId(1);
        wall->setTypeCreatorId(2);
        // The curve lies at 30, but the body is expected from 10.5 to 19.5: its height comes from
        // the base elevation below, not from the curve.
        wall->setLocationCurve(std::make_unique<GLine>(XYZ(0, 0, 30), XYZ(20, 0, 30)));
        wall->setBody({.thickness = thickness, .height = 9, .baseElevation = 10.5});
        // Taken before the move, which leaves `wall` null.
        VWallElementCreator& added = *wall;
        set.addCreator(id, std::move(wall));
        return added;
    }
};

TEST_F(HostElements, WallsKeepPositionShapeAndProperties) {
    VWallElementCreator& plain = addWall(10);
    plain.setName("North");
    plain.getProperties()["Set:Mark"].setEDMVal(EDMSelect(7));
    plain.setStructuralUsage(StructuralWallUsage::Bearing);
    // A mitred end: the long side is 20.4 and the short one 19.6. Their mean is 20, so the volume
    // equals that of the plain wall, and only the box, which starts at x = -0.4, tells them apart.
    addWall(11).setFootprint(CurveLoop::polygon({{-0.4, -0.4, 0}, {20, -0.4, 0}, {20, 0.4, 0}, {0.4, 0.4, 0}}));
    // A gable wall, 4 high at its ends and 9 in the middle. The area is 20 * 4 + 20 * 5 / 2 = 130,
    // times the thickness 0.8 gives 104.
    addWall(12).setProfileLoops(
        {CurveLoop::polygon({{0, 0, 10.5}, {20, 0, 10.5}, {20, 0, 14.5}, {10, 0, 19.5}, {0, 0, 14.5}})});
    create();
    expectBody(10, 20 * 0.8 * 9, {0, -0.4, 10.5}, {20, 0.4, 19.5});
    expectBody(11, (20.4 + 19.6) / 2 * 0.8 * 9, {-0.4, -0.4, 10.5}, {20, 0.4, 19.5});
    expectBody(12, (20 * 4 + 20 * 5 / 2) * 0.8, {0, -0.4, 10.5}, {20, 0.4, 19.5});

    const auto* wall = find<VWall>(10);
    EXPECT_EQ(wall->getName(), "North");
    EXPECT_TRUE(wall->isStructural());
    // The property "Set:Mark" becomes the only project parameter of the document, which is why its
    // id can be taken from the first entry.
    const auto parameters = document->getElements<ParamElemProject>();
    ASSERT_EQ(parameters.size(), 1u);
    EXPECT_EQ(wall->getParameterValue(parameters[0]->getId()), ParameterValue(7));
    EXPECT_EQ(wall->getTypeId(), set.findElementId(2));
    EXPECT_EQ(wall->getParameterValue(IFC_GUID), StringParameterValue("wall"));
    EXPECT_EQ(wall->getHostObjAttr()->getParameterValue(IFC_TYPE_GUID), StringParameterValue("type"));
}

TEST_F(HostElements, AreAsThickAsTheirBodies) {
    for (int id : {10, 11}) addWall(id, 1);
    // Thinner than even the thinner layer of the type, 0.1, so the type cannot be fitted by
    // changing one layer alone.
    addWall(12, 0.05);
    // Without a type the wall still has to be as thick as its body says.
    addWall(13).setTypeCreatorId(invalidCreatorId);
    addWall(14, 0.8004);    // 0.1 mm thicker than its type
    create();
    expectBody(10, 20 * 1 * 9, {0, -0.5, 10.5}, {20, 0.5, 19.5});
    expectBody(12, 20 * 0.05 * 9, {0, -0.025, 10.5}, {20, 0.025, 19.5});
    expectBody(13, 20 * 0.8 * 9, {0, -0.4, 10.5}, {20, 0.4, 19.5});
    const auto typeOf = [&](int id) { return find<VWall>(id)->getHostObjAttr(); };
    // Two walls with the same deviating thickness share one adapted type.
    EXPECT_EQ(typeOf(10), typeOf(11));
    EXPECT_EQ(typeOf(14)->getId(), set.findElementId(2));
    EXPECT_NEAR(typeOf(10)->getCompoundStructure().getLayerWidth(0), 0.1, 1e-9);    // only the thicker layer grows
}

TEST_F(HostElements, FailWithoutAffectingOthers) {
    // A vertical location line replaces the one from addWall(). The walls after it have a height
    // that is not a number and a profile of two points, which encloses no area. Wall 13 is the one
    // that succeeds.
    addWall(10).setLocationCurve(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(0, 0, 5)));
    addWall(11).setBody({.thickness = 0.8, .height = std::numeric_limits<double>::quiet_NaN()});
    addWall(12).setProfileLoops({CurveLoop::polygon({{0, 0, 10}, {20, 0, 10}})});
    addWall(13);
    auto floor = std::make_unique<FloorElementCreator>("");
    floor->setCurveLoops({CurveLoop::polygon({{0, 0, 0}, {5, 0, 0}, {5, 0, 5}})});    // vertical
    // The direction is perpendicular to the loop, so the extrusion itself has a volume. It is the
    // upright position that makes it unfit for a floor.
    floor->setExtrusion({0, 1, 0}, 1);
    set.addCreator(14, std::move(floor));
    create();
    EXPECT_EQ(document->getElements<HostObj>().size(), 1u);
    EXPECT_THAT(session.getWarnings().getTexts(),
                ElementsAre(loadAndFormatResourceString(IDS_IFC_NOT_CREATED) + " #10 #11 #12 #14"));
}

TEST_F(HostElements, SlabsKeepTheirExtrusion) {
    const struct {
        const char* name;
        double slope, direction, bottom, top;    // `direction` is 1 for an upward extrusion, and -1 for a downward one
    } cases[] = {
        {"upwards", 0, 1, 12, 13.5},
        {"downwards", 0, -1, 10.5, 12},
        {"sloping, upwards", 0.5, 1, 12, 18.5},
        {"sloping, downwards", 0.5, -1, 10.5, 17},
    };
    int id = 100;
    for (const bool isRoof : {false, true})
        for (const auto& c : cases) {
            const auto loop = [&](double x0, double y0, double x1, double y1) {
                // The height follows x, so with slope 0.5 the loop rises from 12 at x = 0 to 17 at
                // x = 10.
                const double z0 = 12 + c.slope * x0, z1 = 12 + c.slope * x1;
                return CurveLoop::polygon({{x0, y0, z0}, {x1, y0, z1}, {x1, y1, z1}, {x0, y1, z0}});
            };
            std::unique_ptr<FloorRoofElementCreator> slab;
            if (isRoof) slab = std::make_unique<RoofElementCreator>("");
            else slab = std::make_unique<FloorElementCreator>("");
            slab->setLevelCreatorId(1);
            // The outline covers 10 * 5 = 50 in plan and the opening 2 * 2 = 4. The third loop
            // stands upright and covers nothing in plan, so it must not change the result.
            slab->setCurveLoops(
                {loop(0, 0, 10, 5), loop(2, 1, 4, 3), CurveLoop::polygon({{6, 1, 12}, {8, 1, 12}, {8, 1, 14}})});
            slab->setExtrusion({0, 0, c.direction}, 1.5);
            set.addCreator(++id, std::move(slab));
        }
    create();
    // Counts through the same ids again, so these loops have to be nested like the ones above: 101
    // to 104 are floors, 105 to 108 roofs.
    id = 100;
    for (const bool isRoof : {false, true})
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(isRoof ? "roof, " : "floor, ") + c.name);
            // Extruding vertically by 1.5 gives (50 - 4) * 1.5 = 69 whatever the slope. Sloping
            // upwards, the top is 17 + 1.5 = 18.5; sloping downwards, the bottom is 12 - 1.5 =
            // 10.5.
            expectBody(++id, (50 - 4) * 1.5, {0, 0, c.bottom}, {10, 5, c.top});
            EXPECT_EQ(find(id)->getCategoryId(), isRoof ? OST_Roofs : OST_Floors);
        }
}

TEST_F(HostElements, TypesAreEqualByNameAndLayers) {
    const auto type = [](const char* name, std::initializer_list<double> widths,
                         WallFunction function = WallFunction::Exterior) {
        auto creator = std::make_unique<BasicWallTypeElementCreator>(name, function, "");
        for (double width : widths) creator->addLayer(invalidCreatorId, width);
        return creator;
    };
    // Found although the GUIDs differ, "type" in the fixture and empty here. Name, layer widths
    // and wall function each have to match, as the next three checks show.
    EXPECT_EQ(set.findEqualCreator(*type("Brick", {0.1, 0.7})), 2);
    EXPECT_EQ(set.findEqualCreator(*type("Stone", {0.1, 0.7})), invalidCreatorId);
    EXPECT_EQ(set.findEqualCreator(*type("Brick", {0.1})), invalidCreatorId);
    EXPECT_EQ(set.findEqualCreator(*type("Brick", {0.1, 0.7}, WallFunction::Interior)), invalidCreatorId);
    set.addCreator(3, type("Brick", {0.5}));
    create();
    // The name "Brick" is taken by type 2, which has other layers, so the new type gets a number.
    EXPECT_EQ(find(3)->getName(), "Brick 2");

    const auto typeNamedAfter = [&](const char* product) {
        auto creator = type("", {0.3});
        creator->setNameOfProduct(product);
        return creator;
    };
    set.addCreator(4, typeNamedAfter("North"));
    create();
    EXPECT_EQ(find(4)->getName(), "North");
    // A name that comes from a product does not count in the comparison, so products with
    // different names can share a type. It keeps the name of the first, "North".
    EXPECT_EQ(set.findEqualCreator(*typeNamedAfter("South")), 4);
    // This type has its name from the file, not from a product.
    EXPECT_EQ(set.findEqualCreator(*type("North", {0.3})), invalidCreatorId);
}

}    // namespace
