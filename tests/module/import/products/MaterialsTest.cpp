#include "host/document/model/StyleSettings.h"
#include "host/elements/components/ImportMemory.h"
#include "host/elements/shells/VWall.h"
#include "module/import/products/Materials.h"
#include "module/import/shapes/styles/MaterialTable.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

class Materials : public ProductFile {
protected:
    // Imports a wall with these layers, and returns their materials.
    std::vector<const Material*> importWall(const std::string& layers, const std::string& extraEntities,
                                            const std::string& materialOfWall = "#121") {
        importProducts(fillIn(R"(
#100=IFCWALLSTANDARDCASE('wall',$,'North',$,'Built',#50,#101,$);
#101=IFCPRODUCTDEFINITIONSHAPE($,$,(#110,#102));
#102=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));
#110=IFCSHAPEREPRESENTATION(#7,'Axis','Curve2D',(#111));
#111=IFCPOLYLINE((#112,#113));
#112=IFCCARTESIANPOINT((0.,0.));
#113=IFCCARTESIANPOINT((4.,0.));
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),%);
#121=IFCMATERIALLAYERSETUSAGE(#122,.AXIS2.,.POSITIVE.,0.);
#122=IFCMATERIALLAYERSET((%),$);)",
                              materialOfWall, layers) +
                           extraEntities,
                       "#100");
        std::vector<const Material*> materials;
        const std::vector<VWall*> walls = document->getElements<VWall>();
        EXPECT_EQ(walls.size(), 1u);
        if (walls.empty()) return materials;
        for (const CompoundStructureLayer& layer : walls[0]->getHostObjAttr()->getCompoundStructure().getLayers())
            materials.push_back(document->getStyleSettings()->getMaterialTable()->get(layer.materialId));
        return materials;
    }
    // Writes an appearance for the material #130: a surface style with the given elements.
    static std::string writeAppearance(const std::string& elements) {
        return fillIn(R"(
#131=IFCMATERIALDEFINITIONREPRESENTATION($,$,(#132),#130);
#132=IFCSTYLEDREPRESENTATION(#7,$,$,(#133));
#133=IFCSTYLEDITEM($,(#134),$);
#134=IFCPRESENTATIONSTYLEASSIGNMENT((#135));
#135=IFCSURFACESTYLE($,.BOTH.,(%));
#136=IFCCOLOURRGB($,0.5,1.01,-0.2);)",
                      elements);
    }
};

TEST_F(Materials, OfLayersAreSharedByName) {
    const std::vector<const Material*> layers = importWall("#123,#124,#125,#126", R"(
#123=IFCMATERIALLAYER(#130,0.05,$);
#124=IFCMATERIALLAYER(#130,0.05,$);
#125=IFCMATERIALLAYER($,0.05,.U.);
#126=IFCMATERIALLAYER(#127,0.05,$);
#130=IFCMATERIAL('Brick');
#127=IFCMATERIAL('');)");
    ASSERT_EQ(layers.size(), 4u);
    for (const Material* material : layers) ASSERT_TRUE(material);
    EXPECT_EQ(layers[0]->name, "Brick");
    EXPECT_EQ(layers[1], layers[0]);
    EXPECT_EQ(layers[2]->name, "(none)");
    EXPECT_EQ(layers[3], layers[2]);
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
}

// Some files don't place the layers in the wall, or only assign them to its type. Others give the wall materials
// without layers.
TEST_F(Materials, AreFoundWithoutALayerSetUsage) {
    const std::string materials = R"(
#123=IFCMATERIALLAYER(#130,0.05,$);
#124=IFCMATERIALLAYER(#127,0.15,$);
#130=IFCMATERIAL('Brick');
#127=IFCMATERIAL('Stone');)";
    const std::string type =
        "#141=IFCWALLTYPE('t',$,'',$,$,$,$,$,$,.STANDARD.);#142=IFCRELDEFINESBYTYPE('d',$,$,$,(#100),#141);"
        "#143=IFCRELASSOCIATESMATERIAL('n',$,$,$,(#141),#140);";
    struct Case {
        std::string extraEntities, materialOfWall;
        std::vector<std::string> layers;
    };
    const Case cases[] = {
        {"#140=IFCMATERIALLAYERSET((#123,#124),$);", "#140", {"Brick", "Stone"}},
        {"#140=IFCMATERIALLIST((#127,#130));", "#140", {"Stone"}},
        {"#140=IFCMATERIALLAYERSET((#123,#124),$);" + type, "$", {"Brick", "Stone"}},
        {"#140=IFCMATERIALLAYERSET((#123),$);" + type, "#127", {"Stone"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.extraEntities);
        document.reset();
        std::vector<std::string> names;
        for (const Material* material : importWall("#123", materials + c.extraEntities, c.materialOfWall))
            names.push_back(material->name.toUtf8());
        EXPECT_EQ(names, c.layers);
    }
}

TEST_F(Materials, HaveTheAppearanceOfTheirSurfaceStyle) {
    const Material plain{};
    struct Case {
        const char* name;
        std::string elements, extraEntities;
        PackedColor color;
        float transparency, smoothness;
        int shininess;
    };
    const Case cases[] = {
        {"shading", "#137", "#137=IFCSURFACESTYLESHADING(#136);", packColor(128, 255, 0), 0, plain.smoothness,
         plain.shininess},
        {"rendering", "#137",
         "#137=IFCSURFACESTYLERENDERING(#136,0.25,$,$,$,$,IFCNORMALISEDRATIOMEASURE(0.5),IFCSPECULAREXPONENT(10.9),.FLAT.);",
         packColor(128, 255, 0), 0.25f, 64, 10},
        {"out of bounds", "#137",
         "#137=IFCSURFACESTYLERENDERING(#136,-3.,$,$,$,$,IFCNORMALISEDRATIOMEASURE(7.),$,.FLAT.);",
         packColor(128, 255, 0), 0, 128, plain.shininess},
        {"words for a number", "#137",
         "#137=IFCSURFACESTYLERENDERING(#136,$,$,$,$,$,IFCLABEL('0.5'),IFCLABEL('10.9'),.FLAT.);",
         packColor(128, 255, 0), 0, plain.smoothness, plain.shininess},
        {"as bright as its highlights", "#137",
         "#137=IFCSURFACESTYLERENDERING(#136,$,$,$,$,$,#136,IFCSPECULARROUGHNESS(0.1),.FLAT.);", packColor(128, 255, 0),
         0, 128, plain.shininess},
        {"beside a light", "#137,#138",
         "#137=IFCSURFACESTYLESHADING(#136);#138=IFCSURFACESTYLELIGHTING(#136,#136,#136,#136);", packColor(128, 255, 0),
         0, plain.smoothness, plain.shininess},
        {"nothing but a light", "#138", "#138=IFCSURFACESTYLELIGHTING(#136,#136,#136,#136);", plain.color, 0,
         plain.smoothness, plain.shininess},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        const std::vector<const Material*> layers =
            importWall("#123", "#123=IFCMATERIALLAYER(#130,0.2,$);#130=IFCMATERIAL('Brick');" +
                                   writeAppearance(c.elements) + c.extraEntities);
        ASSERT_TRUE(layers.size() == 1 && layers[0]);
        EXPECT_EQ(layers[0]->color, c.color);
        EXPECT_EQ(layers[0]->transparency, c.transparency);
        EXPECT_NEAR(layers[0]->smoothness, c.smoothness, 1e-4);
        EXPECT_EQ(layers[0]->shininess, c.shininess);
    }
}

// A black fill doesn't make its material black, because black is taken for the colour of the ink.
TEST_F(Materials, HaveTheColourOfTheirFill) {
    for (const auto& [ink, color] : {std::pair{"1.,0.,0.", packColor(255, 0, 0)}, {"0.,0.,0.", Material().color}}) {
        document.reset();
        const std::vector<const Material*> layers = importWall("#123", fillIn(R"(
#123=IFCMATERIALLAYER(#130,0.2,$);
#130=IFCMATERIAL('Brick');
#131=IFCMATERIALDEFINITIONREPRESENTATION($,$,(#132),#130);
#132=IFCSTYLEDREPRESENTATION(#7,$,$,(#133));
#133=IFCSTYLEDITEM($,(#134),$);
#134=IFCPRESENTATIONSTYLEASSIGNMENT((#135));
#135=IFCFILLAREASTYLE($,(#136));
#136=IFCCOLOURRGB($,%);)",
                                                                              ink));
        ASSERT_TRUE(layers.size() == 1 && layers[0]);
        EXPECT_TRUE(layers[0]->cutPatternId.isValid());
        EXPECT_EQ(layers[0]->color, color);
    }
}

// Many files colour a wall but not its materials. A material that the user already has keeps its colour.
TEST_F(Materials, HaveTheColourOfTheWall) {
    const std::string brick = "#123=IFCMATERIALLAYER(#130,0.2,$);#130=IFCMATERIAL('Brick');";
    const std::string red = R"(
#140=IFCSTYLEDITEM(#60,(#141),$);
#141=IFCPRESENTATIONSTYLEASSIGNMENT((#142));
#142=IFCSURFACESTYLE('Paint',.BOTH.,(#143));
#143=IFCSURFACESTYLERENDERING(#144,0.25,$,$,$,$,$,$,.FLAT.);
#144=IFCCOLOURRGB($,1.,0.,0.);)";
    const Material plainBrick{.name = "Brick"},
        redBrick{.name = "Brick", .color = packColor(255, 0, 0), .transparency = 0.25f};
    struct Case {
        const char* name;
        const Material* usersMaterial;
        std::string layer;
        const char* material;
        PackedColor color;
        float transparency;
    };
    const Case cases[] = {
        {"no colour", nullptr, brick, "Brick", packColor(255, 0, 0), 0.25f},
        {"one of its own", nullptr, brick + writeAppearance("#137") + "#137=IFCSURFACESTYLESHADING(#136);", "Brick",
         packColor(255, 0, 0), 0.25f},
        {"that of a cut", nullptr, brick + R"(
#131=IFCMATERIALDEFINITIONREPRESENTATION($,$,(#132),#130);
#132=IFCSTYLEDREPRESENTATION(#7,$,$,(#133));
#133=IFCSTYLEDITEM($,(#134),$);
#134=IFCPRESENTATIONSTYLEASSIGNMENT((#135));
#135=IFCFILLAREASTYLE($,(#136));
#136=IFCCOLOURRGB($,0.,0.,0.);)",
         "Brick", packColor(255, 0, 0), 0.25f},
        {"the user's own", &plainBrick, brick, "Brick 1", packColor(255, 0, 0), 0.25f},
        {"one like it", &redBrick, brick, "Brick", packColor(255, 0, 0), 0.25f},
        {"no material", nullptr, "#123=IFCMATERIALLAYER($,0.2,$);", "Paint", packColor(255, 0, 0), 0.25f},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document = createNewProject();
        MaterialTableInterface& materialTable = *document->getStyleSettingsForWrite()->getMaterialTableForWrite();
        const ElementId usersMaterial = c.usersMaterial ? materialTable.add(*c.usersMaterial) : ElementId();
        const std::vector<const Material*> layers = importWall("#123", c.layer + red);
        ASSERT_TRUE(layers.size() == 1 && layers[0]);
        EXPECT_EQ(layers[0]->name, c.material);
        EXPECT_EQ(layers[0]->color, c.color);
        EXPECT_EQ(layers[0]->transparency, c.transparency);
        EXPECT_TRUE(!c.usersMaterial || *materialTable.get(usersMaterial) == *c.usersMaterial);
        EXPECT_THAT(warnings(), ::testing::IsEmpty());
    }
}

// Three layers of green bricks and an air gap, in a wall that is painted red.
TEST_F(Materials, InsideAWallKeepTheirColour) {
    const std::vector<const Material*> layers = importWall("#123,#124,#125,#123", R"(
#123=IFCMATERIALLAYER(#130,0.05,$);
#124=IFCMATERIALLAYER(#130,0.05,$);
#125=IFCMATERIALLAYER(#127,0.05,$);
#130=IFCMATERIAL('Brick');
#127=IFCMATERIAL('Air');)" + writeAppearance("#137") + R"(
#137=IFCSURFACESTYLESHADING(#136);
#140=IFCSTYLEDITEM(#60,(#141),$);
#141=IFCPRESENTATIONSTYLEASSIGNMENT((#142));
#142=IFCSURFACESTYLE('Paint',.BOTH.,(#143));
#143=IFCSURFACESTYLESHADING(#144);
#144=IFCCOLOURRGB($,1.,0.,0.);)");
    std::vector<PackedColor> colors;
    for (const Material* material : layers) colors.push_back(material->color);
    const PackedColor green = packColor(128, 255, 0), red = packColor(255, 0, 0);
    EXPECT_THAT(colors, ::testing::ElementsAre(red, green, red, red));
}

// The whole wall has the green of its bricks, but that doesn't make its plaster green.
TEST_F(Materials, BehindTheFirstLayerKeepTheirColour) {
    const std::vector<const Material*> layers = importWall("#123,#124", R"(
#123=IFCMATERIALLAYER(#130,0.1,$);
#124=IFCMATERIALLAYER(#127,0.1,$);
#130=IFCMATERIAL('Brick');
#127=IFCMATERIAL('Plaster');)" + writeAppearance("#137") + R"(
#137=IFCSURFACESTYLESHADING(#136);
#140=IFCSTYLEDITEM(#60,(#135),$);)");
    ASSERT_EQ(layers.size(), 2u);
    EXPECT_EQ(layers[0]->color, packColor(128, 255, 0));
    EXPECT_EQ(layers[1]->color, Material().color);
}

// The import asks for bricks with and without a colour, in either order.
TEST_F(Materials, StaySeparateIfOnlyOneIsColoured) {
    const MaterialAppearance plain{.isColoured = false}, red{.color = packColor(255, 0, 0), .isColoured = true};
    for (const auto& [first, second] : {std::pair{plain, red}, {red, plain}}) {
        document = createNewProject();
        begin(building("$"));
        const ElementId firstBrick = findOrAddMaterial("Brick", first, session()),
                        secondBrick = findOrAddMaterial("Brick", second, session());
        EXPECT_NE(firstBrick, secondBrick);
        for (const auto& [id, appearance] : {std::pair{firstBrick, first}, {secondBrick, second}})
            EXPECT_EQ(isColoured(*document->getElementAs<MaterialElem>(id)), appearance.color.has_value());
    }
}

// Bricks without a colour get the user's material. Red bricks get a new one, and the user's keeps its colour.
TEST_F(Materials, OfTheUserAreKeptOnRequest) {
    document = createNewProject();
    const ElementId usersMaterial =
        document->getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Brick"});
    begin(building("$"));
    EXPECT_EQ(findOrAddMaterial("Brick", {}, session(), UsersMaterialPolicy::Keep), usersMaterial);
    EXPECT_NE(findOrAddMaterial("Brick", {.color = packColor(255, 0, 0)}, session(), UsersMaterialPolicy::Keep),
              usersMaterial);
    EXPECT_EQ(document->getStyleSettings()->getMaterialTable()->get(usersMaterial)->color, Material().color);
}

// If the file gives bricks an appearance, the user's own material turns green, and the user is warned.
TEST_F(Materials, OfTheUserTakeTheAppearanceOfTheFile) {
    const std::string brick = "#123=IFCMATERIALLAYER(#130,0.2,$);#130=IFCMATERIAL('Brick');";
    for (const bool hasAppearance : {false, true}) {
        document = createNewProject();
        document->getStyleSettingsForWrite()->getMaterialTableForWrite()->add(
            {.name = "Brick", .color = packColor(200, 90, 60), .shininess = 7});
        const std::vector<const Material*> layers = importWall(
            "#123", brick + (hasAppearance ? writeAppearance("#137") + "#137=IFCSURFACESTYLESHADING(#136);" : ""));
        ASSERT_TRUE(layers.size() == 1 && layers[0]);
        EXPECT_EQ(layers[0]->color, hasAppearance ? packColor(128, 255, 0) : packColor(200, 90, 60));
        EXPECT_EQ(layers[0]->shininess, 7);
        EXPECT_EQ(warnings().size(), hasAppearance);
    }
}

}    // namespace
