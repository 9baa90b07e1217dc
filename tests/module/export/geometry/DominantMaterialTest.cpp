#include "module/export/geometry/DominantMaterial.h"

#include <gtest/gtest.h>

namespace {

constexpr ElementId kNone, kA{1}, kB{2};
using Materials = std::vector<ElementId>;

std::unique_ptr<Geometry> solidOf(const Materials& faceMaterials) {
    auto solid = std::make_unique<Geometry>();
    const CurveLoop square = CurveLoop::polygon({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}});
    EXPECT_EQ(solid->extrudeCurveLoops({&square, 1}, {0, 0, 1}, 1), 0);
    for (std::size_t i = 0; i < faceMaterials.size(); ++i) solid->faces()[i].setMaterialId(faceMaterials[i]);
    return solid;
}

TEST(DominantMaterial, IsThatOfMostFaces) {
    EXPECT_EQ(getDominantMaterialId(*solidOf({kA, kB, kB, kA})), kB) << "the first to occur twice";
    EXPECT_EQ(getDominantMaterialId(*solidOf({kA, kA, kB, kB})), kA);
    EXPECT_EQ(getDominantMaterialId(*solidOf({kNone, kNone, kNone, kB})), kB);
    EXPECT_EQ(getDominantMaterialId(*solidOf({})), kNone);
}

TEST(CommonMaterial, IsEmptyIfMaterialsDiffer) {
    // clang-format off
    // `meshes` has the material of each mesh, and `solids` the materials of the faces of each solid.
    struct Case { const char* name; Materials meshes; std::vector<Materials> solids; ElementId common; };
    const Case cases[] = {
        {"nothing",                          {},           {},         kNone},
        {"all equal",                        {kA, kA},     {{kA}},     kA},
        {"another mesh",                     {kA, kA, kB}, {{kA}},     kNone},
        {"a mesh without one",               {kNone, kA},  {{kA}},     kA},
        {"a mesh without, a solid with one", {kNone},      {{kB}},     kB},
        {"a solid without, after a mesh",    {kA},         {{}},       kNone},
        {"a solid without, before another",  {},           {{}, {kB}}, kB},
        {"a solid without, after another",   {},           {{kB}, {}}, kNone},
    };
    // clang-format on
    for (const Case& c : cases) {
        ElementShape shape;
        for (ElementId material : c.meshes) shape.meshes.emplace_back().setMaterialId(material);
        for (const Materials& faceMaterials : c.solids) shape.solids.push_back(solidOf(faceMaterials));
        EXPECT_EQ(getCommonMaterialId(shape), c.common) << c.name;
    }
}

}    // namespace
