#include "module/export/geometry/SurfaceModels.h"

#include "ExporterIFCUtils.h"
#include "host/base/Exceptions.h"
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

TEST_F(SurfaceModels, HaveTheirEdgesAsFootPrint) {
    const FacetedTopology slopingMesh{.points = {{0, 0, 0}, {3, 0, 0}, {3, 3, 1}, {0, 3, 1}},
                                      .triangles = {{0, 1, 2}, {0, 2, 3}}};
    GRep ground;
    EXPECT_FALSE(createFaceBasedSurfaceModelShape(session, element, ground).body.hasValue());
    EXPECT_EQ(file.getEDMModel().getEntityCount(IFCEntityType::IfcRepresentationItem, IFCSubtypes::Include), 0);

    ground.attachSubNode(std::make_unique<GPolyMesh>(slopingMesh));
    ground.attachSubNode(std::make_unique<GPolyMesh>(slopingMesh));
    const auto [body, footPrint] = createFaceBasedSurfaceModelShape(session, element, ground);
    EXPECT_EQ(body.getString("RepresentationIdentifier"), "Facetation");
    EXPECT_EQ(file.getEDMModel().getEntityCount(IFCEntityType::IfcFace, IFCSubtypes::Include), 4);
    EXPECT_EQ(footPrint.getString("RepresentationIdentifier"), "FootPrint");
    EXPECT_EQ(getItems(footPrint).size(), 2u);
}

TEST_F(SurfaceModels, SurfacesOfRoomBoundariesNeedBoundedCurves) {
    const IFCAnyHandle connection =
        ExporterIFCUtils::createExtrudedSurfaceFromCurve(exporter, GLine({0, 0, 4}, {10, 0, 4}), {0, 0, 1}, 2, 3);
    const IFCAnyHandle surface = connection.get("SurfaceOnRelatingElement");
    EXPECT_THAT(getCartesianPointXYZ(surface.get("Position").get("Location")), Near(XYZ(0, 0, 0.3048)));
    EXPECT_EQ(surface.getReal("Depth"), 2);

    EXPECT_THROW(
        ExporterIFCUtils::createExtrudedSurfaceFromCurve(exporter, GArc({}, 1, {1, 0, 0}, {0, 1, 0}), {0, 0, 1}, 2, 0),
        InvalidOperationException);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: Expected 1 bounded profileCurve, found 1 (if 1, unbounded)"));
}

}    // namespace
