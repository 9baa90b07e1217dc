// Writes bodies of elements, and checks their shapes and measures.
#include "module/export/geometry/Bodies.h"

#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCExportBodyParams.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/StyleSettings.h"
#include "host/geometry/solids/PolygonShell.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/RepresentationReader.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::IsEmpty;

Geometry prism(const std::vector<CurveLoop>& loops, double height) {
    Geometry solid;
    EXPECT_EQ(solid.extrudeCurveLoops(loops, kUp, height), 0);
    return solid;
}
CurveLoop square(const XYZ& at, double side) {
    return CurveLoop::polygon({at, at + kX * side, at + (kX + kY) * side, at + kY * side});
}
Geometry cube(const XYZ& at, double side) { return prism({square(at, side)}, side); }

Geometry hollowCube() {
    Geometry solid = cube({}, 3), cavity = cube({1, 1, 1}, 1);
    cavity.flipOrientation();
    solid.addGeometry(cavity);
    return solid;
}
Geometry barrel() {
    CurveLoop halfProfile;
    halfProfile.append(GLine({0, 0, 0}, {1, 0, 0}));
    halfProfile.append(GArc({0, 0, 1}, std::sqrt(2), kX, kUp, -kPi / 4, kPi / 4));
    halfProfile.append(GLine({1, 0, 2}, {0, 0, 2}));
    halfProfile.append(GLine({0, 0, 2}, {0, 0, 0}));
    Geometry solid;
    EXPECT_EQ(createRevolvedSolid({}, kUp, {&halfProfile, 1}, 0, 2 * kPi, solid), 0);
    return solid;
}
// A cube without its top.
Geometry openBox() {
    Geometry shell = cube({}, 2);
    for (const Face& face : std::as_const(shell).faces())
        if (face.getOutwardNormal().z > 0.9) {
            shell.removeFace(face);
            break;
        }
    return shell;
}

// Returns the solid as a shell of triangles, which many programs write.
Geometry triangulate(const Geometry& solid) {
    PolygonShell shell;
    std::vector<std::int32_t> pointIndices;
    for (const XYZ& point : solid.getFacets().points) pointIndices.push_back(shell.addPoint(point));
    for (const auto& [a, b, c] : solid.getFacets().triangles)
        EXPECT_EQ(shell.addFace({{pointIndices[a], pointIndices[b], pointIndices[c]}}), 0);
    return *shell.makeGeometry();
}

class Bodies : public OpenExport {
protected:
    struct Thing final : ElementKind<Thing> {};

    Bodies() { reader.getFileOwner() = file; }

    struct ImportedBody {
        std::string type;
        std::size_t items = 0;
        double volume = 0;
        BBox box;
    };
    // Imports the representation. Lengths are in feet.
    ImportedBody readBack(const IFCAnyHandle& representation) {
        reader.setLengthScale(1 / session.getLinearScale());
        ImportedBody imported{.type = getRepresentationTypeLabel(representation).toUtf8(),
                              .items = getItems(representation).size()};
        GRep rep;
        for (const IFCAnyHandle& item : getItems(representation))
            EXPECT_EQ(processIFCRepresentationItem(item, reader, {.group = &rep}), 0);
        EXPECT_EQ(rep.getBBox(imported.box), 0);
        imported.volume = rep.getVolume();
        return imported;
    }

    IFCAnyHandle write(const GNode& graphics, const BodyOptions& options = {},
                       IFCExportBodyParams* measures = nullptr) {
        const IFCAnyHandle body = exportBodyFromGNodes(
            session, element, getSolidsAndMeshesFromGRep(graphics, session.getCurrentExporter()), options, measures);
        EXPECT_TRUE(body.hasValue());
        return body;
    }

    const Element& element = document.add(std::make_unique<Thing>());
    IFCTransaction transaction{file};
    ItfImportExportInfo scale;
    ImportSession reader{nullptr, scale};    // reads the file that `session` writes
};

TEST_F(Bodies, KeepTheirVolume) {
    GRep twoCubes;
    twoCubes.attachSubNode(cube({}, 1).copy());
    twoCubes.attachSubNode(
        std::make_unique<GInstance>(std::make_shared<GRep>(twoCubes), Trf(kY, -kX, kUp, {10, 0, 0})));
    GRep withOpenShell(twoCubes);
    withOpenShell.attachSubNode(openBox().copy());
    // The barrel's cross section at height z has the area pi (2 - (z - 1)^2).
    const double barrelVolume = kPi * (4 - 2.0 / 3);
    const GPolyMesh ground({.points = {{0, 0, 0}, {3, 0, 0}, {0, 3, 1}}, .triangles = {{0, 1, 2}}});
    // A pane has a triangle for each side.
    const GPolyMesh pane({.points = {{0, 0, 0}, {3, 0, 0}, {0, 3, 1}}, .triangles = {{0, 1, 2}, {0, 2, 1}}});
    const Geometry lShape =
        prism({CurveLoop::polygon({{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {1, 2, 0}, {1, 1, 0}, {0, 1, 0}})}, 2);
    // A fin: more triangles on an edge that already has two.
    FacetedTopology withFin = cube({}, 3).getFacets();
    const Triangle triangle = withFin.triangles[0];
    withFin.triangles.push_back({triangle[0], triangle[1], 8});
    withFin.triangles.push_back({triangle[1], triangle[0], 8});
    withFin.triangles.push_back({triangle[0], triangle[1], 8});
    withFin.points.push_back({1, 1, 4});
    const GPolyMesh meshWithFin(withFin);
    // A pane beside the solid encloses nothing, and is left out.
    FacetedTopology withPane = hollowCube().getFacets();
    const int firstNewPoint = static_cast<int>(withPane.points.size());
    withPane.points.insert(withPane.points.end(), {{5, 0, 0}, {6, 0, 0}, {6, 0, 1}});
    withPane.triangles.insert(withPane.triangles.end(), {{firstNewPoint, firstNewPoint + 1, firstNewPoint + 2},
                                                         {firstNewPoint, firstNewPoint + 2, firstNewPoint + 1}});
    Geometry slantedLShape = lShape;
    ASSERT_EQ(slantedLShape.transform(Trf({0.6, 0, 0.8}, kY, {-0.8, 0, 0.6}, {})), 0);
    struct Case {
        const char* name;
        const GNode& graphics;
        const char* type;
        std::size_t items;
        double volume;
        XYZ max;
    };
    const Geometry hollow = hollowCube(), round = barrel(), open = openBox();
    // clang-format off
    const Case cases[] = {
        {"a cube",                  cube({1, 2, 3}, 1),  "SweptSolid",   1, 1,        {2, 3, 4}},
        {"an L-shape",              lShape,              "SweptSolid",   1, 6,        {2, 2, 2}},
        {"one made of triangles",   triangulate(lShape), "SweptSolid",   1, 6,        {2, 2, 2}},
        {"a slanted one",           slantedLShape,       "SweptSolid",   1, 6,        {1.2, 2, 2.8}},
        {"a hollow",                hollow,              "Brep",         1, 26,       {3, 3, 3}},
        {"a barrel",                round,               "Brep",         1, barrelVolume, {std::sqrt(2), std::sqrt(2), 2}},
        {"two cubes",               twoCubes,            "SweptSolid",   2, 2,        {10, 1, 1}},
        {"a closed mesh",           GPolyMesh(hollow.getFacets()), "Brep",         1, 26,       {3, 3, 3}},
        {"one beside a pane",       GPolyMesh(withPane), "Brep",         1, 26,       {3, 3, 3}},
        {"a mesh with a fin",       meshWithFin,         "SurfaceModel", 1, 27,       {3, 3, 4}},
        {"an open shell",           open,                "SurfaceModel", 1, 0,        {2, 2, 2}},
        {"an open one and cubes",   withOpenShell,       "SurfaceModel", 3, 2,        {10, 2, 2}},
        {"a pane",                  pane,                "SurfaceModel", 1, 0,        {3, 3, 1}},
        {"terrain",                 ground,              "SurfaceModel", 1, 0,        {3, 3, 1}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const ImportedBody imported = readBack(write(c.graphics));
        EXPECT_EQ(imported.type, c.type);
        EXPECT_EQ(imported.items, c.items);
        EXPECT_NEAR(imported.volume, c.volume, 1e-2 * c.volume);
        EXPECT_TRUE(vecAlmostEqual(imported.box.max, c.max, 1e-2)) << ::testing::PrintToString(imported.box.max);
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

// A block of 3 by 4 feet, 5 high, with a vertical hole, and a horizontal one that its extrusion can't include.
TEST_F(Bodies, ReturnTheMeasuresOfTheirExtrusion) {
    Geometry block = prism(
                 {CurveLoop::polygon({{0, 0, 0}, {3, 0, 0}, {3, 4, 0}, {0, 4, 0}}), square({2.25, 3, 0}, 0.5)}, 5),
             drill;
    const CurveLoop hole = CurveLoop::polygon({{1, -1, 1}, {2, -1, 1}, {2, -1, 2}, {1, -1, 2}});
    ASSERT_EQ(drill.extrudeCurveLoops({&hole, 1}, kY, 6), 0);
    ASSERT_EQ(booleanSolidsCopySecondOperand(block, drill, BooleanType::Difference), 0);

    IFCExportBodyParams measures;
    using namespace IFCDirectionsToTry;
    measures.setDirectionsToTry(X | Y | Z | Custom);
    EXPECT_THAT(measures.getDirectionsToTry(), ::testing::ElementsAre(3, 2, 0, 1));
    measures.setDirectionsToTry(Z);
    const ImportedBody imported = readBack(write(block, {.separateOpenings = true}, &measures));
    EXPECT_EQ(imported.type, "SweptSolid");
    EXPECT_NEAR(imported.volume, 60 - 1.25, 1e-6);
    const double foot = session.getLinearScale();
    EXPECT_NEAR(measures.getScaledLength(), 5 * foot, 1e-9);
    EXPECT_NEAR(measures.getScaledArea(), 11.75 * foot * foot, 1e-9);
    EXPECT_NEAR(measures.getScaledOuterPerimeter(), 14 * foot, 1e-9);
    EXPECT_NEAR(measures.getScaledInnerPerimeter(), 2 * foot, 1e-9);
    EXPECT_TRUE(measures.hasSlope());
    EXPECT_NEAR(measures.getScaledSlope(), 0, 1e-9);
    ASSERT_EQ(measures.getOpenings().size(), 1u);
    EXPECT_NEAR(measures.getOpenings()[0].getScaledExtrusionSize(), 4 * foot, 1e-9);
    { const IFCExportBodyParams discardedCopy = measures; }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ::testing::ElementsAre("This extrusion had openings that were not dealt with."));
    measures.clearOpenings();

    EXPECT_EQ(readBack(write(block, {}, &measures)).type, "Brep") << "as the caller wouldn't write the opening";
}

// The kind of an element determines which side of a box is its length. The cross section of an obliquely cut column is
// taken between its ends, and a ribbed slab has a mean thickness.
TEST_F(Bodies, AreMeasuredByTheKindOfTheirElement) {
    const auto block = [](double x, double y, double z, const XYZ& direction = kX) {
        Geometry solid = prism({CurveLoop::polygon({{0, 0, 0}, {x, 0, 0}, {x, y, 0}, {0, y, 0}})}, z);
        solid.place(Trf(direction, kY, vecCross(direction, kY), {}));
        return solid;
    };
    const auto extrudeAlongY = [](std::initializer_list<XYZ> profile, double depth) {
        Geometry solid;
        const CurveLoop loop = CurveLoop::polygon(profile);
        EXPECT_EQ(solid.extrudeCurveLoops({&loop, 1}, kY, depth), 0);
        return solid;
    };
    CurveLoop curvedBeam;
    curvedBeam.append(GArc({}, 9, kX, kY, 0, kPi / 2));
    curvedBeam.append(GLine(kY * 9, kY * 8));
    curvedBeam.append(GArc({}, 8, kY, kX, 0, kPi / 2));
    curvedBeam.append(GLine(kX * 8, kX * 9));
    const XYZ rising{0.8, 0, 0.6};
    const double slope = std::atan(0.75) * 180 / kPi;
    using enum IFCExportType;
    const struct {
        const char* name;
        Geometry solid;
        IFCExportType kind;
        double length, area, slope = -1;
    } cases[] = {
        {"a beam that lies", block(4, 0.5, 0.25), IfcBeam, 4, 0.125, 0},
        {"one that rises", block(4, 0.5, 0.25, rising), IfcMember, 4, 0.125, slope},
        {"a curved one", prism({curvedBeam}, 1), IfcBeam, 0, 0, 0},
        {"a low column", block(3, 3, 1), IfcColumn, 1, 9, 0},
        {"one that leans", block(1, 1, 4, rising), IfcColumn, 4, 1, slope},
        {"one with an oblique end", extrudeAlongY({{0, 0, 0}, {1, 0, 0}, {1, 0, 9}, {0, 0, 10}}, 1), IfcColumn, 10, 1,
         0},
        {"a sloping slab", block(5, 3, 0.25, rising), IfcSlab, 0.25, 15},
        {"with upright edges", extrudeAlongY({{0, 0, 0}, {4, 0, 3}, {4, 0, 3.5}, {0, 0, 0.5}}, 3), IfcRoof, 0.4, 15},
        {"with a rib",
         extrudeAlongY({{0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {2, 0, 0}, {2, 0, 1}, {4, 0, 1}, {4, 0, 1.5}, {0, 0, 1.5}},
                       10),
         IfcSlab, 0.75, 40},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        IFCExportBodyParams measures;
        EXPECT_EQ(getRepresentationTypeLabel(write(c.solid, {.kind = c.kind}, &measures)).toUtf8(), "SweptSolid");
        const double foot = session.getLinearScale();
        EXPECT_NEAR(measures.getScaledLength(), c.length * foot, 1e-6);
        EXPECT_NEAR(measures.getScaledArea(), c.area * foot * foot, 1e-6);
        if (c.slope < 0) continue;    // the slopes of slabs and roofs aren't checked
        EXPECT_NEAR(measures.getScaledSlope(), c.slope, 1e-6);
    }
    // Columns that share a type are extruded vertically or written as faces.
    IFCExportBodyParams columnMeasures;
    columnMeasures.setDirectionsToTry(IFCDirectionsToTry::Z);
    EXPECT_EQ(getRepresentationTypeLabel(write(cases[5].solid, {.kind = IfcColumn}, &columnMeasures)).toUtf8(), "Brep");
    EXPECT_NEAR(columnMeasures.getScaledLength(), 10 * session.getLinearScale(), 1e-6);
    // In IFC2x2 files, mullions are written as faces, but they are measured like extrusions.
    IFCExportBodyParams memberMeasures;
    EXPECT_EQ(
        getRepresentationTypeLabel(write(cases[1].solid, {.tryExtrusion = false, .kind = IfcMember}, &memberMeasures))
            .toUtf8(),
        "Brep");
    EXPECT_NEAR(memberMeasures.getScaledLength(), 4 * session.getLinearScale(), 1e-6);
    EXPECT_NEAR(memberMeasures.getScaledSlope(), slope, 1e-6);
}

TEST_F(Bodies, AreCollectedFaceByFace) {
    const Geometry ring = prism({square({}, 3), square({1, 1, 0}, 1)}, 2), round = barrel();
    const Trf up = Trf::translation({0, 0, 5});
    const auto faces = IFCAPIGeometryInfo::createFaceGeometryInfo(kVertexTolerance * session.getLinearScale());
    ExporterIFCUtils::traverseGRep(exporter, faces.get(), ring, {}, false, up);
    ExporterIFCUtils::traverseGRep(exporter, faces.get(), round, {10, 0, 0}, false);
    const std::vector<std::set<IFCAnyHandle>> faceSets = faces->getFaces();
    ASSERT_EQ(faceSets.size(), 2u);
    EXPECT_EQ(faceSets[0].size(), 10u);
    std::set<IFCAnyHandle> breps;
    for (const std::set<IFCAnyHandle>& set : faceSets)
        breps.insert(file.createFacetedBrep(file.createClosedShell(set)));
    const ImportedBody imported = readBack(file.createShapeRepresentation({}, "Body", "Brep", breps));
    EXPECT_NEAR(imported.volume, 16 + kPi * (4 - 2.0 / 3), 0.1);
    EXPECT_TRUE(vecAlmostEqual(imported.box.max, {10 + std::sqrt(2), 3, 7}, 1e-2))
        << ::testing::PrintToString(imported.box.max);

    const auto coarseFaces =
        IFCAPIGeometryInfo::createFaceGeometryInfo(kVertexTolerance * session.getLinearScale(), true);
    ExporterIFCUtils::traverseGRep(exporter, coarseFaces.get(), round, {}, false);
    EXPECT_LT(coarseFaces->getFaces().at(0).size() * 3, faceSets[1].size());

    const auto hollowCubeFaces = IFCAPIGeometryInfo::createFaceGeometryInfo(kVertexTolerance);
    ExporterIFCUtils::traverseGRep(exporter, hollowCubeFaces.get(), hollowCube(), {}, false);
    ASSERT_EQ(hollowCubeFaces->getFaces().size(), 2u) << "the outside and the hollow";

    const auto surfaces = IFCAPIGeometryInfo::createSurfaceGeometryInfo(kVertexTolerance);
    ExporterIFCUtils::traverseGRep(exporter, surfaces.get(), ring, {}, false);
    EXPECT_EQ(surfaces->getSurfaces().size(), 10u);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

}    // namespace
