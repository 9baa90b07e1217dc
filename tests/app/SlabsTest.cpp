// Floors, roofs and ceilings with several outlines.
#include <gmock/gmock.h>

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Parameters.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/app/ExportTest.h"

namespace {

// A slab of 4 by 3 m with a hole of 1 by 1 m, and one of 2 by 3 m, both 0.2 m thick and on the upper floor.
TEST_F(ExportTest, EachOuterLoopIsASlab) {
    const std::unique_ptr<ADocument> document = createNewProject();
    document->add(std::make_unique<Level>("Ground", 0));
    const ElementId upper = document->add(std::make_unique<Level>("Upper", 3 * kFeetPerMetre)).getId();
    const auto rectangle = [](double x, double width, double depth) {
        return CurveLoop::polygon({XYZ(x, 0.5, 0) * kFeetPerMetre, XYZ(x + width, 0.5, 0) * kFeetPerMetre,
                                   XYZ(x + width, 0.5 + depth, 0) * kFeetPerMetre,
                                   XYZ(x, 0.5 + depth, 0) * kFeetPerMetre});
    };
    std::vector<CurveLoop> loops{rectangle(0, 4, 3), rectangle(5, 2, 3), rectangle(1, 1, 1)};
    loops[2].move({0, kFeetPerMetre, 0});
    FloorAttributes& type = document->add(std::make_unique<FloorAttributes>(0));
    type.setCompoundStructure(CompoundStructure({{0.2 * kFeetPerMetre, MaterialFunctionAssignment::Structure, {}}}));
    Floor& floor = document->add(
        std::make_unique<Floor>(type.getId(), createSketchForCurveLoops(*document, loops)->getId(), upper));
    ASSERT_EQ(floor.addParam(FIRE_RATING, ParameterValue(AString("REI 60"))), 0);
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
    for (const char* file : {"out.ifc", "again.ifc"}) {
        SCOPED_TRACE(file);
        expectValid(folder / file);
        EXPECT_THAT(list(file, "IfcSlab", {LevelName, Volume, Top}),
                    ::testing::UnorderedElementsAre("Upper 2.2 3.0000", "Upper 1.2 3.0000"));
        EXPECT_EQ(count("IFCOPENINGELEMENT(", file), 1);
        EXPECT_EQ(count("IFCQUANTITYVOLUME('GrossVolume'", file), 2);
        EXPECT_EQ(count("IFCMATERIALLAYERSETUSAGE(", file), 2);
        EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('FireRating',$,IFCLABEL('REI 60')", file), 1);
    }

    const ParamDef exportAsParam{.caption = "IFCExportAs", .type = ParamType::Text, .group = PG_IFC};
    ASSERT_EQ(floor.addParam(document->add(std::make_unique<ParamElemProject>(exportAsParam)).getId(),
                             ParameterValue(AString("IfcFooting"))),
              0);
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    EXPECT_EQ(count("IFCFOOTING("), 2);
    EXPECT_EQ(count("IFCQUANTITYVOLUME('GrossVolume'"), 2) << "foundations have one, too";
}

// Each slab is 4 by 3 m in plan and 0.2 m thick, and rises by 30 degrees from the upper floor. The last one has a
// skylight of 1 by 1 m.
TEST_F(ExportTest, RoofsHaveSlopedSlabs) {
    const double slope = std::tan(kPi / 6);
    const auto rectangle = [](double x, double y, double width, double depth) {
        const XYZ corner = XYZ(x, y, 0) * kFeetPerMetre, along(width * kFeetPerMetre, 0, 0),
                  across(0, depth * kFeetPerMetre, 0);
        return CurveLoop::polygon({corner, corner + along, corner + along + across, corner + across});
    };
    const std::vector<CurveLoop> oneOutline{rectangle(0, 0, 4, 3)},
        twoOutlines{rectangle(0, 0, 4, 3), rectangle(0, 5, 4, 3)};
    const std::string wholeSlab = "Upper 2.77128 3.0000 5.5403", slabWithHole = "Upper 2.54034 3.0000 5.5403";
    struct Case {
        const std::vector<CurveLoop>& outlines;
        CurveLoop skylight;
        std::vector<std::string> slabs;
    };
    for (const auto& [outlines, skylight, slabs] :
         {Case{oneOutline, rectangle(1, 1, 1, 1), {slabWithHole}},
          Case{twoOutlines, rectangle(1, 6, 1, 1), {wholeSlab, slabWithHole}}}) {
        const std::unique_ptr<ADocument> document = createNewProject();
        document->add(std::make_unique<Level>("Ground", 0));
        const ElementId upper = document->add(std::make_unique<Level>("Upper", 3 * kFeetPerMetre)).getId();
        Sketch* const sketch = createSketchForCurveLoops(*document, outlines);
        addGCurveToSketchAsCurveElem(GLine(XYZ(), XYZ(4 * kFeetPerMetre, 0, 0)), *sketch)
            ->setUserData(std::make_unique<SlopeCurveData>(0, 4 * slope * kFeetPerMetre));
        const ElementId type = document->add(std::make_unique<RoofAttributes>(0.2 * kFeetPerMetre)).getId();
        const ElementId roof = document->add(std::make_unique<ProfileRoof>(type, sketch->getId(), upper)).getId();
        ASSERT_TRUE(Opening::create(*document, createSketchForCurveLoops(*document, {&skylight, 1})->getId(), roof));
        ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
        ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
        for (const char* file : {"out.ifc", "again.ifc"}) {
            SCOPED_TRACE(file);
            expectValid(folder / file);
            EXPECT_THAT(list(file, "IfcSlab", {LevelName, Volume, Bottom, Top}),
                        ::testing::UnorderedElementsAreArray(slabs));
            EXPECT_EQ(count("IFCROOF(", file), 1);
            EXPECT_EQ(count("IFCOPENINGELEMENT(", file), 1);
            EXPECT_EQ(count("IFCQUANTITYLENGTH('Depth',$,$,0.757", file), 1) << "0.2 m / cos 30°, in feet";
        }
    }
}

// The second ceiling consists of two pieces, and each of them gets its own area. Areas are in square feet.
TEST_F(ExportTest, CeilingsHaveAnAreaAndAFinish) {
    const std::unique_ptr<ADocument> document = createNewProject();
    const ElementId paint = document->getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Paint"});
    document->getElementAs<HostObjAttr>(document->getDefaultTypeId(OST_Ceilings))
        ->setCompoundStructure(CompoundStructure(
            {{.width = 0.5}, {.width = 0.01, .function = MaterialFunctionAssignment::Finish1, .materialId = paint}}));
    const ElementId ground = document->add(std::make_unique<Level>("Ground", 0)).getId();
    const auto rectangle = [](double x, double width) {
        return CurveLoop::polygon({{x, 0, 0}, {x + width, 0, 0}, {x + width, 3, 0}, {x, 3, 0}});
    };
    for (const std::vector<CurveLoop>& outlines : {std::vector{rectangle(0, 4)}, {rectangle(10, 5), rectangle(20, 6)}})
        document->add(std::make_unique<Ceiling>(document->getDefaultTypeId(OST_Ceilings),
                                                createSketchForCurveLoops(*document, outlines)->getId(), ground));
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    EXPECT_EQ(count("IFCPROPERTYSINGLEVALUE('Finish',$,IFCLABEL('Paint;'),$)"), 1) << "shared by all three";
    ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
    for (const char* file : {"out.ifc", "again.ifc"}) {
        SCOPED_TRACE(file);
        expectValid(folder / file);
        EXPECT_EQ(count("IFCCOVERING(", file), 3);
        for (const char* area : {"12.", "15.", "18."})
            EXPECT_EQ(count(std::string("IFCQUANTITYAREA('GrossCeilingArea',$,$,") + area, file), 1) << area;
    }
}

// A floor may consist of several parts, and a shaft cuts each of them that it reaches. An island in a hole of the
// sketch is another part, which may itself have a hole.
TEST_F(ExportTest, ShaftsAndHolesCutThePartsOfAFloor) {
    const auto rectangle = [](double x, double y, double width, double depth) {
        return CurveLoop::polygon({XYZ(x, y, 0) * kFeetPerMetre, XYZ(x + width, y, 0) * kFeetPerMetre,
                                   XYZ(x + width, y + depth, 0) * kFeetPerMetre, XYZ(x, y + depth, 0) * kFeetPerMetre});
    };
    const struct {
        const char* name;
        std::vector<CurveLoop> outlines, shafts;
        std::vector<std::string> volumes;
    } cases[] = {
        {"a shaft", {rectangle(0, 0, 2, 3), rectangle(2.5, 0, 2, 3)}, {rectangle(1.5, 1, 2, 1)}, {"1.1", "1"}},
        {"a wide one", {rectangle(0, 0, 2, 3), rectangle(2.5, 0, 2, 3)}, {rectangle(-1, 1, 7, 1)}, {"0.8", "0.8"}},
        {"a slot across boards",
         {rectangle(0, 0, 0.2, 5), rectangle(0.5, 0, 0.2, 5)},
         {rectangle(-3, 1, 8, 0.2)},
         {"0.192", "0.192"}},
        {"a hole at an edge",
         {rectangle(0, 0, 2, 3), rectangle(0, 1, 1, 1), rectangle(2.5, 0, 2, 3)},
         {},
         {"1", "1.2"}},
        {"an island",
         {rectangle(0, 0, 9, 9), rectangle(1, 1, 7, 7), rectangle(2, 2, 5, 5), rectangle(3, 3, 3, 3)},
         {},
         {"6.4", "3.2"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const std::unique_ptr<ADocument> document = createNewProject();
        const ElementId ground = document->add(std::make_unique<Level>("Ground", 0)).getId();
        const ElementId type = document->add(std::make_unique<FloorAttributes>(0.2 * kFeetPerMetre)).getId();
        const Floor& floor = document->add(
            std::make_unique<Floor>(type, createSketchForCurveLoops(*document, c.outlines)->getId(), ground));
        for (const CurveLoop& shaft : c.shafts)
            ASSERT_TRUE(
                Opening::create(*document, createSketchForCurveLoops(*document, {&shaft, 1})->getId(), floor.getId()));
        ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
        expectValid(folder / "out.ifc");
        EXPECT_THAT(list("out.ifc", "IfcSlab", {Volume}), ::testing::UnorderedElementsAreArray(c.volumes));
    }
}

}    // namespace
