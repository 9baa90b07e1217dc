#include "module/export/geometry/ElementShape.h"

#include "host/document/display/GGroup.h"
#include "tests/module/common/Near.h"

namespace {

Geometry block(const XYZ& at, double height) {
    Geometry solid;
    const CurveLoop base = CurveLoop::polygon({at, at + XYZ(1, 0, 0), at + XYZ(1, 1, 0), at + XYZ(0, 1, 0)});
    EXPECT_EQ(solid.extrudeCurveLoops({&base, 1}, {0, 0, 1}, height), 0);
    return solid;
}

BBox boxOf(const Geometry& solid) {
    BBox box;
    EXPECT_EQ(solid.computeBBoxes(box), 0);
    return box;
}

TEST(ElementShape, IsSplitIntoSolidsAndMeshes) {
    Geometry twoBlocks = block({}, 1);
    twoBlocks.addGeometry(block({5, 0, 0}, 2));
    auto symbol = std::make_shared<GRep>();
    symbol->attachSubNode(twoBlocks.copy());
    FamElemVisibility visibility(false);
    visibility.set(FamElemVisibility::Plan, true);
    GFilter planOnly(visibility);
    planOnly.attachSubNode(twoBlocks.copy());
    symbol->attachSubNode(planOnly.copyNode());
    GRep graphics;
    graphics.attachSubNode(std::make_unique<GInstance>(symbol, Trf::translation({10, 0, 0})));
    const GPolyMesh triangle({.points = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, .triangles = {{0, 1, 2}}});
    graphics.attachSubNode(triangle.copyNode());

    const Trf mirrored({-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {});
    const ElementShape shape = getSolidsAndMeshesFromGRep(graphics, {}, mirrored);
    ASSERT_EQ(shape.solids.size(), 2u);
    EXPECT_THAT(boxOf(*shape.solids[0]).min, Near(XYZ(-11, 0, 0)));
    EXPECT_THAT(boxOf(*shape.solids[1]).max, Near(XYZ(-15, 1, 2)));
    EXPECT_GT(shape.solids[0]->getFacets().getVolume(), 0);
    ASSERT_EQ(shape.meshes.size(), 1u);
    const FacetedTopology& facets = shape.meshes[0].getFacetedTopology();
    const auto& [a, b, c] = facets.triangles[0];
    EXPECT_GT(vecCross(facets.points[b] - facets.points[a], facets.points[c] - facets.points[a]).z, 0)
        << "it still faces upwards";
}

TEST(ElementShape, IsClippedToARangeOfHeight) {
    // clang-format off
    // A block that begins at the height `from` is clipped to the range from `bottom` to `top`.
    struct Case { const char* name; double from, height, bottom, top, remainingVolume; };
    const Case cases[] = {
        {"within",         12, 3,  10, 20, 3},
        {"from below",     0,  15, 10, 20, 5},
        {"beyond both",    0,  30, 10, 20, 10},
        {"below",          0,  10, 10, 20, 0},
        {"above",          25, 5,  10, 20, 0},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        ElementShape shape = getSolidsAndMeshesFromGRep(block({0, 0, c.from}, c.height), {});
        clipToRange(shape, {c.bottom, c.top});
        double volume = 0;
        for (const auto& solid : shape.solids) volume += solid->getVolume();
        EXPECT_NEAR(volume, c.remainingVolume, 1e-6);
        EXPECT_EQ(shape.isEmpty(), c.remainingVolume == 0);
    }
}

}    // namespace
