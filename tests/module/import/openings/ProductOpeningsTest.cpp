// Imports openings, and walls that are clipped by planes.
#include "IFCKeptParameters.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/shells/Openings.h"
#include "host/geometry/solids/CutBudget.h"
#include "module/common/ElementParameters.h"
#include "tests/StepText.h"
#include "tests/module/import/products/FacetedPrism.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

// Fixture whose tests write a host and its openings as text of a STEP file, import it, and compare
// the measured volume and the collected warnings with numbers worked out by hand. Host and opening
// are found again by the GUIDs in that text, mostly 'host' and 'hole'. The solid #60 is 4 m long,
// 0.2 m thick and 2.5 m high, so an uncut host with this body measures 2 m³, and its wall face 10
// m².
class Openings : public ProductFile {
protected:
    // Returns the opening, or null if there is none. In a component, it is a void in the family.
    const Element* findHole() const {
        if (const Element* const hole = find("hole")) return hole;
        // The fallback goes from the placed instance over its computed symbol to the family, and
        // compares the GUID parameter of the elements in there. The cast gives null for a wall or
        // slab, and also if there is no host, so the result is null in these cases.
        const auto* const product = dynamic_cast<const FamilyInstance*>(find("host"));
        if (product)
            for (const ElementId id : product->getComputedSymbol()->getSymbolFamily()->getContents())
                if (document->getElement(id)->getParameterValue(IFC_GUID) == StringParameterValue("hole"))
                    return document->getElement(id);
        return nullptr;
    }
    // Imports the product #100, whose body #102 must be in `extraEntities`.
    void importHost(const std::string& host, const std::string& extraEntities) {
        // Tests call this once for each case, and their cases reuse the same GUIDs and entity
        // numbers, so the document of the previous case has to go first.
        document.reset();
        // `host` must define #100 with the shape #101. The numbers #101, #110 to #113, #120 and
        // #121 are taken by the text below, so neither argument may define them again. The axis is
        // as long as the solid #60, 4 m along x.
        importProducts(host + R"(
#101=IFCPRODUCTDEFINITIONSHAPE($,$,(#110,#102));
#110=IFCSHAPEREPRESENTATION(#7,'Axis','Curve2D',(#111));
#111=IFCPOLYLINE((#112,#113));
#112=IFCCARTESIANPOINT((0.,0.));
#113=IFCCARTESIANPOINT((4.,0.));
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),#121);
#121=IFCMATERIAL('Stone');)" +
                           extraEntities,
                       "#100");
    }
    static constexpr const char* kWall = "#100=IFCWALLSTANDARDCASE('host',$,$,$,$,#50,#101,$);";
    // Separate from `kWall`, because tests with another shape leave it out and define #102
    // themselves.
    static constexpr const char* kBody = "#102=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));";
};

// Combines hosts, positions, profiles and depths, and checks three things for each: how much is
// left of the host, which class of element the opening becomes, and whether the user is warned.
TEST_F(Openings, AreCutFromTheirHost) {
    // The layer is as thick as the solid #60 is high, 2.5 m, and is stacked along the third axis.
    // A shaft therefore has to pass 2.5 m of material.
    const std::string slab = R"(
#100=IFCSLAB('host',$,$,$,$,#50,#101,$,.FLOOR.);
#125=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),#126);
#126=IFCMATERIALLAYERSETUSAGE(#127,.AXIS3.,.POSITIVE.,0.);
#127=IFCMATERIALLAYERSET((#128),$);
#128=IFCMATERIALLAYER($,2.5,$);)";
    const std::string proxy = "#100=IFCBUILDINGELEMENTPROXY('host',$,$,$,$,#50,#101,$,$);";
    // Turns the host by 45° within #50, while the opening is still placed in #50 itself. The
    // position `slanting` fits this wall: (1.5, 1.35) is 2.85 / √2 = 2.02 m along it and -0.15 /
    // √2 = -0.11 m across it, so a depth of 0.4 m reaches from just before the wall to 0.29 m,
    // beyond its 0.2 m.
    const std::string diagonal = R"(
#100=IFCWALLSTANDARDCASE('host',$,$,$,$,#300,#101,$);
#300=IFCLOCALPLACEMENT(#50,#301);
#301=IFCAXIS2PLACEMENT3D(#302,#6,#303);
#302=IFCCARTESIANPOINT((0.,0.,0.));
#303=IFCDIRECTION((1.,1.,0.));)";
    // Positions of the opening's profile. `inFront` is 0.1 m in front of the wall, and `farInFront` nearly 20 m.
    const std::string inFront = R"(
#210=IFCAXIS2PLACEMENT3D(#211,#212,#213);
#211=IFCCARTESIANPOINT((2.,-0.1,1.));
#212=IFCDIRECTION((0.,1.,0.));
#213=IFCDIRECTION((1.,0.,0.));)",
                      farInFront = R"(
#210=IFCAXIS2PLACEMENT3D(#211,#212,#213);
#211=IFCCARTESIANPOINT((2.,-19.9,1.));
#212=IFCDIRECTION((0.,1.,0.));
#213=IFCDIRECTION((1.,0.,0.));)",
                      slanting = R"(
#210=IFCAXIS2PLACEMENT3D(#211,#212,#213);
#211=IFCCARTESIANPOINT((1.5,1.35,1.));
#212=IFCDIRECTION((-1.,1.,0.));
#213=IFCDIRECTION((1.,1.,0.));)",
                      above = "#210=IFCAXIS2PLACEMENT3D(#211,$,$);#211=IFCCARTESIANPOINT((2.,0.1,2.5));",
                      fromGround = "#210=IFCAXIS2PLACEMENT3D(#211,$,$);#211=IFCCARTESIANPOINT((2.,0.1,-0.5));";
    // Each position defines #210 and each profile #206, the two entities that the solid #204
    // refers to. Thus one of each can be combined freely, but never two of a kind.
    const std::string square = "#206=IFCRECTANGLEPROFILEDEF(.AREA.,$,#207,1.,1.);",
                      circle = "#206=IFCCIRCLEPROFILEDEF(.AREA.,$,#207,0.5);",
                      slot = "#206=IFCRECTANGLEPROFILEDEF(.AREA.,$,#207,1.,0.1);";
    // The plane at z = 1 halves the square, which reaches from 0.5 to 1.5. With the flag .F. the
    // half space lies above the plane, so the difference keeps the part below it, and 1 x 0.5 x
    // 0.2 = 0.1 m³ are cut from the wall.
    const std::string lowerHalf = square + R"(
#220=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#204,#221);
#221=IFCHALFSPACESOLID(#222,.F.);
#222=IFCPLANE(#223);
#223=IFCAXIS2PLACEMENT3D(#224,$,$);
#224=IFCCARTESIANPOINT((0.,0.,1.));)";
    // Uses the profile #206 again, 1.2 m further along the wall. With circles of radius 0.5 the
    // two holes stay 0.2 m apart, so their volumes simply add up.
    const std::string secondSolid = R"(
#214=IFCEXTRUDEDAREASOLID(#206,#215,#6,0.4);
#215=IFCAXIS2PLACEMENT3D(#216,#212,#213);
#216=IFCCARTESIANPOINT((3.2,-0.1,1.));)";
    // The prism is exactly as deep as the wall.
    const std::string windowOfFaces =
        writePrismOfFaces(1000, {{1, 0, 1}, {2, 0, 1}, {2, 0, 2}, {1, 0, 2}}, {0, 0.2, 0});
    // `IsRectangle` and `IsOutline` are the two classes of openings that are distinguished below.
    // `IsVoid` is an element of another class, in the document or in a family, and `IsNone` means
    // that no element was made.
    enum Kind { IsRectangle, IsOutline, IsVoid, IsNone };
    struct Case {
        const char* name;
        // `type` is the object type of the opening as it stands in the file, with its quotes, or $
        // for none. It alone makes the deep recess a void, although it is cut exactly like the
        // window.
        std::string host, type, position, profile;
        double depth;
        // In m³. Exactly 2 marks the cases in which nothing is cut, and the number of expected
        // warnings is derived from that, so write 2 only for those.
        double remainingVolume;
        Kind kind;
        const char* openingItems = "#204";
    };
    // A window starts at y = -0.1 and is 0.4 deep, so it passes the whole wall from 0 to 0.2 and
    // removes 1 x 1 x 0.2 = 0.2 m³. A niche of depth 0.2 ends at y = 0.1 and removes half of that,
    // and with 0.1 the solid merely touches the wall. Beside the diagonal hosts, the opening
    // overlaps their bounding box but not their solid, so comparing boxes isn't enough to tell
    // that it cuts nothing.
    const Case cases[] = {
        {"a window", kWall, "$", inFront, square, 0.4, 1.8, IsRectangle},
        {"a window from the ground", kWall, "$", fromGround, "#206=IFCRECTANGLEPROFILEDEF(.AREA.,$,#207,1.,0.3);", 1.5,
         1.8, IsRectangle},
        {"a window of faces", kWall, "$", inFront, square + windowOfFaces, 0.4, 1.8, IsRectangle, "#1000"},
        {"a porthole", kWall, "$", inFront, circle, 0.4, 2 - kPi * 0.25 * 0.2, IsVoid},
        {"two portholes", kWall, "$", inFront + secondSolid, circle, 0.4, 2 - kPi * 0.5 * 0.2, IsVoid, "#204,#214"},
        {"the lower half of a window", kWall, "$", inFront, lowerHalf, 0.4, 1.9, IsVoid, "#220"},
        {"a niche", kWall, "$", inFront, square, 0.2, 1.9, IsVoid},
        {"a niche, cut from afar", kWall, "$", farInFront, square, 20, 1.9, IsVoid},
        {"a deep recess", kWall, "'Recess'", inFront, square, 0.4, 1.8, IsVoid},
        {"a shaft", slab, "$", fromGround, slot, 4, 2 - 0.1 * 2.5, IsOutline},
        {"a pit", slab, "$", fromGround, slot, 1.5, 2 - 0.1, IsVoid},
        {"in a proxy", proxy, "$", inFront, square, 0.4, 1.8, IsVoid},
        {"through a diagonal wall", diagonal, "$", slanting, square, 0.4, 1.8, IsRectangle},
        {"beside a diagonal wall", diagonal, "$", inFront, square, 0.4, 2, IsNone},
        {"beside a diagonal proxy",
         "#100=IFCBUILDINGELEMENTPROXY('host',$,$,$,$,#300,#101,$,$);" + diagonal.substr(diagonal.find(';') + 1), "$",
         inFront, square, 0.4, 2, IsNone},
        {"beside a diagonal slab",
         "#100=IFCSLAB('host',$,$,$,$,#300,#101,$,.FLOOR.);" + slab.substr(slab.find(';') + 1) +
             diagonal.substr(diagonal.find(';') + 1),
         "$", fromGround, slot, 4, 2, IsNone},
        {"in front of the wall", kWall, "$", inFront, square, 0.1, 2, IsNone},
        {"above a slab", slab, "$", above, slot, 1.5, 2, IsNone},
        {"in front of a proxy", proxy, "$", inFront, square, 0.1, 2, IsNone},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The placeholders are filled in the order of the text: object type, items of the body,
        // depth. If the items don't include #204, that solid is still written, but the opening
        // doesn't use it.
        importHost(c.host, kBody +
                               fillIn(R"(
#200=IFCOPENINGELEMENT('hole',$,'Duct 7',$,%,#50,#201,'B 7');
#202=IFCRELVOIDSELEMENT('v',$,$,$,#100,#200);
#201=IFCPRODUCTDEFINITIONSHAPE($,$,(#203));
#203=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(%));
#204=IFCEXTRUDEDAREASOLID(#206,#210,#6,%);
#207=IFCAXIS2PLACEMENT2D(#208,$);
#208=IFCCARTESIANPOINT((0.,0.));)",
                                      c.type, c.openingItems, std::to_string(c.depth)) +
                               c.position + c.profile);
        const Element* host = find("host");
        ASSERT_TRUE(host);
        EXPECT_NEAR(measure(*host).volume, c.remainingVolume, 1e-4);
        EXPECT_THAT(warnings(), ::testing::SizeIs(c.remainingVolume == 2));    // one if the opening cuts nothing
        const Element* hole = findHole();
        // Asks for the rectangle first, so that a `RectOpening` is never counted as an outline,
        // whatever its base class is.
        const Kind kind = dynamic_cast<const RectOpening*>(hole) ? IsRectangle
                          : dynamic_cast<const Opening*>(hole)   ? IsOutline
                          : hole                                 ? IsVoid
                                                                 : IsNone;
        EXPECT_EQ(kind, c.kind);
        const auto* const hostObj = dynamic_cast<const HostObj*>(host);
        // Components have no cutters of this kind, so these checks pass for the proxies. For walls
        // and slabs, an opening of two solids must still be one cutter, and one that removes
        // nothing must not leave a cutter behind.
        EXPECT_TRUE(!hostObj || hostObj->getCutterIds().size() == (hole ? 1 : 0)) << "one opening, as in the file";
        EXPECT_TRUE(!hostObj || !hole || hole->getName() == AString("Duct 7"));
        EXPECT_TRUE(!hostObj || !hole || getTextOutsideSets(hole, nullptr, IFCKept::Tag) == AString("B 7"));
    }
}

// Cubes are cut from a pyramid. The user is warned of one that removes nothing: it is in a free corner of the pyramid's
// bounding box, or where others have already cut.
TEST_F(Openings, WarnIfTheyRemoveNothing) {
    // The pyramid has one corner at the origin and the others 4 m away on each axis. Every face
    // takes three numbers, for the face, its bound and its loop, so the faces are #150, #153, #156
    // and #159, as listed in the shell #141.
    std::string faces;
    int faceNumber = 150;
    for (const char* const corners : {"#130,#132,#131", "#130,#131,#133", "#130,#133,#132", "#131,#132,#133"}) {
        faces += AString::format("#%d=IFCFACE((#%d));#%d=IFCFACEOUTERBOUND(#%d,.T.);#%d=IFCPOLYLOOP((%s));", faceNumber,
                                 faceNumber + 1, faceNumber + 1, faceNumber + 2, faceNumber + 2, corners)
                     .toUtf8();
        faceNumber += 3;
    }
    // The corner with the smallest coordinates, and the length of the edges, in metres.
    struct Cube {
        double x, y, z, size;
    };
    // Takes the ten numbers from n to n + 9, which is why the loop below advances by 10 for each
    // cube. A rectangle profile is centred on its placement, so half the size is added to x and y,
    // but not to z, where the extrusion begins.
    const auto writeCubicOpening = [](int n, const Cube& cube) {
        return AString::format(
                   "#%d=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#%d,$);#%d=IFCRELVOIDSELEMENT('v',$,$,$,#100,#%d);#%d=IFCPRODUCTDEFINITIONSHAPE($,$,(#%d));"
                   "#%d=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#%d));#%d=IFCEXTRUDEDAREASOLID(#%d,#%d,#6,%f);",
                   n, n + 1, n + 2, n, n + 1, n + 3, n + 3, n + 4, n + 4, n + 5, n + 8, cube.size)
                   .toUtf8() +
               AString::format(
                   "#%d=IFCRECTANGLEPROFILEDEF(.AREA.,$,#%d,%f,%f);#%d=IFCAXIS2PLACEMENT2D(#%d,$);#%d=IFCCARTESIANPOINT((%f,%f));"
                   "#%d=IFCAXIS2PLACEMENT3D(#%d,$,$);#%d=IFCCARTESIANPOINT((0.,0.,%f));",
                   n + 5, n + 6, cube.size, cube.size, n + 6, n + 7, n + 7, cube.x + cube.size / 2,
                   cube.y + cube.size / 2, n + 8, n + 9, n + 9, cube.z)
                   .toUtf8();
    };
    // The first cube sticks out of the pyramid below y = 0 and z = 0, so it removes 1 x 0.9 x 0.5
    // = 0.45 m³. The overlapping one extends this from 1 m to 1.5 m along x, which gives 0.675.
    // The inner one lies completely in the first, so it only removes something if it is cut before
    // it. The outside one begins where x + y + z = 7.5, far beyond the sloping face at 4, yet
    // within the bounding box.
    const Cube cube{0.2, -0.1, -0.5, 1}, neighbour{1.4, -0.1, -0.5, 1}, overlapping{0.7, -0.1, -0.5, 1},
        inner{0.4, -0.1, -0.5, 0.8}, outside{2.5, 2.5, 2.5, 1};
    // clang-format off
    const struct { const char* name; std::vector<Cube> holes; double removedVolume; std::size_t warnings; } cases[] = {
        {"beside it",              {outside},                                              0,        1},
        {"side by side",           {cube, neighbour},                                      0.9,      0},
        {"one of them beside it",  {cube, outside},                                        0.45,     1},
        {"that share a part",      {cube, overlapping},                                    0.675,    0},
        {"twice in one place",     {cube, neighbour, cube},                                0.9,      1},
        {"smaller than the first", {cube, inner},                                          0.45,     1},
        {"larger than the first",  {inner, neighbour, cube},                               0.9,      0},
        {"where sums are rounded", {{0.37, 0.58, -0.35, 0.84}, {0.44, 0.63, -0.35, 0.46}}, 0.345744, 1},
    };
    // clang-format on
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::string holes;
        for (std::size_t i = 0; i < c.holes.size(); ++i)
            holes += writeCubicOpening(200 + 10 * static_cast<int>(i), c.holes[i]);
        importHost("#100=IFCBUILDINGELEMENTPROXY('host',$,$,$,$,#50,#101,$,$);", R"(
#102=IFCSHAPEREPRESENTATION(#7,'Body','Brep',(#140));
#140=IFCFACETEDBREP(#141);
#141=IFCCLOSEDSHELL((#150,#153,#156,#159));
#130=IFCCARTESIANPOINT((0.,0.,0.));
#131=IFCCARTESIANPOINT((4.,0.,0.));
#132=IFCCARTESIANPOINT((0.,4.,0.));
#133=IFCCARTESIANPOINT((0.,0.,4.));)" + faces + holes);
        ASSERT_TRUE(find("host"));
        // A pyramid with three perpendicular edges of 4 m has the volume 4³ / 6 = 10.67 m³.
        EXPECT_NEAR(measure(*find("host")).volume, 64. / 6 - c.removedVolume, 1e-6);
        EXPECT_THAT(warnings(), ::testing::SizeIs(c.warnings));
    }
}

// Two relations say what the opening cuts: `first` and `second`. Valid files have only one relation for each opening.
TEST_F(Openings, CutOnlyOneElement) {
    // clang-format off
    const struct { const char *name, *first, *second; double volumes[2]; } cases[] = {
        {"two elements",             "#100", "#110", {1, 2}},
        {"one element, twice",       "#110", "#110", {2, 1}},
        {"nothing, and an element",  "$",    "#110", {2, 1}},
        {"a storey, and an element", "#30",  "#110", {2, 1}},
        {"itself, and an element",   "#120", "#110", {2, 1}},
    };
    // clang-format on
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        // Both elements have the same place and shape, so the opening would cut either of them
        // equally. Its depth of 1.25 m is half the height, so the element that is cut keeps 1 of 2
        // m³. The first relation that names a suitable element wins, and those that name nothing,
        // a storey or the opening itself are passed over.
        importProducts(fillIn(R"(
#100=IFCBUILDINGELEMENTPROXY('left',$,$,$,$,#50,#101,$,$);
#110=IFCBUILDINGELEMENTPROXY('right',$,$,$,$,#50,#101,$,$);
#120=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#121,$);
#130=IFCRELVOIDSELEMENT('v1',$,$,$,%,#120);
#131=IFCRELVOIDSELEMENT('v2',$,$,$,%,#120);
#140=IFCEXTRUDEDAREASOLID(#62,#4,#6,1.25);)",
                              c.first, c.second) +
                           body(101, "#60") + body(121, "#140"),
                       "#100,#110");
        EXPECT_NEAR(measure(*find("left")).volume, c.volumes[0], 1e-6);
        EXPECT_NEAR(measure(*find("right")).volume, c.volumes[1], 1e-6);
    }
}

// The openings are exactly as deep as the wall, which then gets twice as thick.
TEST_F(Openings, StillGoThroughWallsThatBecomeThicker) {
    // `d` is the offset of the diagonal corners in x and z. The octagon consists of eight
    // triangles with the area r * d / 2, together 4 * r * d = 0.71 m².
    const double r = 0.5, d = r * std::sqrt(0.5);
    const struct {
        const char* name;
        std::vector<XYZ> outline;
        double area;
    } cases[] = {
        {"square", {{1, 0, 1}, {2, 0, 1}, {2, 0, 2}, {1, 0, 2}}, 1},
        {"octagon",
         {{2 + r, 0, 1},
          {2 + d, 0, 1 + d},
          {2, 0, 1 + r},
          {2 - d, 0, 1 + d},
          {2 - r, 0, 1},
          {2 - d, 0, 1 - d},
          {2, 0, 1 - r},
          {2 + d, 0, 1 - d}},
         4 * r * d},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        importHost(kWall, std::string(kBody) + R"(
#200=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#201,$);
#210=IFCRELVOIDSELEMENT('v',$,$,$,#100,#200);)" +
                              body(201, "#1000") + writePrismOfFaces(1000, c.outline, {0, 0.2, 0}));
        const auto* wall = dynamic_cast<const HostObj*>(find("host"));
        ASSERT_TRUE(wall);
        EXPECT_NEAR(measure(*wall).volume, (10 - c.area) * 0.2, 1e-4);
        // The width belongs to the type and is stored in feet. Changing it must also lengthen the
        // hole: the square leaves 9 m² x 0.4 = 3.6 m³, whereas a hole that kept its depth of 0.2 m
        // would leave 3.8.
        document->getElementAs<HostObjAttr>(wall->getTypeId())->setWidth(0.4 / 0.3048);
        EXPECT_NEAR(measure(*wall).volume, (10 - c.area) * 0.4, 1e-4);
    }
}

// Writes the box #230, which goes right through the wall, and is 1 m wide and high. Each of the four sides between its
// ends is divided into 64 faces.
std::string writeBoxOfManyFaces() {
    std::string text, faces, ends[2];
    int next = 2000;
    // Corner i of an end has the number 1000 + 2i, plus 1 at the far end. The remainder makes
    // corner 256 the first one again, which closes the last side face.
    const auto point = [](int i, int end) { return "#" + std::to_string(1000 + i % 256 * 2 + end); };
    // Appends a face with its bound and loop, and remembers its number for the shell. The counter
    // starts at 2000, above the points, whose last number is 1511.
    const auto addFace = [&](const std::string& points) {
        const std::string loop = "#" + std::to_string(next++), bound = "#" + std::to_string(next++),
                          face = "#" + std::to_string(next++);
        text += loop + "=IFCPOLYLOOP((" + points + "));" + bound + "=IFCFACEOUTERBOUND(" + loop + ",.T.);" + face +
                "=IFCFACE((" + bound + "));";
        faces += (faces.empty() ? "" : ",") + face;
    };
    for (int i = 0; i < 256; ++i) {
        // Walks around the square: i / 64 selects the side, and the remainder tells how far along
        // it the corner is. For i = 80 that is side 1 and 16 / 64, thus x = 1 and z = 0.25. Steps
        // of 1/64 = 0.015625 need just the six decimals that `to_string` writes, so the corners of
        // a side stay exactly in line.
        const double along = i % 64 / 64., x[] = {along, 1, 1 - along, 0}, z[] = {0, along, 1, 1 - along};
        for (int end : {0, 1}) {
            text += point(i, end) + "=IFCCARTESIANPOINT((" + std::to_string(1.5 + x[i / 64]) +
                    (end ? ",0.3," : ",-0.1,") + std::to_string(0.5 + z[i / 64]) + "));";
            ends[end] += (i ? "," : "") + point(i, end);
        }
        addFace(point(i, 0) + "," + point(i, 1) + "," + point(i + 1, 1) + "," + point(i + 1, 0));
    }
    for (const std::string& end : ends) addFace(end);
    return text + "#230=IFCFACETEDBREP(#231);#231=IFCCLOSEDSHELL((" + faces + "));";
}

// One element keeps one of its two solids, and nothing is left of the others. All are imported, and one warning names
// the invisible ones.
TEST_F(Openings, WarnIfTheyLeaveNothing) {
    std::string holes;
    // Three elements get the opening shape #201, whose solid of 9 x 9 x 9 m swallows them. The
    // element #140 is opened by #101 instead, which is only the first of its two solids. The
    // numbers added to the host's own keep the openings from clashing: #300 and #301 for #100, and
    // so on.
    for (const auto& [host, shape] : {std::pair{100, "#201"}, {110, "#201"}, {120, "#201"}, {140, "#101"}}) {
        const std::string hole = "#" + std::to_string(host + 200), relation = "#" + std::to_string(host + 201);
        holes += hole + "=IFCOPENINGELEMENT('hole',$,$,$,$,#50," + shape + ",$);" + relation +
                 "=IFCRELVOIDSELEMENT('v',$,$,$,#" + std::to_string(host) + "," + hole + ");";
    }
    // The others lose their shape without an opening: #130 by subtracting the big solid in its own
    // body, and the walls #150 and #160 by half spaces that begin 9 m behind and 9 m below them
    // and so contain them entirely.
    importProducts("#100=IFCWALLSTANDARDCASE('wall',$,$,$,$,#50,#101,$);" + body(101, "#60") + R"(
#110=IFCBUILDINGELEMENTPROXY('solid',$,$,$,$,#50,#101,$,$);
#120=IFCBUILDINGELEMENTPROXY('shape',$,$,$,$,#50,#121,$,$);)" +
                       body(121, "#125") + R"(
#125=IFCBOOLEANRESULT(.UNION.,#60,#61);
#130=IFCBUILDINGELEMENTPROXY('clipped',$,$,$,$,#50,#131,$,$);)" +
                       body(131, "#135") + R"(
#135=IFCBOOLEANRESULT(.DIFFERENCE.,#60,#204);
#140=IFCBUILDINGELEMENTPROXY('half',$,$,$,$,#50,#141,$,$);)" +
                       body(141, "#60,#61") + R"(
#150=IFCWALL('behind',$,$,$,$,#50,#151,$);
#151=IFCPRODUCTDEFINITIONSHAPE($,$,(#152,#168));
#152=IFCSHAPEREPRESENTATION(#7,'Body','Clipping',(#153));
#153=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#60,#154);
#154=IFCHALFSPACESOLID(#155,.F.);
#155=IFCPLANE(#156);
#156=IFCAXIS2PLACEMENT3D(#157,#158,$);
#157=IFCCARTESIANPOINT((-9.,0.,-9.));
#158=IFCDIRECTION((1.,0.,0.));
#160=IFCWALL('above',$,$,$,$,#50,#161,$);
#161=IFCPRODUCTDEFINITIONSHAPE($,$,(#162,#168));
#162=IFCSHAPEREPRESENTATION(#7,'Body','Clipping',(#163));
#163=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#60,#164);
#164=IFCHALFSPACESOLID(#165,.F.);
#165=IFCPLANE(#166);
#166=IFCAXIS2PLACEMENT3D(#157,#6,$);
#168=IFCSHAPEREPRESENTATION(#7,'Axis','Curve2D',(#169));
#169=IFCPOLYLINE((#5,#52));
#170=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#150,#160),#171);
#171=IFCMATERIAL('Stone');)" +
                       holes + body(201, "#204") + R"(
#204=IFCEXTRUDEDAREASOLID(#205,#206,#6,9.);
#205=IFCRECTANGLEPROFILEDEF(.AREA.,$,#63,9.,9.);
#206=IFCAXIS2PLACEMENT3D(#207,$,$);
#207=IFCCARTESIANPOINT((0.,0.,-1.));)",
                   "#100,#110,#120,#130,#140,#150,#160");
    EXPECT_TRUE(find("wall") && find("solid") && find("shape") && find("clipped"));
    EXPECT_NEAR(measure(*find("half")).volume, 1, 1e-9);
    EXPECT_THAT(warnings(),
                ::testing::ElementsAre(
                    "Elements whose openings or clippings leave nothing visible: #100 #110 #120 #130 #150 #160"));
}

// A box without one of its sides can't be subtracted.
TEST_F(Openings, ThatCantBeCutAreReportedWithTheirElements) {
    begin(building("#100,#110,#130") + R"(
#100=IFCWALLSTANDARDCASE('wall',$,$,$,$,#50,#101,$);
#110=IFCWALLSTANDARDCASE('other',$,$,$,$,#50,#101,$);)" +
          body(101, "#60") + R"(
#130=IFCBUILDINGELEMENTPROXY('block',$,$,$,$,#50,#101,$,$);
#120=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100,#110),#121);
#121=IFCMATERIAL('Stone');)");
    // The import is left open here. The broken opening is added by hand to the elements it has
    // created, and has to be in place before `endImport`, after which the warnings are read.
    ASSERT_EQ(importer->import(nullptr, nullptr), ItfGenericError::Success);
    auto box = std::make_unique<Geometry>();
    // These coordinates are in feet. The elements begin 10 m = 32.8 ft along x and are 0.2 m =
    // 0.66 ft thick, so the box from 35 to 36 and from -1 to 1 would go right through them if it
    // were closed.
    const CurveLoop outline = CurveLoop::polygon({{35, -1, 0}, {36, -1, 0}, {36, 1, 0}, {35, 1, 0}});
    ASSERT_EQ(box->extrudeCurveLoops({&outline, 1}, {0, 0, 1}, 50), 0);
    box->removeFace(box->faces()[0]);
    auto graphics = std::make_unique<GRep>();
    graphics->attachSubNode(std::move(box));
    const ImportInstance* voidInstance =
        createImportSymbolAndInstance(*document, "Void", OST_GenericModel, std::move(graphics));
    ASSERT_EQ(voidElementForIFC(*document, voidInstance->getId(), importer->getElementIdFor(entity(100))), 0);
    const Family* const blockFamily = document->getElementAs<FamilyInstance>(importer->getElementIdFor(entity(130)))
                                          ->getComputedSymbol()
                                          ->getSymbolFamily();
    // The proxy is cut within its family, where a combination assigns voids to a solid. The first
    // element of the family is taken for that solid, so this relies on the block having been
    // imported as just one.
    document->add(std::make_unique<GeomCombination>())
        .setVoidsBySolid({{*blockFamily->getContents().begin(), {voidInstance->getId()}}});
    ASSERT_EQ(importer->endImport(), ItfGenericError::Success);
    // The wall #110 has the same shape, place and material but no opening, so it must not be
    // named.
    EXPECT_THAT(warnings(),
                ::testing::ElementsAre(
                    "Elements with missing openings, because cutting these failed or took too long: #100 #130"));
}

// The hole in the profile touches the edge, so cutting it takes a Boolean. Even if this hole or the opening is skipped,
// the plate must be imported.
TEST_F(Openings, ThatTakeTooLongAreSkipped) {
    // The body keeps a placeholder, which each case below fills with the solid of its choice.
    const std::string opening = R"(
#220=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#221,$);
#223=IFCRELVOIDSELEMENT('v',$,$,$,#100,#220);)" +
                                body(221, "%");
    const std::string clipped = R"(
#230=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#60,#231);
#231=IFCHALFSPACESOLID(#232,.F.);
#232=IFCPLANE(#233);
#233=IFCAXIS2PLACEMENT3D(#234,$,$);
#234=IFCCARTESIANPOINT((0.,0.,0.5));)";
    const struct {
        const char* name;
        std::string opening;
    } cases[] = {
        {"the hole of the profile", ""},
        {"and an opening", fillIn(opening, "#60")},
        {"and an opening of another shape", fillIn(opening, "#230") + clipped},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        // Declared within the loop, so that each case has a budget of its own, which lasts until
        // its checks are done.
        const CutBudget budget;    // used up by the next line, so that slow cuts fail
        ASSERT_FALSE(CutBudget::spend(std::chrono::minutes(1)));
        importProducts("#100=IFCBUILDINGELEMENTPROXY('plate',$,$,$,$,#50,#101,$,$);" + body(101, "#200") + R"(
#200=IFCEXTRUDEDAREASOLID(#201,#210,#6,1.);
#201=IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#202,(#203));
#202=IFCPOLYLINE((#204,#205,#206,#207,#204));
#203=IFCPOLYLINE((#204,#208,#209,#204));
#204=IFCCARTESIANPOINT((0.,0.));
#205=IFCCARTESIANPOINT((2.,0.));
#206=IFCCARTESIANPOINT((2.,2.));
#207=IFCCARTESIANPOINT((0.,2.));
#208=IFCCARTESIANPOINT((1.,0.));
#209=IFCCARTESIANPOINT((1.,1.));
#210=IFCAXIS2PLACEMENT3D(#211,$,$);
#211=IFCCARTESIANPOINT((0.,0.,0.));)" +
                           c.opening,
                       "#100");
        ASSERT_TRUE(find("plate"));
        // The whole plate has 2 x 2 x 1 = 4 m³. The triangle in the profile would remove 0.5 of
        // that, so 4 shows that neither it nor the opening has been cut.
        EXPECT_NEAR(measure(*find("plate")).volume, 4, 1e-6);
        // The hole of the profile is reported under the number of its solid, not of the plate.
        // Other messages may accompany this one in the cases with an opening.
        EXPECT_THAT(
            warnings(),
            ::testing::Contains("Elements with missing openings, because cutting these failed or took too long: #200"));
    }
}

TEST_F(Openings, WorkWithManyFaces) {
    const auto hole = [](const char* solid) {
        return fillIn(R"(
#200=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#201,$);
#202=IFCRELVOIDSELEMENT('v',$,$,$,#100,#200);
#201=IFCPRODUCTDEFINITIONSHAPE($,$,(#203));
#203=IFCSHAPEREPRESENTATION(#7,'Body','Brep',(%));)",
                      solid) +
               writeBoxOfManyFaces();
    };
    importHost(kWall, kBody + hole("#230"));
    EXPECT_NEAR(measure(*find("host")).volume, 1.8, 1e-6);
    importHost("#100=IFCBUILDINGELEMENTPROXY('host',$,$,$,$,#50,#101,$,$);",
               "#102=IFCSHAPEREPRESENTATION(#7,'Body','Brep',(#230));" + hole("#60"));
    EXPECT_NEAR(measure(*find("host")).volume, 0.2, 1e-6);
}

// A sloping cut becomes an opening if it is unbounded or slopes across the wall, and otherwise an elevation sketch.
TEST_F(Openings, WallsStayWallsIfClippedByARoof) {
    // `halfSpace` is inserted right after "#301=", so it has to begin with that entity, and must
    // bring along #303, the placement of the plane. Further entities may follow.
    const auto cutBy = [](const std::string& halfSpace) {
        return fillIn(R"(
#102=IFCSHAPEREPRESENTATION(#7,'Body','Clipping',(#300));
#300=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#60,#301);
#301=%
#302=IFCPLANE(#303);
#304=IFCCARTESIANPOINT((0.,0.,1.5));)",
                      halfSpace);
    };
    const std::string
        horizontal = "#303=IFCAXIS2PLACEMENT3D(#304,$,$);",
        slopingAlong =
            "#303=IFCAXIS2PLACEMENT3D(#304,#305,$);#305=IFCDIRECTION((-0.24253562503633297,0.,0.97014250014533188));",
        slopingAcross = "#303=IFCAXIS2PLACEMENT3D(#304,#305,$);#305=IFCDIRECTION((0.,-0.6,0.8));",
        bounded =
            "IFCPOLYGONALBOUNDEDHALFSPACE(#302,.F.,#4,#306);#306=IFCPOLYLINE((#307,#308,#309,#310,#307));#307=IFCCARTESIANPOINT((-1.,-1.));"
            "#308=IFCCARTESIANPOINT((9.,-1.));#309=IFCCARTESIANPOINT((9.,1.));#310=IFCCARTESIANPOINT((-1.,1.));";
    // clang-format off
    struct Case { const char* name; std::string body; double volume, top; bool hasElevationSketch, hasOpening; };
    // All planes pass through z = 1.5 at the origin. The one sloping along the wall rises by 1 in
    // 4, to 2.5 at its end, so an average height of 2 m remains: 4 x 2 x 0.2 = 1.6 m³. Across the
    // wall it rises by 0.75 x 0.2 to 1.65, on average 1.575, which gives 1.26. The tops include
    // the 4 m of the storey. The boundary of the gable encloses the whole wall, so it changes the
    // kind of cut but not the volume.
    const Case cases[] = {
        {"lower",     cutBy("IFCHALFSPACESOLID(#302,.F.);" + horizontal),    1.2,  5.5,  false, false},
        {"higher up", cutBy("IFCHALFSPACESOLID(#302,.T.);" + horizontal),    0.8,  6.5,  false, false},
        {"a slope",   cutBy("IFCHALFSPACESOLID(#302,.F.);" + slopingAlong),  1.6,  6.5,  false, true},
        {"a gable",   cutBy(bounded + slopingAlong),                         1.6,  6.5,  true,  false},
        {"bevelled",  cutBy(bounded + slopingAcross),                        1.26, 5.65, false, true},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importHost(kWall, c.body);
        const auto* wall = dynamic_cast<const VWall*>(find("host"));
        ASSERT_TRUE(wall);
        EXPECT_EQ(wall->hasElevationSketch(), c.hasElevationSketch);
        EXPECT_EQ(!wall->getCutterIds().empty(), c.hasOpening);
        const Measured found = measure(*wall);
        EXPECT_NEAR(found.volume, c.volume, 1e-6);
        EXPECT_NEAR(found.box.max.z, c.top, 1e-6);
    }
}

}    // namespace
