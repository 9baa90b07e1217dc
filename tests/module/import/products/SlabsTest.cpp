// Imports slabs, which become floors, roofs or components of the host.
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/Slabs.h"
#include "tests/module/import/products/FacetedPrism.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using Slabs = ProductFile;

constexpr const char* kLayers = R"(
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),#121);
#121=IFCMATERIALLAYERSETUSAGE(#122,.AXIS3.,.POSITIVE.,0.);
#122=IFCMATERIALLAYERSET((#123),$);
#123=IFCMATERIALLAYER($,2.5,$);)";

// The slab is a block above or below its origin, or slopes by 3 in 4.
TEST_F(Slabs, KeepTheirPositionAndShape) {
    const std::string down = "#130=IFCEXTRUDEDAREASOLID(#62,#4,#131,2.5);#131=IFCDIRECTION((0.,0.,-1.));";
    const std::string obliqueEdges = R"(
#130=IFCEXTRUDEDAREASOLID(#62,#132,#6,0.5);
#132=IFCAXIS2PLACEMENT3D(#5,#133,#134);
#133=IFCDIRECTION((-0.6,0.,0.8));
#134=IFCDIRECTION((0.8,0.,0.6));)";
    const std::string uprightEdges = R"(
#130=IFCEXTRUDEDAREASOLID(#62,#132,#131,0.5);
#131=IFCDIRECTION((0.6,0.,0.8));
#132=IFCAXIS2PLACEMENT3D(#5,#133,#134);
#133=IFCDIRECTION((-0.6,0.,0.8));
#134=IFCDIRECTION((0.8,0.,0.6));)";
    const std::string layersOfType = R"(
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#121),#122);
#121=IFCSLABTYPE('t',$,'Thick',$,$,$,$,$,$,.FLOOR.);
#124=IFCRELDEFINESBYTYPE('d',$,$,$,(#100),#121);
#122=IFCMATERIALLAYERSET((#123),$);
#123=IFCMATERIALLAYER($,2.5,$);)";
    const std::string faces = writeBlockOfFaces(1000);
    const std::string red = R"(
#500=IFCSTYLEDITEM(#1012,(#501),$);
#501=IFCPRESENTATIONSTYLEASSIGNMENT((#502));
#502=IFCSURFACESTYLE('Red',.BOTH.,(#503));
#503=IFCSURFACESTYLESHADING(#504);
#504=IFCCOLOURRGB($,1.,0.,0.);)";
    const std::string slopingFaces =
        writePrismOfFaces(1000, {{0, 0, 0}, {4, 0, 3}, {4, 0.2, 3}, {0, 0.2, 0}}, {0, 0, 0.5});
    // clang-format off
    enum Kind { IsFloor, IsRoof, IsFamily };
    struct Case { const char* name; std::string type, extraEntities, solid; Kind kind; double volume; XYZ min, max; };
    const Case cases[] = {
        {"floor",              "FLOOR",   kLayers,                "#60",   IsFloor,  2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"faces",              "FLOOR",   kLayers + faces,        "#1000", IsFloor,  2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"one red face",       "FLOOR",   kLayers + faces + red,  "#1000", IsFamily, 2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"sloping faces",      "ROOF",    kLayers + slopingFaces, "#1000", IsRoof,   0.4,  {10, 0, 4},   {14, 0.2, 7.5}},
        {"layers of its type", "FLOOR",   layersOfType,           "#60",   IsFloor,  2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"hanging floor",      "FLOOR",   kLayers + down,         "#130",  IsFloor,  2,    {10, 0, 1.5}, {14, 0.2, 4}},
        {"roof",               "ROOF",    kLayers,                "#60",   IsRoof,   2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"hanging roof",       "ROOF",    kLayers + down,         "#130",  IsRoof,   2,    {10, 0, 1.5}, {14, 0.2, 4}},
        {"upright edges",      "ROOF",    kLayers + uprightEdges, "#130",  IsRoof,   0.32, {10, 0, 4},   {13.2, 0.2, 6.9}},
        {"oblique edges",      "ROOF",    kLayers + obliqueEdges, "#130",  IsFamily, 0.4,  {9.7, 0, 4},  {13.2, 0.2, 6.8}},
        {"landing",            "LANDING", kLayers,                "#60",   IsFamily, 2,    {10, 0, 4},   {14, 0.2, 6.5}},
        {"without layers",     "FLOOR",   "",                     "#60",   IsFamily, 2,    {10, 0, 4},   {14, 0.2, 6.5}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        importProducts("#100=IFCSLAB('slab',$,'Slab',$,'Thick',#50,#101,$,." + c.type + ".);" + body(101, c.solid) +
                           c.extraEntities,
                       "#100");
        const Element* slab = find("slab");
        ASSERT_TRUE(slab);
        EXPECT_EQ(dynamic_cast<const Floor*>(slab)      ? IsFloor
                  : dynamic_cast<const RoofBase*>(slab) ? IsRoof
                                                        : IsFamily,
                  c.kind);
        const Measured found = measure(*slab);
        EXPECT_NEAR(found.volume, c.volume, 1e-6);
        EXPECT_THAT(found.box.min, Near(c.min));
        EXPECT_THAT(found.box.max, Near(c.max));
    }
}

// The slab lies 4 m up. Its first layer is 0.5 m thick and the second 2 m. They start at the given offset and run
// through the body, even if the file gives the opposite direction.
TEST_F(Slabs, StackTheirLayersFromTheGivenOffset) {
    for (const auto& [usage, topLayerThickness] :
         {std::pair(".POSITIVE.,0.", 2.), {".NEGATIVE.,0.", 2.}, {".POSITIVE.,2.5", 0.5}}) {
        SCOPED_TRACE(usage);
        document.reset();
        importProducts("#100=IFCSLAB('slab',$,$,$,$,#50,#101,$,.FLOOR.);" + body(101, "#60") + R"(
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),#121);
#122=IFCMATERIALLAYERSET((#123,#124),$);
#123=IFCMATERIALLAYER($,0.5,$);
#124=IFCMATERIALLAYER($,2.,$);
#121=IFCMATERIALLAYERSETUSAGE(#122,.AXIS3.,)" +
                           usage + ");",
                       "#100");
        const auto* slab = dynamic_cast<const Floor*>(find("slab"));
        ASSERT_TRUE(slab);
        EXPECT_NEAR(slab->getHostObjAttr()->getCompoundStructure().getLayerWidth(0) * kFoot, topLayerThickness, 1e-9);
    }
}

// The roof provides the layers and the type name of its slabs.
TEST_F(Slabs, OfARoofBecomeRoofs) {
    importProducts(R"(
#90=IFCROOF('roof',$,'Roof',$,'Tiles',#50,$,$,.GABLE_ROOF.);
#91=IFCRELAGGREGATES('r5',$,$,$,#90,(#100,#110));
#100=IFCSLAB('left',$,$,$,$,#50,#101,$,.ROOF.);
#110=IFCSLAB('right',$,$,$,$,#50,#111,$,.ROOF.);)" +
                       body(101, "#60") + body(111, "#60") + R"(
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#90),#121);
#121=IFCMATERIALLAYERSETUSAGE(#122,.AXIS3.,.POSITIVE.,0.);
#122=IFCMATERIALLAYERSET((#123),$);
#123=IFCMATERIALLAYER($,2.5,$);)",
                   "#90");
    for (const char* name : {"left", "right"}) {
        const auto* slab = dynamic_cast<const RoofBase*>(find(name));
        ASSERT_TRUE(slab) << name;
        EXPECT_EQ(slab->getHostObjAttr()->getName(), "Tiles");
    }
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
}

}    // namespace
