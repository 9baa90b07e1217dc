// Doors and windows of a file, in hosts of 4 x 0.2 x 2.5 m and in a wall that is only 0.1 m thick. Their usual shape
// measures 1 x 0.1 x 2 m.
#include "IFCKeptParameters.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/HostObj.h"
#include "host/elements/sketch/Sketch.h"
#include "module/common/ElementParameters.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

constexpr const char* kHosts = R"(
#250=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#200,#210,#220,#230),#251);
#251=IFCMATERIALLAYERSETUSAGE(#252,.AXIS2.,.POSITIVE.,0.);
#252=IFCMATERIALLAYERSET((#253),$);
#253=IFCMATERIALLAYER($,0.2,$);
#260=IFCEXTRUDEDAREASOLID(#261,#4,#6,2.5);
#261=IFCRECTANGLEPROFILEDEF(.AREA.,$,#262,4.,0.1);
#262=IFCAXIS2PLACEMENT2D(#263,$);
#263=IFCCARTESIANPOINT((2.,0.05));
#200=IFCWALL('wall',$,$,$,$,#50,#201,$);
#210=IFCWALL('like it',$,$,$,$,#50,#211,$);
#220=IFCWALL('thin',$,$,$,$,#50,#221,$);
#230=IFCSLAB('roof',$,$,$,$,#50,#231,$,.ROOF.);
#240=IFCBUILDINGELEMENTPROXY('proxy',$,$,$,$,#50,#241,$,$);)";

constexpr const char* kStyles = R"(
#600=IFCDOORSTYLE('left',$,'S',$,$,$,$,$,.SINGLE_SWING_LEFT.,.WOOD.,.F.,.F.);
#601=IFCDOORSTYLE('right',$,'S',$,$,$,$,$,.SINGLE_SWING_RIGHT.,.WOOD.,.F.,.F.);
#602=IFCDOORSTYLE('as left',$,'T',$,$,$,$,$,.SINGLE_SWING_LEFT.,.WOOD.,.F.,.F.);
#603=IFCDOORSTYLE('measures',$,'U',$,$,$,$,$,.SINGLE_SWING_LEFT.,.WOOD.,.T.,.F.);
#604=IFCDOORSTYLE('depth',$,'V',$,$,(#605),$,$,.SINGLE_SWING_LEFT.,.WOOD.,.T.,.F.);
#605=IFCDOORPANELPROPERTIES('p',$,$,$,0.04,.SWINGING.,1.,.MIDDLE.,$);
#607=IFCDOORSTYLE('of one door',$,'S',$,$,$,$,$,.SINGLE_SWING_LEFT.,.WOOD.,.F.,.F.);
#606=IFCWINDOWSTYLE('left',$,'W',$,$,$,$,$,.WOOD.,.SINGLE_PANEL.,.F.,.F.);)";

// One shape in two maps, and blocks without a map. #640 cuts off the upper half of an opening; #650 extends it to the
// left.
constexpr const char* kShapes = R"(
#610=IFCREPRESENTATIONMAP(#4,#611);
#611=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#630));
#620=IFCREPRESENTATIONMAP(#4,#621);
#621=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#630));
#630=IFCEXTRUDEDAREASOLID(#631,#4,#6,2.);
#631=IFCRECTANGLEPROFILEDEF(.AREA.,$,#632,1.,0.1);
#632=IFCAXIS2PLACEMENT2D(#633,$);
#633=IFCCARTESIANPOINT((0.5,0.05));
#640=IFCHALFSPACESOLID(#641,.F.);
#641=IFCPLANE(#642);
#642=IFCAXIS2PLACEMENT3D(#643,$,$);
#643=IFCCARTESIANPOINT((0.,0.,1.));
#650=IFCEXTRUDEDAREASOLID(#651,#4,#6,1.);
#651=IFCRECTANGLEPROFILEDEF(.AREA.,$,#652,0.5,0.6);
#652=IFCAXIS2PLACEMENT2D(#653,$);
#653=IFCCARTESIANPOINT((-0.25,0.3));
#664=IFCBLOCK(#4,1.,0.1,2.);
#665=IFCBLOCK(#4,1.,0.1,2.);
#666=IFCBLOCK(#4,1.,0.1,1.9);
#660=IFCPOLYLINE((#5,#661));
#661=IFCCARTESIANPOINT((1.,0.,0.));
#670=IFCPRESENTATIONSTYLEASSIGNMENT((#671));
#671=IFCSURFACESTYLE('Red',.BOTH.,(#672));
#672=IFCSURFACESTYLESHADING(#673);
#673=IFCCOLOURRGB($,1.,0.,0.);)";

// The opening of a door, but extruded through the wall instead of upwards: #700 from the front, #710 from the back.
constexpr const char* kOpeningsThroughTheWall = R"(
#700=IFCEXTRUDEDAREASOLID(#701,#704,#6,0.6);
#701=IFCRECTANGLEPROFILEDEF(.AREA.,$,#702,1.,2.);
#702=IFCAXIS2PLACEMENT2D(#703,$);
#703=IFCCARTESIANPOINT((0.5,-1.));
#704=IFCAXIS2PLACEMENT3D(#5,#705,#706);
#705=IFCDIRECTION((0.,1.,0.));
#706=IFCDIRECTION((1.,0.,0.));
#710=IFCEXTRUDEDAREASOLID(#711,#714,#6,0.6);
#711=IFCRECTANGLEPROFILEDEF(.AREA.,$,#712,1.,2.);
#712=IFCAXIS2PLACEMENT2D(#713,$);
#713=IFCCARTESIANPOINT((0.5,1.));
#714=IFCAXIS2PLACEMENT3D(#715,#716,#706);
#715=IFCCARTESIANPOINT((0.,0.6,0.));
#716=IFCDIRECTION((0.,-1.,0.));)";

// A second opening for the door, in another wall in the same place.
constexpr const char* kSecondOpening = R"(
@34=IFCOPENINGELEMENT('second',$,$,$,$,@21,@24,$);
@35=IFCRELVOIDSELEMENT('v',$,$,$,#210,@34);
@36=IFCRELFILLSELEMENT('f',$,$,$,@34,@0);)";
// A second opening for the door, beside the first. No file should have one, but it cuts the wall.
constexpr const char* kOpeningBeside = R"(
@34=IFCOPENINGELEMENT('beside',$,$,$,$,@37,@24,$);
@35=IFCRELVOIDSELEMENT('v',$,$,$,#200,@34);
@36=IFCRELFILLSELEMENT('f',$,$,$,@34,@0);
@37=IFCLOCALPLACEMENT(@21,@38);
@38=IFCAXIS2PLACEMENT3D(@39,$,$);
@39=IFCCARTESIANPOINT((1.5,0.,0.));)";

struct DoorOrWindow {
    int host = 200;
    double openingStart = 1;                // where its opening begins, along the wall
    const char* position = "0.,0.25,0.";    // in its opening, which begins 0.2 m in front of the wall
    double openingWidth = 1;
    const char* opening = "@26";    // the bodies of the opening
    const char* body = "@14";       // the shape of the door or window; empty for none
    const char* map = "#610";
    const char* transformation = "$,$,#5,1.,$,1.,1.";
    const char* style = "#600";
    const char* plan = "";
    const char* extraEntities = "";
    const char* kind = "IFCDOOR";
};

// Writes a door or window with its opening. "@14" stands for the number `first + 14`.
std::string write(int first, const std::string& guid, const DoorOrWindow& door) {
    const std::string width = std::to_string(door.openingWidth), middle = std::to_string(door.openingWidth / 2);
    std::string text = fillIn(R"(
@0=%('%',$,'A door',$,'A kind',@10,@12,$,2.,1.);
@10=IFCLOCALPLACEMENT(@21,@16);
@16=IFCAXIS2PLACEMENT3D(@17,$,$);
@17=IFCCARTESIANPOINT((%));
@20=IFCOPENINGELEMENT('opening',$,$,$,$,@21,@24,$);
@21=IFCLOCALPLACEMENT(#50,@22);
@22=IFCAXIS2PLACEMENT3D(@23,$,$);
@23=IFCCARTESIANPOINT((%,-0.2,0.));
@24=IFCPRODUCTDEFINITIONSHAPE($,$,(@25));
@25=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(%));
@26=IFCEXTRUDEDAREASOLID(@27,#4,#6,2.);
@27=IFCRECTANGLEPROFILEDEF(.AREA.,$,@28,%,0.6);
@28=IFCAXIS2PLACEMENT2D(@29,$);
@29=IFCCARTESIANPOINT((%,0.3));
@30=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,@26,#640);
@31=IFCRELVOIDSELEMENT('v',$,$,$,#%,@20);
@32=IFCRELFILLSELEMENT('f',$,$,$,@20,@0);
@33=IFCRELDEFINESBYTYPE('t',$,$,$,(@0),%);
@14=IFCMAPPEDITEM(%,@15);
@15=IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM(%);)",
                              door.kind, guid, door.position, std::to_string(door.openingStart), door.opening, width,
                              middle, std::to_string(door.host), door.style, door.map, door.transformation) +
                       door.extraEntities;
    std::string representations;
    if (*door.body)
        text += "@13=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(" + std::string(door.body) + "));",
            representations = "@13";
    if (*door.plan)
        text += "@18=IFCSHAPEREPRESENTATION(#7,'Plan','Curve2D',(" + std::string(door.plan) + "));",
            representations += ",@18";
    text += representations.empty() ? "@12=IFCPRODUCTDEFINITIONSHAPE($,$,());"
                                    : "@12=IFCPRODUCTDEFINITIONSHAPE($,$,(" + representations + "));";
    return numberRecords(first, text);
}

class ImportedDoorsAndWindows : public ProductFile {
protected:
    // Imports a file that contains `beforeHosts`, the hosts, and `afterHosts`, in this order.
    void importDoorsAndWindows(const std::string& beforeHosts, const std::string& afterHosts,
                               const std::string& contained = "#300", const std::string& schema = "IFC2X3") {
        document.reset();
        importProducts(beforeHosts + kHosts + body(201, "#60") + body(211, "#60") + body(221, "#260") +
                           body(231, "#60") + body(241, "#60") + kStyles + kShapes + afterHosts,
                       "#200,#210,#220,#230,#240," + contained, schema);
    }
    // Omits warnings about types without products.
    std::vector<std::string> warnings() const {
        std::vector<std::string> texts = ProductFile::warnings();
        std::erase_if(texts, [](const std::string& text) { return text.find("without products") != text.npos; });
        return texts;
    }
    const FamilyInstance& findDoorOrWindow(const char* guid) const {
        return dynamic_cast<const FamilyInstance&>(*find(guid));
    }
    static const Family& getFamily(const FamilyInstance& instance) {
        return *instance.getComputedSymbol()->getSymbolFamily();
    }
};

// Writes #9000, a shape of so many faces that it becomes a mesh.
std::string writeShapeOfManyFaces() {
    std::string faces, text;
    for (int i = 0; i < 256; ++i) {
        const std::string from = std::to_string(i / 256.), to = std::to_string((i + 1) / 256.);
        const int face = 9010 + 10 * i;
        text += numberRecords(face, fillIn("@0=IFCFACE((@1));@1=IFCFACEOUTERBOUND(@2,.T.);@2=IFCPOLYLOOP((@3,@4,@5));"
                                           "@3=IFCCARTESIANPOINT((%,0.,0.));@4=IFCCARTESIANPOINT((%,0.1,0.));"
                                           "@5=IFCCARTESIANPOINT((%,0.,2.));",
                                           from, to, from));
        faces += (faces.empty() ? "#" : ",#") + std::to_string(face);
    }
    return text + "#9000=IFCFACEBASEDSURFACEMODEL((#9001));#9001=IFCCONNECTEDFACESET((" + faces + "));";
}

TEST_F(ImportedDoorsAndWindows, KeepTheirPositionAndCutTheirHost) {
    const std::string faces = writeShapeOfManyFaces();
    const DoorOrWindow meshDoor{.body = "#9000", .extraEntities = faces.c_str()},
        meshDoorBesideOpening{.position = "1.5,0.25,0.", .body = "#9000", .extraEntities = faces.c_str()};
    // clang-format off
    struct Case { const char* name; DoorOrWindow door; const char* host; double remainingVolume; XYZ min; double width = 1; bool hasWarning = false; };
    const Case cases[] = {
        {"in a wall",                     {},                                       "wall",  1.6, {11, 0.05, 4}},
        {"stretched",                     {.transformation = "$,$,#5,1.5,$,1.,1."}, "wall",  1.6, {11, 0.05, 4}, 1.5},
        {"in a wider opening",            {.openingWidth = 1.5},                    "wall",  1.4, {11, 0.05, 4}},
        {"beside its opening",            {.position = "1.5,0.25,0."},              "wall",  1.6, {12.5, 0.05, 4}, 1, true},
        {"in an opening of two bodies",   {.opening = "@26,#650"},                  "wall",  1.5, {11, 0.05, 4}},
        {"higher than its opening",       {.opening = "@30"},                       "wall",  1.8, {11, 0.05, 4}},
        {"in an opening beside its wall", {.openingStart = 5},                      "wall",  2,   {15, 0.05, 4}, 1, true},
        {"in a roof",                     {.host = 230},                            "roof",  1.6, {11, 0.05, 4}},
        {"in anything else",              {.host = 240},                            "proxy", 1.6, {11, 0.05, 4}},
        {"through two walls",             {.extraEntities = kSecondOpening},        "wall",  1.6, {11, 0.05, 4}},
        {"in two openings of its wall",   {.extraEntities = kOpeningBeside},        "wall",  1.2, {11, 0.05, 4}},
        {"with a body of its own",        {.body = "#630"},                         "wall",  1.6, {11, 0.05, 4}},
        {"with more than a shape",        {.body = "@14,#630"},                     "wall",  1.6, {11, 0.05, 4}},
        {"of many faces",                 meshDoor,                                 "wall",  1.6, {11, 0.05, 4}},
        {"of such, beside its opening",   meshDoorBesideOpening,                    "wall",  1.6, {12.5, 0.05, 4}, 1, true},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importDoorsAndWindows("", write(300, "door", c.door));
        const Element* const host = find(c.host);
        ASSERT_TRUE(host && find("door"));
        const FamilyInstance& door = findDoorOrWindow("door");
        EXPECT_EQ(door.getHostId(), host->getId());
        EXPECT_FALSE(getFamily(door).isInPlace());
        EXPECT_NEAR(measure(*host).volume, c.remainingVolume, 1e-6);
        const BBox box = measure(door).box;
        EXPECT_THAT(box.min, Near(c.min));
        EXPECT_THAT(box.max, Near(c.min + XYZ(c.width, 0.1, 2)));
        EXPECT_EQ(door.getName(), "A door");
        EXPECT_EQ(door.getCategoryId(), OST_Doors);
        EXPECT_THAT(warnings(), ::testing::SizeIs(c.hasWarning));
    }
}

// Schemas before IFC2x3 have no inverse attribute that leads from a placement to its product.
TEST_F(ImportedDoorsAndWindows, FillTheirOpeningsInOlderFiles) {
    importDoorsAndWindows("", write(300, "door", {}), "#300", "IFC2X2_FINAL");
    EXPECT_EQ(findDoorOrWindow("door").getHostId(), find("wall")->getId());
    EXPECT_THAT(warnings(), ::testing::Not(::testing::Contains(::testing::HasSubstr("outside the opening"))));
}

// The windows share a family, but only one of them is in its opening. Either may be imported first.
TEST_F(ImportedDoorsAndWindows, WarnOnlyIfBesideTheirOwnOpening) {
    const DoorOrWindow inOpening{.openingStart = 2.5, .style = "#606", .kind = "IFCWINDOW"},
        besideOpening{.position = "0.,1.5,0.", .style = "#606", .kind = "IFCWINDOW"};
    for (const int number : {300, 400}) {
        importDoorsAndWindows(
            "", write(number, "beside", besideOpening) + write(700 - number, "in its opening", inOpening), "#300,#400");
        EXPECT_EQ(&getFamily(findDoorOrWindow("beside")), &getFamily(findDoorOrWindow("in its opening")));
        EXPECT_THAT(warnings(), ::testing::ElementsAre(::testing::HasSubstr("#" + std::to_string(number) + " lies")));
    }
}

// The relation with the lowest GlobalId counts, whatever the order of the relations in the file.
TEST_F(ImportedDoorsAndWindows, AlwaysFillTheSameOfSeveralOpenings) {
    std::string openingBeside = kOpeningBeside;
    openingBeside.replace(openingBeside.find("('f'"), 4, "('e'");
    importDoorsAndWindows("", write(300, "door", {.extraEntities = openingBeside.c_str()}));
    EXPECT_EQ(getStringParameterByName(&findDoorOrWindow("door"), nullptr, IFCKept::OpeningGUID), "beside");
}

// The file's opening must not cut the wall as well, or its hole would stay behind when the door moves.
TEST_F(ImportedDoorsAndWindows, TakeTheirOpeningsAlongWhenMoved) {
    importDoorsAndWindows("", write(300, "door", {}));
    document->getElementAs<FamilyInstance>(findDoorOrWindow("door").getId())->move({1 / 0.3048, 0, 0});
    EXPECT_NEAR(measure(*find("wall")).volume, 1.6, 1e-6);
}

// Compares `other` with `door`, which is a plain one by default and precedes its wall in the file.
TEST_F(ImportedDoorsAndWindows, ShareAFamilyIfShapeAndOpeningAreEqual) {
    struct Case {
        const char* name;
        DoorOrWindow other;
        bool isShared;
        DoorOrWindow door = {};
    };
    const Case cases[] = {
        {"farther on", {.openingStart = 2.5}, true},
        {"in a wall like it", {.host = 210}, true},
        {"of a style like it", {.openingStart = 2.5, .style = "#607"}, true},
        {"of a style with another name", {.openingStart = 2.5, .style = "#602"}, false},
        {"shown turned round, so that it opens to the other side",
         {.openingStart = 2.5,
          .position = "1.,0.35,0.",
          .transformation = "@34,$,#5,1.,$,1.,1.",
          .extraEntities = "@34=IFCDIRECTION((-1.,0.,0.));"},
         false},
        {"that opens otherwise", {.openingStart = 2.5, .style = "#601"}, false},
        {"in a thinner wall", {.host = 220}, false},
        {"a window in such a wall",
         {.host = 220, .style = "#606", .kind = "IFCWINDOW"},
         true,
         {.style = "#606", .kind = "IFCWINDOW"}},
        {"a window deep in such a wall",
         {.host = 210, .position = "0.,0.5,0.", .style = "#606", .kind = "IFCWINDOW"},
         true,
         {.style = "#606", .kind = "IFCWINDOW"}},
        {"in a wider opening", {.openingStart = 2.5, .openingWidth = 1.1}, false},
        {"farther in its opening", {.openingStart = 2.5, .position = "0.,0.3,0."}, false},
        {"in a lower opening", {.openingStart = 2.5, .opening = "@30"}, false},
        {"that is longer", {.openingStart = 2.5, .transformation = "$,$,#5,1.1,$,1.,1."}, false},
        {"of another shape", {.openingStart = 2.5, .map = "#620"}, false},
        {"of another colour", {.openingStart = 2.5, .extraEntities = "@34=IFCSTYLEDITEM(@14,(#670),$);"}, false},
        {"of another material",
         {.openingStart = 2.5,
          .extraEntities = "@34=IFCRELASSOCIATESMATERIAL('m',$,$,$,(@0),@35);@35=IFCMATERIAL('Oak');"},
         false},
        {"that is drawn", {.openingStart = 2.5, .plan = "#660"}, false},
        {"with a body of its own", {.openingStart = 2.5, .body = "#630"}, false},
        {"each with such a body", {.openingStart = 2.5, .body = "#630"}, true, {.body = "#630"}},
        {"each with a body", {.openingStart = 2.5, .body = "#61"}, false, {.body = "#630"}},
        {"each with such a block", {.openingStart = 2.5, .body = "#665"}, true, {.body = "#664"}},
        {"each with a block", {.openingStart = 2.5, .body = "#666"}, false, {.body = "#664"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importDoorsAndWindows(write(300, "door", c.door), write(400, "other", c.other), "#300,#400");
        const FamilyInstance &door = findDoorOrWindow("door"), &other = findDoorOrWindow("other");
        EXPECT_EQ(&getFamily(door) == &getFamily(other), c.isShared);
        EXPECT_GT(other.getTrf().y.y, 0) << "the door opens to the side that its placement faces";
        EXPECT_NEAR(measure(*find("like it")).volume, c.other.host == 210 ? 1.6 : 2, 1e-6)
            << "openings go right through, however deep they are in the family";
        // Types keep the GlobalId of their style, so that the next export writes a shared style only once.
        EXPECT_EQ(door.getComputedSymbol()->getParameterValue(IFC_TYPE_GUID), StringParameterValue("left"));
        EXPECT_EQ(other.getComputedSymbol()->getParameterValue(IFC_TYPE_GUID) == StringParameterValue("left"),
                  c.isShared || c.other.style == DoorOrWindow().style);
    }
}

TEST_F(ImportedDoorsAndWindows, UseTheLevelOfTheirWallIfTheyHaveNoStorey) {
    importDoorsAndWindows("", write(300, "door", {}) + "#900=IFCRELCONTAINEDINSPATIALSTRUCTURE('r5',$,$,$,(#300),#20);",
                          "#240");
    ASSERT_TRUE(find("wall")->getAssocLevelId().isValid());
    EXPECT_EQ(findDoorOrWindow("door").getAssocLevelId(), find("wall")->getAssocLevelId());
}

TEST_F(ImportedDoorsAndWindows, AreBuiltFromPropertiesWithoutAShape) {
    const std::string lining = "#681=IFCWINDOWLININGPROPERTIES('l',$,$,$,0.05,0.07,$,$,$,$,$,$,$);",
                      thickLining = "#681=IFCWINDOWLININGPROPERTIES('l',$,$,$,0.05,0.5,$,$,$,$,$,$,$);",
                      sash = "#682=IFCWINDOWPANELPROPERTIES('p',$,$,$,.FIXEDCASEMENT.,.MIDDLE.,0.03,0.04,$);";
    // The frame is 0.07 m wide. Without a sash, the glass is as deep as the opening.
    const double frameVolume = (1 * 2 - 0.86 * 1.86) * 0.05, volumeWithSash = frameVolume + 0.86 * 1.86 * 0.03,
                 volumeWithoutSash = frameVolume + 0.86 * 1.86 * 0.6;
    // clang-format off
    struct Case { const char* name; std::string properties; const char* opening; double volume, front, back; };
    const Case cases[] = {
        {"a window",              lining + sash,      "#700", volumeWithSash,    0.05, 0.1},
        {"from the other side",   lining + sash,      "#710", volumeWithSash,    0.05, 0.1},
        {"from the floor",        lining + sash,      "@26",  volumeWithSash,    0.05, 0.1},
        {"without a sash",        lining,             "#710", volumeWithoutSash, -0.2, 0.4},
        {"with too wide a frame", thickLining + sash, "#700", 0,                 0,    0},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importDoorsAndWindows(
            "", write(300, "window", {.opening = c.opening, .body = "", .style = "#680", .kind = "IFCWINDOW"}) +
                    kOpeningsThroughTheWall + c.properties +
                    "#680=IFCWINDOWSTYLE('style',$,'S',$,$,(#681,#682),$,$,.WOOD.,.SINGLE_PANEL.,.T.,.F.);");
        ASSERT_TRUE(find("window") && find("wall"));
        const FamilyInstance& window = findDoorOrWindow("window");
        EXPECT_EQ(window.getHostId(), find("wall")->getId());
        EXPECT_NEAR(measure(*find("wall")).volume, 1.6, 1e-6);
        if (c.volume == 0) continue;
        const Measured found = measure(window);
        EXPECT_NEAR(found.volume, c.volume, 1e-6);
        EXPECT_THAT(found.box.min, Near(XYZ(11, c.front, 4)));
        EXPECT_THAT(found.box.max, Near(XYZ(12, c.back, 6)));
    }
}

// The symbol in the file may be invisible from above.
TEST_F(ImportedDoorsAndWindows, GetTheDefaultSymbolIfTheirsIsInvisible) {
    const auto countLines = [&](const DoorOrWindow& door) {
        importDoorsAndWindows(
            "", write(300, "door", door) + "#690=IFCPOLYLINE((#5,#691));#691=IFCCARTESIANPOINT((0.,0.,2.));");
        const std::vector<ElementId>& contents = getFamily(findDoorOrWindow("door")).getContents();
        return std::ranges::count_if(contents,
                                     [&](ElementId id) { return document->getElementAs<CurveElem>(id) != nullptr; });
    };
    const auto numDefaultLines = countLines({});
    EXPECT_EQ(countLines({.plan = "#660"}), 1);
    EXPECT_GT(numDefaultLines, 1);
    EXPECT_EQ(countLines({.plan = "#690"}), numDefaultLines);
}

TEST_F(ImportedDoorsAndWindows, FillTheirOpeningsWithoutAReadableBody) {
    const std::string broken = R"(
#690=IFCREPRESENTATIONMAP(#4,#691);
#691=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#692));
#692=IFCEXTRUDEDAREASOLID(#631,#4,#6,0.);)";
    struct Case {
        const char* name;
        DoorOrWindow door;
        int warnings = 0;
    };
    const Case cases[] = {
        {"of which only the depth is known", {.body = "", .style = "#604"}},
        {"of which nothing is known", {.body = ""}},
        {"that is too thin", {.map = "#690"}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importDoorsAndWindows("", write(300, "door", c.door) + broken);
        ASSERT_TRUE(find("door") && find("wall"));
        const FamilyInstance& door = findDoorOrWindow("door");
        EXPECT_EQ(door.getHostId(), find("wall")->getId());
        EXPECT_EQ(door.getName(), "A door");
        EXPECT_NEAR(measure(*find("wall")).volume, 1.6, 1e-6);
        EXPECT_THAT(warnings(), ::testing::SizeIs(c.warnings));
        EXPECT_EQ(door.getGRep()->getVolume(), 0);
    }
}

}    // namespace
