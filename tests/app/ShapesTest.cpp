// Exports of solids, shells and meshes, and of filled regions.
#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "host/geometry/solids/Solids.h"
#include "tests/SimpleGeometry.h"
#include "tests/app/ExportTest.h"
#include "tests/valid/CheckedFile.h"

namespace {

// The corners are in metres.
CurveLoop outline(std::vector<XYZ> corners) {
    for (XYZ& corner : corners) corner *= kFeetPerMetre;
    return CurveLoop::polygon(corners);
}
// The depth is in metres.
std::unique_ptr<Geometry> extrude(const std::vector<CurveLoop>& loops, const XYZ& direction, double depth) {
    auto solid = std::make_unique<Geometry>();
    EXPECT_EQ(solid->extrudeCurveLoops(loops, direction, depth * kFeetPerMetre), 0);
    return solid;
}
// Returns a cube with opposite corners at (from, from, from) and (to, to, to), in metres.
std::unique_ptr<Geometry> box(double from, double to) {
    return extrude({outline({{from, from, from}, {to, from, from}, {to, to, from}, {from, to, from}})}, kUp, to - from);
}

// Returns a box of 3 m with a cavity of 1 m.
std::unique_ptr<Geometry> hollowBox() {
    std::unique_ptr<Geometry> solid = box(0, 3), cavity = box(1, 2);
    cavity->flipOrientation();
    solid->addGeometry(*cavity);
    return solid;
}
// Returns a barrel. Its radius is 1 m at both ends, and the square root of 2 m in the middle.
std::unique_ptr<Geometry> barrel() {
    CurveLoop halfSection;
    halfSection.append(GLine(XYZ(), kX * kFeetPerMetre));
    halfSection.append(GArc(kUp * kFeetPerMetre, std::sqrt(2) * kFeetPerMetre, kX, kUp, -kPi / 4, kPi / 4));
    halfSection.append(GLine(XYZ(1, 0, 2) * kFeetPerMetre, kUp * 2 * kFeetPerMetre));
    halfSection.append(GLine(kUp * 2 * kFeetPerMetre, XYZ()));
    auto solid = std::make_unique<Geometry>();
    EXPECT_EQ(createRevolvedSolid({}, kUp, {&halfSection, 1}, 0, 2 * kPi, *solid), 0);
    return solid;
}
// Returns a cube of 3 m with a vertical hole of 1 by 1 m, and a horizontal one of 0.5 by 0.5 m that misses the first.
std::unique_ptr<Geometry> drilledCube() {
    std::unique_ptr<Geometry> solid = extrude(
        {outline({{0, 0, 0}, {3, 0, 0}, {3, 3, 0}, {0, 3, 0}}), outline({{1, 1, 0}, {2, 1, 0}, {2, 2, 0}, {1, 2, 0}})},
        kUp, 3);
    const std::unique_ptr<Geometry> drill =
        extrude({outline({{0.2, -1, 1}, {0.7, -1, 1}, {0.7, -1, 1.5}, {0.2, -1, 1.5}})}, kY, 5);
    EXPECT_EQ(booleanSolidsCopySecondOperand(*solid, *drill, BooleanType::Difference), 0);
    return solid;
}
std::unique_ptr<Geometry> boxWithoutTop() {
    std::unique_ptr<Geometry> shell = box(0, 2);
    for (const Face& face : std::as_const(*shell).faces())
        if (face.getOutwardNormal().z > 0.9) return shell->removeFace(face), std::move(shell);
    return shell;
}

TEST_F(ExportTest, WritesBodiesOfManyShapes) {
    struct Case {
        const char* name;
        std::unique_ptr<GNode> body;
        const char* type;
        double volume;
    };
    Case cases[] = {
        {"a box", box(0, 2), "SweptSolid", 8},
        {"an L", extrude({outline({{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {1, 2, 0}, {1, 1, 0}, {0, 1, 0}})}, kUp, 2),
         "SweptSolid", 6},
        {"a barrel", barrel(), "Brep", kPi * (4 - 2. / 3)},
        {"a hollow one", hollowBox(), "Brep", 26},
        {"a drilled one", drilledCube(), "Brep", 24 - 0.75},
        {"a shell", boxWithoutTop(), "SurfaceModel", 0},
        {"a mesh",
         std::make_unique<GPolyMesh>(
             FacetedTopology{.points = {{0, 0, 0}, {3, 0, 0}, {0, 3, 1}}, .triangles = {{0, 1, 2}}}),
         "SurfaceModel", 0},
    };
    for (Case& c : cases) {
        SCOPED_TRACE(c.name);
        const std::unique_ptr<ADocument> document = createNewProject();
        document->add(std::make_unique<Level>("Ground", 0));
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNode(std::move(c.body));
        createImportSymbolAndInstance(*document, c.name, OST_GenericModel, std::move(graphics));
        ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
        expectValid(folder / "out.ifc");
        const valid::CheckedFile file(folder / "out.ifc");
        std::vector<std::string> types;
        for (const valid::Entity& shape : file.all("IfcShapeRepresentation"))
            if (shape.text("RepresentationIdentifier") == "Body") types.emplace_back(shape.text("RepresentationType"));
        EXPECT_EQ(types, std::vector<std::string>{c.type});
        const std::vector<std::string> volumes = list("out.ifc", "IfcBuildingElementProxy", {Volume});
        ASSERT_EQ(volumes.size(), 1u);
        EXPECT_NEAR(std::atof(volumes[0].c_str()), c.volume, 0.01 * c.volume);
    }
}

// A square with a hole, and a second square beside it.
TEST_F(ExportTest, KeepsHolesOfFilledRegions) {
    const std::unique_ptr<ADocument> document = createNewProject();
    const ElementId ground = document->add(std::make_unique<Level>("Ground", 0)).getId();
    addWall(*document, ground, 4, 3);
    const auto square = [](double x, double y, double size) {
        return outline({{x, y, 0}, {x + size, y, 0}, {x + size, y + size, 0}, {x, y + size, 0}});
    };
    const ElementId plan = DBViewPlan::create(*document, ground, "Ground")->getId();
    const ElementId solidPattern = document->getStyleSettingsForWrite()->getSolidFillPatternId();
    const ElementId regionType = document->add(std::make_unique<FilledRegionType>(solidPattern, 0xFF)).getId();
    const std::vector<CurveLoop> loops{square(0, 0, 4), square(6, 0, 2), square(1, 1, 1)};
    document
        ->add(std::make_unique<FilledRegion>(plan, regionType, createSketchForCurveLoops(*document, loops)->getId()))
        .setAssocLevelId(ground);
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
    for (const char* name : {"out.ifc", "again.ifc"}) {
        SCOPED_TRACE(name);
        expectValid(folder / name);
        EXPECT_EQ(count("IFCANNOTATION(", name), 2);
        std::vector<std::size_t> holeCounts;
        const valid::CheckedFile file(folder / name);
        for (const valid::Entity& area : file.all("IfcAnnotationFillArea"))
            holeCounts.push_back(area.entities("InnerBoundaries").size());
        EXPECT_THAT(holeCounts, ::testing::UnorderedElementsAre(1, 0));
    }
}

}    // namespace
