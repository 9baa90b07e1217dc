// Extruded solids that exports write from outlines.
#include "module/export/geometry/ExtrudedSolids.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/StyleSettings.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/RepresentationReader.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

using ::testing::IsEmpty;
const Plane kFront{kX, kUp, -kY, {}}, kUnderside{kX, -kY, -kUp, {}};

CurveLoop parallelogram(const XYZ& corner, const XYZ& side1, const XYZ& side2) {
    return CurveLoop::polygon({corner, corner + side1, corner + side1 + side2, corner + side2});
}
CurveLoop flipped(CurveLoop loop) {
    loop.flip();
    return loop;
}
// A rectangle of 4 by 2 feet with half a circle at its right end.
CurveLoop roundedAtEnd() {
    CurveLoop loop;
    loop.append(GLine({0, 0, 0}, {4, 0, 0}));
    loop.append(GArc({4, 1, 0}, 1, -kY, kX, 0, kPi));
    loop.append(GLine({4, 2, 0}, {0, 2, 0}));
    loop.append(GLine({0, 2, 0}, {0, 0, 0}));
    return loop;
}
CurveLoop triangle() { return CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {0, 3, 0}}); }

class ExtrudedSolids : public OpenExport {
protected:
    struct Thing final : ElementKind<Thing> {};

    ExtrudedSolids() { reader.getFileOwner() = file; }

    // The depth is in feet.
    IFCAnyHandle extrude(const std::vector<CurveLoop>& loops, const Plane& plane, const XYZ& direction, double depth) {
        std::vector<const CurveLoop*> outlines;
        for (const CurveLoop& loop : loops) outlines.push_back(&loop);
        return file.createExtrudedSolidFromCurveLoop(exporter, &element, OST_Walls, outlines, plane, direction,
                                                     depth * session.getLinearScale());
    }

    // Imports the solid. Lengths are in feet.
    void readBack(const IFCAnyHandle& solid, BBox& box, double& volume) {
        reader.setLengthScale(1 / session.getLinearScale());
        reader.setAngleScale(kPi / 180);
        GGroup group;
        ASSERT_EQ(processIFCRepresentationItem(solid, reader, {.group = &group}), 0);
        ASSERT_EQ(group.numSubNodes(), 1);
        const auto& geometry = dynamic_cast<const Geometry&>(*group.getSubNode(0));
        ASSERT_EQ(geometry.computeBBoxes(box), 0);
        volume = geometry.getVolume();
    }

    ItfImportExportInfo scale;
    ImportSession reader{nullptr, scale};    // reads the exported solids
    const Element& element = document.add(std::make_unique<Thing>());
    IFCTransaction transaction{file};
};

TEST_F(ExtrudedSolids, KeepTheirPositionAndVolume) {
    const double cos30 = std::sqrt(0.75);
    const CurveLoop high = parallelogram({0, 0, 7}, kX * 4, kY * 3);
    // An outline that is square in plan is longer than wide on this roof.
    const Plane roof(kX, {0, 0.8, 0.6}, {0, -0.6, 0.8}, {});
    struct Case {
        const char* name;
        std::vector<CurveLoop> loops;
        Plane plane;
        XYZ direction;
        double depth;
        const char* profile;
        double volume;
        XYZ min, max;
    };
    // clang-format off
    const Case cases[] = {
        {"a parallelogram",    {parallelogram({1, 2, 0}, kX * 4, kY * 3)}, kGround, kUp, 10, "IfcRectangleProfileDef",       120, {1, 2, 0}, {5, 5, 10}},
        {"clockwise",          {flipped(parallelogram({1, 2, 0}, kX * 4, kY * 3))}, kGround, kUp, 10, "IfcRectangleProfileDef", 120, {1, 2, 0}, {5, 5, 10}},
        {"a tiny edge",        {CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 1e-4, 0}, {4, 3, 0}, {0, 3, 0}})}, kGround, kUp, 10,
                               "IfcRectangleProfileDef",                                                                 120, {0, 0, 0}, {4, 3, 10}},
        {"turned",             {parallelogram({}, {3, 4, 0}, {-4, 3, 0})}, kGround, kUp, 2, "IfcRectangleProfileDef",         50, {-4, 0, 0}, {3, 7, 2}},
        {"downwards",          {parallelogram({}, kX * 4, kY * 3)}, kGround, -kUp, 10, "IfcRectangleProfileDef",             120, {0, 0, -10}, {4, 3, 0}},
        {"on an underside",    {triangle()}, kUnderside, -kUp, 10, "IfcArbitraryClosedProfileDef",                        60, {0, 0, -10}, {4, 3, 0}},
        {"above its plane",    {high}, kGround, kUp, 10, "IfcRectangleProfileDef",                                       120, {0, 0, 0}, {4, 3, 10}},
        {"a long direction",   {parallelogram({}, kX * 4, kY * 3)}, kGround, kUp * 5, 10, "IfcRectangleProfileDef",          120, {0, 0, 0}, {4, 3, 10}},
        {"a wall",             {parallelogram({}, kX * 8, kUp * 3)}, kFront, -kY, 0.5, "IfcRectangleProfileDef",              12, {0, -0.5, 0}, {8, 0, 3}},
        {"oblique",            {parallelogram({}, kX * 4, kY * 3)}, kGround, {cos30, 0, 0.5}, 1, "IfcRectangleProfileDef",    12, {0, 0, 0}, {4 + std::sqrt(3), 3, 1}},
        {"oblique, high",      {high}, kGround, {0.6, 0, 0.8}, 8, "IfcRectangleProfileDef",                               96, {-5.25, 0, 0}, {4.75, 3, 8}},
        {"a circle",           {circle({5, 6, 0}, 2)}, kGround, kUp, 3, "IfcCircleProfileDef",                     12 * kPi, {3, 4, 0}, {7, 8, 3}},
        {"a clockwise circle", {circle({5, 6, 0}, 2, kY, kX)}, kGround, kUp, 3, "IfcCircleProfileDef",             12 * kPi, {3, 4, 0}, {7, 8, 3}},
        {"rounded at one end", {roundedAtEnd()}, kGround, kUp, 2, "IfcArbitraryClosedProfileDef",                        16 + kPi, {0, 0, 0}, {5, 2, 2}},
        {"rounded, clockwise", {flipped(roundedAtEnd())}, kGround, kUp, 2, "IfcArbitraryClosedProfileDef",               16 + kPi, {0, 0, 0}, {5, 2, 2}},
        {"with holes",         {parallelogram({}, kX * 10, kY * 10), parallelogram({1, 1, 0}, kX * 2, kY * 2), circle({6, 6, 0}, 1)}, kGround, kUp, 1,
                               "IfcArbitraryProfileDefWithVoids",                                                  96 - kPi, {0, 0, 0}, {10, 10, 1}},
        {"with tiny holes",    {parallelogram({}, kX * 4, kY * 3), parallelogram({1, 1, 0}, kX * 1e-4, kY * 1e-4), CurveLoop::polygon({{1, 1, 0}, {3, 1, 0}, {2, 1, 0}})},
                               kGround, kUp, 1, "IfcRectangleProfileDef",                                                 12, {0, 0, 0}, {4, 3, 1}},
        {"a step seen from above", {CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 0, 1}, {4, 3, 1}, {0, 3, 0}})}, kGround, kUp, 1,
                               "IfcRectangleProfileDef",                                                                  12, {0, 0, 0}, {4, 3, 1}},
        {"a roof over a room", {parallelogram({}, kX * 4, kY * 4)}, roof, kUp, 0.8, "IfcRectangleProfileDef",                 16, {0, 0, 0}, {4, 4, 4}},
        {"a sheared room",     {parallelogram({}, {3, 3, 0}, {-3, 3, 0})}, roof, kUp, 0.8, "IfcArbitraryClosedProfileDef",    18, {-3, 0, 0}, {3, 6, 5.5}},
        {"a round roof",       {circle({}, 4)}, roof, kUp, 0.8, "IfcArbitraryClosedProfileDef",                     16 * kPi, {-4, -4, -3}, {4, 4, 4}},
    };
    // clang-format on
    for (const double scale : {0.3048, 304.8}) {
        session.setLinearScale(scale);
        for (const Case& c : cases) {
            SCOPED_TRACE(c.name);
            const IFCAnyHandle solid = extrude(c.loops, c.plane, c.direction, c.depth);
            ASSERT_TRUE(solid.hasValue());
            EXPECT_EQ(solid.get("SweptArea").getTypeName(), c.profile);
            BBox box;
            double volume = 0;
            ASSERT_NO_FATAL_FAILURE(readBack(solid, box, volume));
            EXPECT_NEAR(volume, c.volume, 1e-3 * c.volume);
            EXPECT_TRUE(vecAlmostEqual(box.min, c.min, 1e-3)) << ::testing::PrintToString(box.min);
            EXPECT_TRUE(vecAlmostEqual(box.max, c.max, 1e-3)) << ::testing::PrintToString(box.max);
        }
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(ExtrudedSolids, HaveProfileSizesAlongTheRightAxes) {
    session.setLinearScale(1);
    const double cos30 = std::sqrt(0.75);
    struct Case {
        const char* name;
        CurveLoop loop;
        Plane plane;
        XYZ direction;
        std::string profileSizes;
        double depth;
        XYZ profileX, exportedDirection;
    };
    const Case cases[] = {
        {"lying", parallelogram({}, kX * 4, kY * 3), kGround, kUp, "4.,3.", 1, {1, 0, 0}, {0, 0, 1}},
        {"upright", parallelogram({}, kX * 8, kUp * 3), kFront, -kY, "3.,8.", 1, {0, 1, 0}, {0, 0, 1}},
        {"downward", parallelogram({}, kX * 4, kY * 3), kGround, -kUp, "3.,4.", 1, {0, 1, 0}, {0, 0, -1}},
        {"oblique",
         parallelogram({}, kX * 4, kY * 3),
         kGround,
         {cos30, 0, 0.5},
         "4.,3.",
         2,
         {1, 0, 0},
         {cos30, 0, 0.5}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const IFCAnyHandle solid = extrude({c.loop}, c.plane, c.direction, 1), profile = solid.get("SweptArea");
        EXPECT_THAT(recordOf(profile), ::testing::EndsWith("," + c.profileSizes + ")"));
        EXPECT_THAT(getDirectionXYZ(profile.get("Position").get("RefDirection")), Near(c.profileX));
        EXPECT_NEAR(solid.getReal("Depth"), c.depth, 1e-12);
        EXPECT_THAT(getDirectionXYZ(solid.get("ExtrudedDirection")), Near(c.exportedDirection));
    }
}

TEST_F(ExtrudedSolids, AreWrittenInTheFrameOfTheExport) {
    // A quarter turn, raised by 10 feet, and a reflection in x = 0.
    const Trf turned(kY, -kX, kUp, {0, 0, 10}), mirrored(-kX, kY, kUp, {});
    struct Case {
        const char* name;
        Trf frame;
        XYZ min, max;
    };
    for (const Case& c :
         {Case{"turned", turned, {-3, 0, 10}, {0, 4, 12}}, {"mirrored", mirrored, {-4, 0, 0}, {0, 3, 2}}}) {
        SCOPED_TRACE(c.name);
        session.getIFCExportInfo().pushTransform(c.frame);
        BBox box;
        double volume = 0;
        ASSERT_NO_FATAL_FAILURE(readBack(extrude({triangle()}, kGround, kUp, 2), box, volume));
        session.getIFCExportInfo().popTransform();
        EXPECT_NEAR(volume, 12, 1e-9);
        EXPECT_THAT(box.min, Near(c.min));
        EXPECT_THAT(box.max, Near(c.max));
    }
}

TEST_F(ExtrudedSolids, AreRefusedIfDegenerate) {
    const CurveLoop room = parallelogram({}, kX * 4, kY * 3), outside = parallelogram({9, 9, 0}, kX, kY);
    CurveLoop open = triangle(), endless;
    open.removeCurveFromLoop(2);    // still marked as closed
    endless.append(GLine(false, {}, kX));
    const double infinity = std::numeric_limits<double>::infinity(), nan = std::nan("");
    // clang-format off
    struct Case { const char* name; std::vector<CurveLoop> loops; XYZ direction; double depth; };
    const Case cases[] = {
        {"no outline",               {},                                   kUp,         1},
        {"an empty outline",         {CurveLoop()},                        kUp,         1},
        {"an open outline",          {open},                               kUp,         1},
        {"an endless outline",       {endless},                            kUp,         1},
        {"a hole outside",           {room, outside},                      kUp,         1},
        {"along the plane",          {room},                               kX,          1},
        {"no direction",             {room},                               {},          1},
        {"a direction of NaN",       {room},                               {nan, 0, 1}, 1},
        {"an outline seen edge-on",  {parallelogram({}, kX * 4, kUp * 3)}, kUp,         1},
        {"hardly any depth",         {room},                               kUp,         1e-10},
        {"a negative depth",         {room},                               kUp,         -1},
        {"an infinite depth",        {room},                               kUp,         infinity},
        {"a depth of NaN",           {room},                               kUp,         nan},
    };
    // clang-format on
    const int before = count(IFCEntityType::IfcRepresentationItem);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_FALSE(extrude(c.loops, kGround, c.direction, c.depth).hasValue());
    }
    EXPECT_FALSE(
        file.createExtrudedSolidFromCurveLoop(exporter, &element, OST_Walls, {nullptr}, kGround, kUp, 1).hasValue());
    EXPECT_EQ(count(IFCEntityType::IfcRepresentationItem), before) << "nothing is left behind";
}

// The gap may be between any two sides of the outline, including the last and the first.
TEST_F(ExtrudedSolids, CloseOnlySmallGaps) {
    const XYZ corners[] = {{0, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}};
    for (int begin = 0; begin < 4; ++begin) {
        SCOPED_TRACE(begin);
        const auto withGap = [&](double width) {
            CurveLoop loop;
            for (int i = begin; i < begin + 4; ++i) {
                const XYZ& end = corners[(i + 1) % 4];
                loop.append(GLine(corners[i % 4], i % 4 == 1 ? end - kY * width : end));
            }
            return loop;
        };
        EXPECT_FALSE(extrude({withGap(0.1)}, kGround, kUp, 1).hasValue());
        const IFCAnyHandle solid = extrude({withGap(0.001)}, kGround, kUp, 1);
        ASSERT_TRUE(solid.hasValue());
        BBox box;
        double volume = 0;
        ASSERT_NO_FATAL_FAILURE(readBack(solid, box, volume));
        EXPECT_NEAR(volume, 12, 0.01);
    }
}

TEST_F(ExtrudedSolids, DontChangeTheOutlinesOfTheCaller) {
    const CurveLoop clockwise = flipped(roundedAtEnd());
    const std::vector<const CurveLoop*> loops{&clockwise};
    ASSERT_TRUE(
        file.createExtrudedSolidFromCurveLoop(exporter, &element, OST_Walls, loops, kGround, kUp, 1).hasValue());
    EXPECT_FALSE(clockwise.isCCW(kUp));
    EXPECT_REFUSED(file.createExtrudedSolidFromCurveLoop(exporter, nullptr, OST_Walls, loops, kGround, kUp, 1),
                   ArgumentNullException, ArgumentNullException(FunctionId::here(), "pElem").message());
}

TEST_F(ExtrudedSolids, BecomeTheBodyOfAnElement) {
    const IFCAnyHandle context = file.createInstance("IfcGeometricRepresentationSubContext");
    session.set3DContextHandle(context, "Body");
    const std::vector<CurveLoop> room{parallelogram({}, kX * 4, kY * 3)};
    const IFCAnyHandle low = createExtrudedSolid(session, room, kGround, kUp, 1),
                       high = createExtrudedSolid(session, room, kGround, kUp, 2);
    EXPECT_FALSE(createExtrudedSolid(session, room, kGround, kX, 1).hasValue());
    const IFCAnyHandle body = createBodyOfItems(session, element, "SweptSolid", {low, high});
    EXPECT_EQ(getContextOfItems(body), context);
    EXPECT_EQ(getRepresentationIdentifierLabel(body), "Body");
    EXPECT_EQ(getRepresentationTypeLabel(body), "SweptSolid");
    EXPECT_EQ(getItems(body).size(), 2u);
}

// --- styles ----------------------------------------------------------------------------------------------------------

TEST_F(ExtrudedSolids, HaveTheMaterialOfTheElement) {
    const std::vector<CurveLoop> room{parallelogram({}, kX * 4, kY * 3)};
    ASSERT_TRUE(extrude(room, kGround, kUp, 1).hasValue());
    EXPECT_EQ(count(IFCEntityType::IfcStyledItem), 0) << "without a material";
    session.getCurrentExporter().materialId =
        document.getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Brick"});
    const IFCAnyHandle brick = extrude(room, kGround, kUp, 1);
    std::vector<IFCAnyHandle> styledItems;
    file.getEDMModel().getEntityList(IFCEntityType::IfcStyledItem, styledItems, IFCSubtypes::Include);
    ASSERT_EQ(styledItems.size(), 1u);
    EXPECT_EQ(styledItems[0].get("Item"), brick);
    EXPECT_EQ(count(IFCEntityType::IfcSurfaceStyle), 1);
}

TEST_F(ExtrudedSolids, AreKeptIfTheirStyleFails) {
    const std::vector<CurveLoop> room{parallelogram({}, kX * 4, kY * 3)};
    const auto countAll = [&] {
        return count(IFCEntityType::IfcRepresentationItem) + count(IFCEntityType::IfcProfileDef);
    };
    ASSERT_TRUE(extrude(room, kGround, kUp, 1).hasValue());
    const int countWithOne = countAll();
    ASSERT_TRUE(extrude(room, kGround, kUp, 1).hasValue());
    const int addedByAnother = countAll() - countWithOne;    // fewer than the first, because solids share entities

    session.getCurrentExporter().materialId =
        document.getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Brick"});
    sdai::testing::failCall("sdaiCreateInstanceBN", addedByAnother + 3, sdai::kInternalFault);
    EXPECT_TRUE(extrude(room, kGround, kUp, 1).hasValue());
    EXPECT_EQ(countAll(), countWithOne + 2 * addedByAnother);
    EXPECT_EQ(count(IFCEntityType::IfcColourRgb), 0) << "an incomplete style is rolled back";
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ::testing::Not(IsEmpty()));

    ASSERT_TRUE(extrude(room, kGround, kUp, 1).hasValue());
    EXPECT_EQ(count(IFCEntityType::IfcStyledItem), 1) << "the next solid gets its style";
}

}    // namespace
