#include "module/export/geometry/SurfaceModels.h"

#include "host/document/display/GGroup.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::ElementsAre;

class SurfaceModels : public OpenExport {
protected:
    struct Thing final : ElementKind<Thing> {};

    const Element& element = document.add(std::make_unique<Thing>());
    IFCTransaction transaction{file};
};

TEST_F(SurfaceModels, OfTheGroundHaveItsEdgesAsFootPrint) {
    const FacetedTopology slope{.points = {{0, 0, 0}, {3, 0, 0}, {3, 3, 1}, {0, 3, 1}}, .triangles = {{0, 1, 2}, {0, 2, 3}}};
    GRep ground;
    IFCAnyHandleOwner body, footPrint;
    EXPECT_NE(createFaceBasedSurfaceModelShape(session, element, ground, ShapeKind::Facetation, body, &footPrint), 0);
    EXPECT_EQ(file.getEDMModel().getEntityCount(IFCEntityType::IfcRepresentationItem, IFCSubtypes::Include), 0);

    ground.attachSubNode(std::make_unique<GPolyMesh>(slope));
    ground.attachSubNode(std::make_unique<GPolyMesh>(slope));
    ASSERT_EQ(createFaceBasedSurfaceModelShape(session, element, ground, ShapeKind::Facetation, body, &footPrint), 0);
    EXPECT_EQ(body.ptr().getString("RepresentationIdentifier"), "Facetation");
    EXPECT_EQ(file.getEDMModel().getEntityCount(IFCEntityType::IfcFace, IFCSubtypes::Include), 4);
    EXPECT_EQ(footPrint.ptr().getString("RepresentationIdentifier"), "FootPrint");
    EXPECT_EQ(getItems(footPrint.ptr()).size(), 2u);
    body.use();
    footPrint.use();
}

TEST_F(SurfaceModels, BoundRooms) {
    IFCAnyHandle side;
    ASSERT_EQ(createExtrudedSurfaceFromCurve(session, GLine({0, 0, 4}, {10, 0, 4}), {0, 0, 1}, 2, 3, side), 0);
    const IFCAnyHandle surface = side.get("SurfaceOnRelatingElement");
    EXPECT_THAT(getCartesianPointXYZ(surface.get("Position").get("Location")), Near(XYZ(0, 0, 0.3048)));
    EXPECT_EQ(surface.getReal("Depth"), 2);

    EXPECT_NE(createExtrudedSurfaceFromCurve(session, GArc({}, 1, {1, 0, 0}, {0, 1, 0}), {0, 0, 1}, 2, 0, side), 0);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: Expected 1 bounded profileCurve, found 1 (if 1, unbounded)"));
}

}  // namespace
