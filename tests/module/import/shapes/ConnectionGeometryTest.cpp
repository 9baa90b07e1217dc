#include "module/import/shapes/ConnectionGeometry.h"

#include "tests/module/import/shapes/StepGeometry.h"

namespace {

class Connections : public StepGeometry {
protected:
    int surface(int shape) { return add("IFCCONNECTIONSURFACEGEOMETRY(#%d,$)", shape); }
    int curve(int shape) { return add("IFCCONNECTIONCURVEGEOMETRY(#%d,$)", shape); }

    // A vertical plane at x = 7. Its x axis is along y, and its y axis points up.
    const int plane = add("IFCPLANE(#%d)", add("IFCAXIS2PLACEMENT3D(#%d,#%d,#%d)", point({7, 1, 0}),
                                               direction({1, 0, 0}), direction({0, 1, 0})));
    const int wallOutline = polyline({{0, 0, 0}, {4, 0, 0}, {4, 2.5, 0}, {0, 2.5, 0}, {0, 0, 0}});
    const int corner = polyline({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}});
    const int line = add("IFCLINE(#%d,#%d)", point({0, 0, 0}), add("IFCVECTOR(#%d,1.)", direction({1, 0, 0})));
    const int cornerProfile = add("IFCARBITRARYOPENPROFILEDEF(.CURVE.,$,#%d)", corner);
    // The x axis of `turned` is along y.
    const int turned = placement({10, 0, 1}, {0, 1, 0}), up = direction({0, 0, 1});
};

TEST_F(Connections, AreOutlinesOfSurfacesOrCurves) {
    const int hole = polyline({{1, 1, 0}, {2, 1, 0}, {2, 2, 0}, {1, 2, 0}, {1, 1, 0}}), alongX = direction({1, 0, 0});
    const int circle = add("IFCCIRCLEPROFILEDEF(.CURVE.,$,#%d,2.)",
                           add("IFCAXIS2PLACEMENT2D(#%d,$)", add("IFCCARTESIANPOINT((0.,0.))")));
    // clang-format off
    struct Case { const char* name; int geometry; std::size_t outlines; int sides; bool isOpen; XYZ low, high; };
    const Case cases[] = {
        {"plane",                 surface(add("IFCCURVEBOUNDEDPLANE(#%d,#%d,())", plane, wallOutline)),                       1, 4, false, {7, 1, 0},  {7, 5, 2.5}},
        {"plane with holes",      surface(add("IFCCURVEBOUNDEDPLANE(#%d,#%d,(#%d,#%d))", plane, wallOutline, line, hole)),    2, 4, false, {7, 1, 0},  {7, 5, 2.5}},
        {"drawn curve",           surface(add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,2.5)", cornerProfile, turned, up)),    1, 6, false, {7, 0, 1},  {10, 4, 3.5}},
        {"drawn along its frame", surface(add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,2.)", cornerProfile, turned, alongX)), 1, 6, false, {7, 0, 1},  {10, 6, 1}},
        {"drawn circle",          surface(add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,2.5)", circle, turned, up)),           2, 2, false, {8, -2, 1}, {12, 2, 3.5}},
        {"curve",                 curve(corner),                                                                              1, 2, true,  {0, 0, 0},  {4, 3, 0}},
    };
    // clang-format on
    const int pointConnection = add("IFCCONNECTIONPOINTGEOMETRY(#%d,$)", point({1, 2, 3}));
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<CurveLoop> outlines;
        EXPECT_EQ(processIFCConnectionGeometry(entity(c.geometry), session(), outlines), 0);
        ASSERT_EQ(outlines.size(), c.outlines);
        EXPECT_EQ(outlines[0].numCurves(), c.sides);
        EXPECT_EQ(outlines[0].isOpen(), c.isOpen);
        EXPECT_TRUE(outlines[0].isValid());
        BBox box;
        for (const CurveLoop& outline : outlines) box.add(outline.getBBox());
        EXPECT_THAT(box.min / kFeetPerMetre, Near(c.low));
        EXPECT_THAT(box.max / kFeetPerMetre, Near(c.high));
    }
    std::vector<CurveLoop> none;
    EXPECT_EQ(processIFCConnectionGeometry(entity(pointConnection), session(), none), 0);
    EXPECT_TRUE(none.empty());
}

TEST_F(Connections, WithoutAnOutlineAreRefused) {
    const int cylinder = add("IFCCYLINDRICALSURFACE(#%d,1.)", turned), nextNumber = last + 1;
    const int cases[] = {
        add("IFCCONNECTIONSURFACEGEOMETRY(#%d,$)", nextNumber),    // refers to itself
        add("IFCCONNECTIONSURFACEGEOMETRY($,$)"),
        surface(plane),
        surface(add("IFCCURVEBOUNDEDPLANE(#%d,#%d,())", cylinder, wallOutline)),
        surface(add("IFCCURVEBOUNDEDPLANE($,#%d,())", wallOutline)),
        surface(add("IFCCURVEBOUNDEDPLANE(#%d,#%d,())", plane, line)),
        surface(add("IFCCURVEBOUNDEDPLANE(#%d,$,$)", plane)),
        surface(add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,$,2.5)", cornerProfile, turned)),
        surface(add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,1.E308)", cornerProfile, turned, up)),
        surface(add("IFCSURFACEOFLINEAREXTRUSION($,$,#%d,2.5)", up)),
        curve(line),
        add("IFCCONNECTIONCURVEGEOMETRY($,$)"),
    };
    open();
    for (const int geometry : cases) {
        SCOPED_TRACE(geometry);
        std::vector<CurveLoop> outlines;
        EXPECT_NE(processIFCConnectionGeometry(entity(geometry), session(), outlines), 0);
        EXPECT_TRUE(outlines.empty());
    }
}

}    // namespace
