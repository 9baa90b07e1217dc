/*
 * Reads bounded planes and extruded surfaces with processIFCRepresentationItem and compares their
 * area, volume and bounding box with values worked out by hand in metres. The fixture's members
 * add the shared entities while it is constructed. Each test then adds its own items and calls
 * open() before it reads them one by one into a new group. Items without a finite extent must give
 * an error and leave the group empty.
 */
#include "module/import/shapes/Surfaces.h"

#include "host/document/display/GGroup.h"
#include "module/import/shapes/RepresentationReader.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/import/shapes/StepGeometry.h"

namespace {

// The members add their entities in the order of declaration, so a profile has to follow the curve
// it refers to.
class Surfaces : public StepGeometry {
protected:
    const int plane = add("IFCPLANE(#%d)", placement({1, 2, 3}));
    const int outline = polyline({{0, 0, 0}, {4, 0, 0}, {4, 2, 0}, {0, 2, 0}, {0, 0, 0}});
    const int hole = polyline({{1, 1, 0}, {2, 1, 0}, {2, 1.5, 0}, {1, 1.5, 0}, {1, 1, 0}});
    const int corner = polyline({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}});
    const int openProfile = add("IFCARBITRARYOPENPROFILEDEF(.CURVE.,$,#%d)", corner),
              closedProfile = add("IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#%d)", outline);
    const int position = placement({1, 2, 3}), up = direction({0, 0, 1});
};

TEST_F(Surfaces, HaveTheSizeOfTheirOutlines) {
    struct Case {
        const char* name;
        int item;
        double area, volume;
        XYZ high;
    };
    // The outline measures 4 * 2 = 8, and the hole takes away 1 * 0.5. The open profile is 4 + 3 =
    // 7 long, and 7 * 2.5 = 17.5. The closed one gives a solid with two ends of 8 and sides of 12
    // * 2.5 = 30, together 46, and a volume of 8 * 2.5 = 20.
    const Case cases[] = {
        {"plane", add("IFCCURVEBOUNDEDPLANE(#%d,#%d,())", plane, outline), 8, 0, {5, 4, 3}},
        {"plane with hole", add("IFCCURVEBOUNDEDPLANE(#%d,#%d,(#%d))", plane, outline, hole), 7.5, 0, {5, 4, 3}},
        {"extruded line",
         add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,2.5)", openProfile, position, up),
         17.5,
         0,
         {5, 5, 5.5}},
        {"extruded area",
         add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,2.5)", closedProfile, position, up),
         46,
         20,
         {5, 4, 5.5}},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup shapes;
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &shapes}), 0);
        ASSERT_EQ(shapes.numSubNodes(), 1);
        const auto& surface = dynamic_cast<const Geometry&>(*shapes.getSubNode(0));
        // The geometry is in feet, so an area takes the factor twice and a volume three times.
        EXPECT_NEAR(surface.getArea() * kFoot * kFoot, c.area, 1e-9);
        EXPECT_NEAR(surface.getVolume() * kFoot * kFoot * kFoot, c.volume, 1e-9);
        BBox box;
        EXPECT_EQ(surface.computeBBoxes(box), 0);
        // Every outline starts at its own origin, so the lowest corner is the placement's origin.
        EXPECT_THAT(box.min * kFoot, Near(XYZ(1, 2, 3)));
        EXPECT_THAT(box.max * kFoot, Near(c.high));
    }
}

TEST_F(Surfaces, AreRefusedIfInvalid) {
    // A boundary that is an endless line, an extrusion of no height, and a plane without any
    // boundary.
    const int cases[] = {
        add("IFCCURVEBOUNDEDPLANE(#%d,#%d,())", plane,
            add("IFCLINE(#%d,#%d)", point({0, 0, 0}), add("IFCVECTOR(#%d,1.)", up))),
        add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,0.)", openProfile, position, up),
        plane,
    };
    open();
    for (const int item : cases) {
        SCOPED_TRACE(item);
        GGroup shapes;
        EXPECT_NE(processIFCRepresentationItem(entity(item), session(), {.group = &shapes}), 0);
        EXPECT_EQ(shapes.numSubNodes(), 0);
    }
}

}    // namespace
