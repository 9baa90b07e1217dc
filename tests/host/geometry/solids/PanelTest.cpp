#include <gmock/gmock.h>

#include "host/geometry/solids/Panel.h"

namespace {

constexpr int kPanelId = 7;

// Returns a panel along x, ten feet long, eight high and one thick, with the given ends.
Panel makePanel(const Panel::End& start = {{0, 0.5}, {0, -0.5}}, const Panel::End& end = {{10, 0.5}, {10, -0.5}}) {
    return Panel(Plane({1, 0, 0}, {0, 0, 1}, {0, -1, 0}, {}), {start, end}, 0, 8, kPanelId);
}

std::unique_ptr<Geometry> makeSolid(const Panel& panel) {
    auto solid = std::make_unique<Geometry>();
    panel.make(*solid);
    return solid;
}

}    // namespace

TEST(Panel, CutsOverlappingAreasOnlyOnce) {
    struct Case {
        const char* name;
        std::vector<std::pair<UV, UV>> cuts;
        double volume;
        std::size_t faces, pieces;
    };
    // clang-format off
    const Case cases[] = {
        {"nothing",               {},                                        80,           6,  1},
        {"a window",              {{{2, 3}, {5, 6}}},                        80 - 9,       10, 1},
        {"a door",                {{{2, 0}, {5, 7}}},                        80 - 21,      10, 1},
        {"from below the ground", {{{2, -1}, {5, 7}}},                       80 - 21,      10, 1},
        {"over the top",          {{{2, 6}, {5, 9}}},                        80 - 6,       10, 1},
        {"over an end",           {{{-1, 2}, {3, 4}}},                       80 - 6,       10, 1},
        {"over a corner",         {{{8, 6}, {12, 12}}},                      80 - 4,       8,  1},
        {"all the way up",        {{{2, -1}, {5, 9}}},                       80 - 24,      12, 2},
        {"two that overlap",      {{{2, 2}, {5, 5}}, {{4, 4}, {7, 7}}},      80 - 17,      14, 1},
        {"two side by side",      {{{2, 2}, {4, 5}}, {{4, 2}, {7, 5}}},      80 - 15,      10, 1},
        {"two apart by a hair",   {{{2, 2}, {4, 5}}, {{4.0001, 2}, {7, 5}}}, 80 - 15,      10, 1},
        {"two at one corner",     {{{2, 2}, {4, 4}}, {{4, 4}, {6, 6}}},      80 - 8,       14, 1},
        {"a window in the rest",  {{{0, 0}, {5, 9}}, {{6, 2}, {8, 4}}},      80 - 40 - 4,  10, 1},
        {"beside it",             {{{11, 2}, {12, 4}}},                      80,           6,  1},
        {"everything",            {{{-1, -1}, {12, 12}}},                    0,            0,  0},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Panel panel = makePanel();
        for (const auto& [a, b] : c.cuts) EXPECT_TRUE(panel.cut(b, a, 9));
        const std::unique_ptr<Geometry> solid = makeSolid(panel);
        EXPECT_EQ(solid->faces().size(), c.faces);
        const auto isLeftSide = [](const Face& face) { return face.getHist().kind == FaceHist::Start; };
        EXPECT_EQ(std::count_if(solid->faces().begin(), solid->faces().end(), isLeftSide), c.pieces);
        EXPECT_NEAR(solid->getVolume(), c.volume, 1e-3);
        EXPECT_FALSE(solid->isGeometryOpen());
        EXPECT_NEAR(solid->getFacets().getVolume(), c.volume, 1e-3);    // the faces point outwards
        EXPECT_TRUE(solid->getFacets().getBoundaries().empty());
    }
}

TEST(Panel, MayHaveManyNarrowCuts) {
    Panel panel = makePanel();
    constexpr int kHoleCount = 1200;
    for (int i = 0; i < kHoleCount; ++i) ASSERT_TRUE(panel.cut({i * 0.008 + 0.1, 2}, {i * 0.008 + 0.104, 3}, i));
    EXPECT_NEAR(makeSolid(panel)->getVolume(), 80 - kHoleCount * 0.004, 1e-6);
}

TEST(Panel, CanHaveMitredAndPointedEnds) {
    // The mitre at the start doesn't change the volume. The point at the end adds a triangle of half a square foot.
    const Panel::End mitredEnd{{-0.5, 0.5}, {0.5, -0.5}}, pointedEnd{{10, 0.5}, {11, 0}, {10, -0.5}};
    Panel panel = makePanel(mitredEnd, pointedEnd);
    EXPECT_NEAR(makeSolid(panel)->getVolume(), (10 + 0.5) * 8, 1e-9);
    EXPECT_EQ(makeSolid(panel)->faces().size(), 7u);

    // Cuts must either stay clear of an end or go all the way past it.
    EXPECT_FALSE(panel.cut({0, 2}, {3, 4}, 9));
    EXPECT_FALSE(panel.cut({8, 2}, {10.5, 4}, 9));
    EXPECT_NEAR(makeSolid(panel)->getVolume(), 84, 1e-9);
    EXPECT_TRUE(panel.cut({1, 2}, {4, 5}, 9));
    EXPECT_NEAR(makeSolid(panel)->getVolume(), 84 - 9, 1e-9);
    EXPECT_TRUE(panel.cut({9, 6}, {12, 9}, 9));
    EXPECT_NEAR(makeSolid(panel)->getVolume(), 84 - 9 - 1.5 * 2, 1e-9);
    EXPECT_TRUE(makeSolid(panel)->getFacets().getBoundaries().empty());
}

TEST(Panel, KeepsTheSourcesOfItsFaces) {
    Panel panel = makePanel();
    panel.cut({2, 0}, {5, 7}, 9);
    std::map<int, double> areaBySource;
    double endArea = 0;
    const std::unique_ptr<Geometry> solid = makeSolid(panel);
    for (const Face& face : solid->faces()) {
        areaBySource[face.getHist().madeBy] += face.getArea();
        if (face.getHist().kind == Panel::kEndFace) endArea += face.getArea();
    }
    EXPECT_NEAR(areaBySource[9], 7 + 3 + 7, 1e-9);                                // two jambs and a lintel
    EXPECT_NEAR(areaBySource[kPanelId], 2 * (80 - 21) + 2 * 8 + 10 + 7, 1e-9);    // sides, ends, top, bottom
    EXPECT_NEAR(endArea, 16, 1e-9);
}

// The slope of a gable continues to the tip of a mitre.
TEST(Panel, CanHaveAGable) {
    const auto corner = [](double u, double v, int end = -1) {
        return PanelCorner{{u, v}, {FaceHist::Side, kPanelId, 0}, end};
    };
    Panel panel = makePanel({{-0.5, 0.5}, {0.5, -0.5}});
    panel.addPiece({{corner(0, 0), corner(10, 0, 1), corner(10, 5), corner(5, 10), corner(0, 5, 0)}});
    EXPECT_FALSE(panel.cut({2, 2}, {3, 3}, 9));
    const std::unique_ptr<Geometry> solid = makeSolid(panel);
    // At the mitre, the panel is 5 + u high, so it gains less before u = 0 than it loses after.
    EXPECT_NEAR(solid->getVolume(), 75 - 1. / 24, 1e-9);
    EXPECT_TRUE(solid->getFacets().getBoundaries().empty());
    BBox box;
    solid->computeBBoxes(box);
    EXPECT_DOUBLE_EQ(box.min.x, -0.5);
    EXPECT_DOUBLE_EQ(box.max.z, 10);
}
