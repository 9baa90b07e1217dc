#include "host/document/display/GGroup.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/solids/ExtrusionData.h"
#include "tests/module/import/shapes/StepGeometry.h"

namespace {

class FaceSets : public StepGeometry {
protected:
    static std::string list(const std::vector<int>& numbers) {
        std::string text;
        for (int number : numbers) text += (text.empty() ? "#" : ",#") + std::to_string(number);
        return text;
    }
    int face(const std::vector<XYZ>& points) {
        std::vector<int> numbers;
        for (const XYZ& p : points) numbers.push_back(point(p));
        return add("IFCFACE((#%d))",
                   add("IFCFACEOUTERBOUND(#%d,.T.)", add("IFCPOLYLOOP((%s))", AString(list(numbers).c_str()))));
    }
    // Returns the faces of a cube. Each side has `pieces` by `pieces` squares.
    std::vector<int> cube(double from, double size, int pieces = 1) {
        const XYZ corner{from, from, from}, axes[] = {{size, 0, 0}, {0, size, 0}, {0, 0, size}};
        std::vector<int> faces;
        for (int i = 0; i < 3; ++i)
            for (const XYZ& start : {corner, corner + axes[i]})
                for (int u = 0; u < pieces; ++u)
                    for (int v = 0; v < pieces; ++v) {
                        const auto at = [&](int a, int b) {
                            return start + axes[(i + 1) % 3] * (double(u + a) / pieces) +
                                   axes[(i + 2) % 3] * (double(v + b) / pieces);
                        };
                        faces.push_back(face({at(0, 0), at(1, 0), at(1, 1), at(0, 1)}));
                    }
        return faces;
    }
    int shell(const char* kind, const std::vector<int>& faces) {
        return add((std::string(kind) + "((%s))").c_str(), AString(list(faces).c_str()));
    }
};

TEST_F(FaceSets, BecomeSolidsOrMeshes) {
    const std::vector<int> closedCube = cube(0, 1), openCube(closedCube.begin() + 1, closedCube.end());
    std::vector<int> shells, withEmptyFace = openCube, withFarCorner = openCube;
    for (int side : closedCube) shells.push_back(shell("IFCOPENSHELL", {side}));
    withEmptyFace.push_back(face({{0, 0, 0}, {0, 0, 0}, {0, 1, 0}}));
    withFarCorner.push_back(face({{0, 0, 0}, {1e15, 0, 0}, {0, 1, 0}}));
    const int outer = shell("IFCCLOSEDSHELL", closedCube);
    const int unreadable = shell("IFCCLOSEDSHELL", {face({{0, 0, 0}, {1, 0, 0}})});
    struct Case {
        const char* name;
        int item;
        double volume;
        GNodeType type;
        std::size_t warnings = 0;
    };
    const Case cases[] = {
        {"a solid", add("IFCFACETEDBREP(#%d)", outer), 1, GNodeType::BRep},
        {"hollow", add("IFCFACETEDBREPWITHVOIDS(#%d,(#%d))", outer, shell("IFCCLOSEDSHELL", cube(0.25, 0.5))), 0.875,
         GNodeType::BRep},
        {"an unreadable cavity", add("IFCFACETEDBREPWITHVOIDS(#%d,(#%d))", outer, unreadable), 1, GNodeType::BRep, 1},
        {"a shell for each face", add("IFCSHELLBASEDSURFACEMODEL((%s))", AString(list(shells).c_str())), 1,
         GNodeType::BRep},
        {"sets of faces", add("IFCFACEBASEDSURFACEMODEL((#%d))", shell("IFCCONNECTEDFACESET", closedCube)), 1,
         GNodeType::BRep},
        {"many faces", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", cube(0, 1, 7))), 1, GNodeType::PolyMesh},
        {"many faces, cut",
         add("IFCBOOLEANRESULT(.DIFFERENCE.,#%d,#%d)",
             add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", cube(0, 1, 7))),
             add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", cube(0.5, 1, 7)))),
         0.875, GNodeType::BRep},
        {"open", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", openCube)), 0, GNodeType::BRep},
        {"a face without area", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", withEmptyFace)), 0, GNodeType::BRep,
         1},
        {"a corner too far out", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", withFarCorner)), 0, GNodeType::BRep,
         1},
    };
    const int empty = add("IFCFACETEDBREP(#%d)", unreadable);
    open();
    std::size_t warnings = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup group;
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &group}), 0);
        ASSERT_EQ(group.numSubNodes(), 1);
        ASSERT_EQ(group.getSubNode(0)->getGNodeType(), c.type);
        const auto* mesh = dynamic_cast<const GPolyMesh*>(group.getSubNode(0));
        const double volume = mesh ? mesh->getFacetedTopology().getVolume()
                                   : dynamic_cast<const Geometry&>(*group.getSubNode(0)).getVolume();
        EXPECT_NEAR(volume * std::pow(0.3048, 3), c.volume, 1e-9);
        EXPECT_EQ(importer.getGenericUserWarnings().size(), warnings += c.warnings);
    }
    GGroup group;
    EXPECT_NE(processIFCRepresentationItem(entity(empty), session(), {.group = &group}), 0);
    EXPECT_EQ(group.numSubNodes(), 0);
}

// A lamp has a volume although its pane is a loose face. A wall without a back has none, and must not be given the
// volume of its bolt.
TEST_F(FaceSets, HaveTheVolumeOfTheirMainPartIfClosed) {
    std::vector<int> lamp = cube(0, 1), wall = cube(0, 1);
    lamp.push_back(face({{2, 0, 0}, {3, 0, 0}, {3, 1, 0}}));
    wall.pop_back(), std::ranges::copy(cube(2, 0.1), std::back_inserter(wall));
    struct Case {
        const char* name;
        int item;
        double volume;
    };
    const Case cases[] = {
        {"a lamp with a loose pane", add("IFCFACEBASEDSURFACEMODEL((#%d))", shell("IFCCONNECTEDFACESET", lamp)), 1},
        {"an open wall with a bolt", add("IFCFACEBASEDSURFACEMODEL((#%d))", shell("IFCCONNECTEDFACESET", wall)), 0},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup group;
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &group}), 0);
        double volume = 0;
        for (int i = 0; i < group.numSubNodes(); ++i)
            volume += dynamic_cast<const Geometry&>(*group.getSubNode(i)).getVolume();
        EXPECT_NEAR(volume * std::pow(0.3048, 3), c.volume, 1e-9);
    }
}

// A horizontal tube could also be taken for a vertical prism with a hole through it.
TEST_F(FaceSets, DontCutWhatIsInTheirHoles) {
    const auto at = [](double x, double halfSize, int corner) {
        return XYZ(x, 0.5 + (corner % 4 < 2 ? -halfSize : halfSize),
                   0.5 + ((corner + 1) % 4 < 2 ? -halfSize : halfSize));
    };
    std::vector<int> tube;
    for (int i = 0; i < 4; ++i) {
        for (const double halfSize : {0.4, 0.2})
            tube.push_back(
                face({at(0.5, halfSize, i), at(2, halfSize, i), at(2, halfSize, i + 1), at(0.5, halfSize, i + 1)}));
        for (const double x : {0.5, 2.})
            tube.push_back(face({at(x, 0.4, i), at(x, 0.2, i), at(x, 0.2, i + 1), at(x, 0.4, i + 1)}));
    }
    const int body = add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", cube(0, 1))),
              tool = add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", tube));
    const int cut = add("IFCBOOLEANRESULT(.DIFFERENCE.,#%d,#%d)", body, tool);
    open();
    GGroup group;
    IFCImportManyExtrusionData records;
    ASSERT_EQ(processIFCRepresentationItem(entity(cut), session(), {.group = &group, .record = &records}), 0);
    Geometry solid;
    for (const IFCImportExtrusionData& record : records.getAllExtrusions()) EXPECT_EQ(record.makeSolid(solid), 0);
    for (int i = 0; i < group.numSubNodes(); ++i)
        solid.addGeometry(dynamic_cast<const Geometry&>(*group.getSubNode(i)));
    EXPECT_NEAR(solid.getVolume() * std::pow(0.3048, 3), 1 - 0.5 * (0.64 - 0.16), 1e-6);
}

// Shapes that aren't prisms become graphics.
TEST_F(FaceSets, ThatArePrismsBecomeExtrusions) {
    const std::vector<int> closedCube = cube(0, 1), openCube(closedCube.begin() + 1, closedCube.end());
    const std::vector<int> pyramid{face({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}),
                                   face({{0, 0, 0}, {1, 0, 0}, {0, 0, 1}}), face({{1, 0, 0}, {1, 1, 0}, {0, 0, 1}}),
                                   face({{1, 1, 0}, {0, 1, 0}, {0, 0, 1}}), face({{0, 1, 0}, {0, 0, 0}, {0, 0, 1}})};
    const int outer = shell("IFCCLOSEDSHELL", closedCube);
    struct Case {
        const char* name;
        int item;
        bool isPrism;
    };
    const Case cases[] = {
        {"cube", add("IFCFACETEDBREP(#%d)", outer), true},
        {"in many pieces", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", cube(0, 1, 7))), true},
        {"open", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", openCube)), false},
        {"pyramid", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", pyramid)), false},
        {"hollow", add("IFCFACETEDBREPWITHVOIDS(#%d,(#%d))", outer, shell("IFCCLOSEDSHELL", cube(0.25, 0.5))), false},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup group;
        IFCImportManyExtrusionData solids;
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &group, .record = &solids}), 0);
        EXPECT_EQ(group.numSubNodes(), !c.isPrism);
        ASSERT_EQ(solids.getAllExtrusions().size(), c.isPrism);
        Geometry solid;
        if (!c.isPrism) continue;
        EXPECT_EQ(solids.getAllExtrusions()[0].makeSolid(solid), 0);
        EXPECT_NEAR(solid.getVolume() * std::pow(0.3048, 3), 1, 1e-9);
    }
}

// Each shape is used three times, the last time turned by 90 degrees. The extrusion that was found for the first use
// may only be reused if its direction is still one of the given axes.
TEST_F(FaceSets, ArePrismsOnlyAlongTheGivenAxes) {
    const XYZ corners[] = {{0, 0, 0}, {0, 2, 0}, {0, 1, 1}}, length{5, 0, 0};
    std::vector<int> roof{face({corners[0], corners[1], corners[2]}),
                          face({corners[0] + length, corners[1] + length, corners[2] + length})};
    for (int i = 0; i < 3; ++i)
        roof.push_back(face({corners[i], corners[(i + 1) % 3], corners[(i + 1) % 3] + length, corners[i] + length}));
    const auto addMappedItems = [&](const std::vector<int>& faces) {
        const int body =
            add("IFCSHAPEREPRESENTATION($,$,$,(#%d))", add("IFCFACETEDBREP(#%d)", shell("IFCCLOSEDSHELL", faces)));
        const int map = add("IFCREPRESENTATIONMAP(#%d,#%d)", placement({}), body), origin = point({});
        std::vector<int> items;
        for (const XYZ& x : {XYZ(1, 0, 0), XYZ(1, 0, 0), XYZ(0, 1, 0)})
            items.push_back(add("IFCMAPPEDITEM(#%d,#%d)", map,
                                add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,$,#%d,$,$)", direction(x), origin)));
        return items;
    };
    const std::vector<int> cubes = addMappedItems(cube(0, 1)), roofs = addMappedItems(roof);
    constexpr int X = IFCDirectionsToTry::X, Y = IFCDirectionsToTry::Y, Z = IFCDirectionsToTry::Z;
    const XYZ x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, none;
    // clang-format off
    struct Case { const char* name; const std::vector<int>& items; int axes; std::vector<XYZ> directions; };
    const Case cases[] = {
        {"a cube",             cubes, X | Y | Z, {z, z, z}},
        {"a cube along x",     cubes, X,         {x, x, x}},
        {"a roof",             roofs, X | Y | Z, {x, x, y}},
        {"a level roof",       roofs, X | Y,     {x, x, y}},
        {"a roof along x",     roofs, X,         {x, x, none}},
        {"a roof along y",     roofs, Y,         {none, none, y}},
        {"a roof that stands", roofs, Z,         {none, none, none}},
    };
    // clang-format on
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        for (std::size_t i = 0; i < c.items.size(); ++i) {
            GGroup group;
            IFCImportManyExtrusionData solids({.directionsToTry = c.axes});
            ASSERT_EQ(processIFCRepresentationItem(entity(c.items[i]), session(), {.group = &group, .record = &solids}),
                      0);
            ASSERT_EQ(solids.getAllExtrusions().size(), !vecIsNull(c.directions[i])) << i;
            EXPECT_EQ(group.numSubNodes(), solids.getSingleSolid() ? 0 : 1);
            for (const IFCImportExtrusionData& solid : solids.getAllExtrusions())
                EXPECT_TRUE(vecsAreParallel(solid.getBody().direction, c.directions[i])) << i;
        }
    }
}

}    // namespace
