// Checks how graphics of the host are written as curves, and how IFCInfo collects curves, faces and surfaces.
#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCTmpTrfSetter.h"
#include "host/document/display/GGroup.h"
#include "host/document/display/GVisitor.h"
#include "host/geometry/curves/GSplines.h"
#include "module/export/geometry/IFCInfo.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/export/geometry/CurveText.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
// The rep gets a copy, so the node passed in can be a temporary or be used again.
std::shared_ptr<GRep> wrapInGRep(const GNode& node) {
    auto rep = std::make_shared<GRep>();
    rep->attachSubNode(node.copyNode());
    return rep;
}
// Starts with everything hidden and then turns on plans alone.
GFilter planOnly(const GNode& node) {
    FamElemVisibility visibility(false);
    visibility.set(FamElemVisibility::Plan, true);
    GFilter filter(visibility);
    filter.attachSubNode(node.copyNode());
    return filter;
}
// Takes the node by value, so that the caller's own keeps its display code.
template <class Node>
Node withDisplayCode(Node node, int code) {
    node.setDisplayCode(code);
    return node;
}

// Writes graphics to curves in an open export and compares them as short texts. With the linear
// scale of 2, lengths in the texts are twice those of the nodes.
class GraphicsNodes : public OpenExport {
protected:
    GraphicsNodes() { session.setLinearScale(2); }

    std::vector<std::string> write(const GNode& node, IFCCurveChoice choice, const Plane& plane = kGround,
                                   const XYZ& offset = {}) {
        std::vector<IFCAnyHandle> curves;
        // Nothing hands info to the exporter directly, but the curves reach the vector only
        // through it. It therefore has to exist before the visit and last until its end.
        IFCInfo info(curves, session, plane, kUp, choice);
        exporter.createGNodeExporter(nullptr, offset)->visit(node);
        std::vector<std::string> texts;
        for (const IFCAnyHandle& curve : curves) texts.push_back(describe(curve));
        return texts;
    }

    IFCTransaction transaction{file};
};

// The transform doubles all three axes alike. The arc must neither be dropped for that nor lose
// its shape, and its angles stay as they are.
TEST_F(GraphicsNodes, AreIncludedInPlansIfScaled) {
    const auto plan = IFCAPIGeometryInfo::createCurveGeometryInfo(&exporter, &kGround, kUp, true);
    ExporterIFCUtils::traverseGRep(exporter, plan.get(), *wrapInGRep(GArc({}, 1, kX, kY, 0, kPi / 2)), {}, false,
                                   Trf(kX * 2, kY * 2, kUp * 2, {}));
    ASSERT_EQ(plan->getCurves().size(), 1u);
    EXPECT_EQ(describe(plan->getCurves()[0]), "arc 0..90");
}

TEST_F(GraphicsNodes, AreWrittenAsFlatCurves) {
    // Against the ground plane, the rising line is flattened to its plan, from 0 to 1 in x, but
    // isn't parallel to it. The high one is parallel, whatever its height.
    const GLine line({1, 0, 0}, {3, 0, 0}), rising({0, 0, 0}, {1, 0, 1}), high({1, 0, 5}, {3, 0, 5});
    // The clockwise arc goes from (1, 0) to (0, -1). As written curves run anticlockwise, it comes
    // out from 270 to 0 degrees. The upright one is seen edge-on from above and has no arc to
    // write.
    const GArc arc({}, 1, kX, kY, 0, kPi / 2), clockwise({}, 1, kX, -kY, 0, kPi / 2), upright({}, 1, kX, kUp, 0, kPi);
    const auto polyline = [](const std::vector<XYZ>& points) { return GPolyLine(points); };
    std::vector<std::unique_ptr<GCurve>> chain;
    chain.push_back(line.copy());
    chain.push_back(std::make_unique<GLine>(XYZ(3, 0, 0), XYZ(3, 1, 0)));
    // Turns x to y and moves by one foot along y.
    const Trf turned(kY, -kX, kUp, {0, 1, 0});
    const auto group = wrapInGRep(line);
    using Texts = std::vector<std::string>;
    // clang-format off
    struct Case { const char* name; const GNode& node; Texts all, parallelToPlane; };
    // The nodes are held by reference, and those made in the table live as long as the array
    // because it is initialized directly with braces. In a vector they would be gone after this
    // statement. For the instance, the line from (1, 0) to (3, 0) is turned to (0, 1) and (0, 3),
    // moved to (0, 2) and (0, 4), and doubled. In the array, the step of one foot along y is
    // turned too and leads to x = -1, written as -2.
    const Case cases[] = {
        {"a line",              line,      {"line 2,0 6,0"},                   {"line 2,0 6,0"}},
        {"one higher up",       high,      {"line 2,0 6,0"},                   {"line 2,0 6,0"}},
        {"one that rises",      rising,    {"line 0,0 2,0"},                   {}},
        {"an arc",              arc,       {"arc 0..90"},                      {"arc 0..90"}},
        {"a clockwise one",     clockwise, {"arc 270..0"},                     {"arc 270..0"}},
        {"a circle",            GArc({}, 1, kX, kY), {"IfcCircle"},            {"IfcCircle"}},
        {"an ellipse",          GEllipse({}, 2, 1, kX, kY, 0, kPi), {"ellipse 0..180"}, {"ellipse 0..180"}},
        {"points",              polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}}),
                                           {"line 0,0 2,0 2,2"},               {"line 0,0 2,0 2,2"}},
        {"closed points",       polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 0, 0}}),
                                           {"line 0,0 2,0 2,2 0,0 closed"},    {"line 0,0 2,0 2,2 0,0 closed"}},
        {"repeated points",     polyline({{0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {1, 1, 0}}),
                                           {"line 0,0 2,0 2,0 2,2"},           {"line 0,0 2,0 2,0 2,2"}},
        {"a single point",      polyline({{1, 0, 0}, {1, 0, 0}}), {},          {}},
        {"a chain",             GPolyCurve(std::move(chain)), {"line 2,0 6,0 6,2"}, {"line 2,0 6,0 6,2"}},
        {"a group",             *group,    {"line 2,0 6,0"},                   {"line 2,0 6,0"}},
        {"an instance",         GInstance(wrapInGRep(line), turned), {"line 0,4 0,8"}, {"line 0,4 0,8"}},
        {"an array of two",     GInstanceArray(wrapInGRep(line), turned, Trf::translation(kY), 2),
                                           {"line 0,4 0,8", "line -2,4 -2,8"}, {"line 0,4 0,8", "line -2,4 -2,8"}},
        {"a rotated arc",       GInstance(wrapInGRep(arc), turned), {"arc 0..90"},  {"arc 0..90"}},
        {"only in plans",       planOnly(line), {},                            {"line 2,0 6,0"}},
        {"a construction line", withDisplayCode(line, 5), {},                  {}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The two choices differ for the line that rises, which only All writes, and for the one
        // shown only in plans, which only ParallelToPlane writes.
        EXPECT_EQ(write(c.node, IFCCurveChoice::All), c.all);
        EXPECT_EQ(write(c.node, IFCCurveChoice::ParallelToPlane), c.parallelToPlane);
    }
    // None of the cases above may warn, not even the single point that yields no curve. This has
    // to be checked before the calls below, which do.
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());

    // Unlike the repeated point in the middle of a polyline above, one at the start makes
    // ParallelToPlane refuse the polyline with a warning. All still writes it, with the point
    // twice.
    const GPolyLine startsTwice = polyline({{1, 0, 0}, {1, 0, 0}, {3, 0, 0}});
    EXPECT_THAT(write(startsTwice, IFCCurveChoice::All), ElementsAre("line 2,0 2,0 6,0"));
    EXPECT_THAT(write(startsTwice, IFCCurveChoice::ParallelToPlane), IsEmpty());
    EXPECT_THAT(write(upright, IFCCurveChoice::All), IsEmpty());
    EXPECT_THAT(write(GLine(false, {}, kX), IFCCurveChoice::All), IsEmpty());
    // The warnings are compared in the order of the calls above: one each for the polyline, the
    // upright arc and the unbound line.
    EXPECT_THAT(
        recorder.texts(Diagnostic::Warning),
        ElementsAre("IFC: Can't export polyline with repeated points.",
                    "IFC: trying to project arc to orthogonal plane, ignoring.", "Trying to export unbound line"));
}

TEST_F(GraphicsNodes, FollowTheExportSettingsOfTheHost) {
    // The second axis has unit length, as 0.6² + 0.8² = 1, so this is an arc in a tilted plane.
    const GArc arc({}, 1, kX, kY, 0, kPi / 2), oblique({}, 1, kX, {0, 0.6, 0.8}, 0, kPi / 2);
    const GEllipse ellipse({}, 2, 1, kX, kY, 0, kPi);
    // The settings are changed on the session's own exporter and stay in force for later writes,
    // so the second half of the test runs with both flags on.
    Exporter& currentExporter = session.getCurrentExporter();
    currentExporter.tessellateArcs = true;
    for (const GNode* node : {static_cast<const GNode*>(&arc), static_cast<const GNode*>(&oblique)})
        EXPECT_THAT(write(*node, IFCCurveChoice::All), ElementsAre(::testing::StartsWith("line 2,0 ")));
    // Neither flag affects ellipses.
    EXPECT_THAT(write(ellipse, IFCCurveChoice::All), ElementsAre("ellipse 0..180"));

    currentExporter.suppressCurvesAndFaces = true;
    EXPECT_THAT(write(arc, IFCCurveChoice::All), IsEmpty());
    EXPECT_THAT(write(ellipse, IFCCurveChoice::All), ElementsAre("ellipse 0..180"));
}

// An offset for the graphics also applies to the symbols in them, such as the handle of a door.
TEST_F(GraphicsNodes, AreMovedWithTheSymbolsInThem) {
    GGroup group;
    group.attachSubNode(std::make_unique<GLine>(XYZ(), kX));
    group.attachSubNode(std::make_unique<GInstance>(wrapInGRep(GLine({}, kX)), Trf::translation({0, 1, 0})));
    // The offset of 10 must reach the instance exactly once, on top of its own shift by 1 along y:
    // it starts at (10, 1), written as 20,2.
    EXPECT_THAT(write(group, IFCCurveChoice::All, kGround, {10, 0, 0}),
                ElementsAre("line 20,0 22,0", "line 20,2 22,2"));
}

TEST_F(GraphicsNodes, KeepTheirPositionInAnotherFrame) {
    // The plane and the line are both given in the pushed frame, so its turn and its shift by 100
    // cancel out. What counts is the position from the plane's origin: x = 1 becomes 0, and x = 3
    // becomes (3 - 1) * 2 = 4.
    session.getIFCExportInfo().pushTransform({kY, -kX, kUp, {100, 0, 0}});
    const Plane plane(kX, kY, kUp, {1, 0, 0});
    EXPECT_THAT(write(GLine({1, 0, 0}, {3, 0, 0}), IFCCurveChoice::All, plane), ElementsAre("line 0,0 4,0"));
    // Has to match the push above, or the frame would stay on the session.
    session.getIFCExportInfo().popTransform();
}

// --- records ---------------------------------------------------------------------------------------------------------

TEST_F(GraphicsNodes, AreCollectedByKind) {
    using Handles = IFCInfo::Handles;
    // Plain numbers are enough to tell the handles apart; the last one has no value.
    const IFCAnyHandle curve(1), face(2), surface(3), nothing;
    // Offers the same five objects to each kind of IFCInfo, so that the tests show which it keeps.
    // The two without a value must never turn up.
    const auto fill = [&](IFCInfo& info) {
        info.addCurveSubObject(curve);
        info.addFaceSubObject(face);
        info.addSurfaceSubObject(surface);
        info.addCurveSubObject(nothing);
        info.addFaceSubObject(nothing);
    };
    std::vector<IFCAnyHandle> curves;
    IFCInfo curveInfo(curves, session, kGround, kUp, IFCCurveChoice::ParallelToPlane);
    fill(curveInfo);
    EXPECT_THAT(curves, ElementsAre(curve));
    EXPECT_TRUE(curveInfo.exporting2d() && !curveInfo.isBodyTraversal());
    // This one has no place for face sets, so the call leads to a warning instead.
    curveInfo.addFaceArr();
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: Trying to add BRep without proper container"));

    std::vector<Handles> faceSets;
    Handles items, surfaces;
    {
        // The tolerance passed here applies globally for the life of bodyInfo, hence the block
        // around it.
        IFCInfo bodyInfo(faceSets, &items, session, kGround, kUp, 1e-6);
        EXPECT_EQ(getTolerance(), 1e-6);
        fill(bodyInfo);
        EXPECT_THAT(items, ElementsAre(curve, face, surface)) << "no face set has been started";
        // Each call starts a new face set, and faces then go to the latest one instead of to the
        // items. The first set therefore stays empty.
        bodyInfo.addFaceArr();
        bodyInfo.addFaceArr();
        bodyInfo.addFaceSubObject(face);
        EXPECT_THAT(faceSets, ElementsAre(IsEmpty(), ElementsAre(face)));
        EXPECT_TRUE(!bodyInfo.exporting2d() && bodyInfo.isBodyTraversal());
    }
    // The end of the block has restored the former tolerance. This is checked before the next
    // IFCInfo, which is given a tolerance as well.
    EXPECT_EQ(getTolerance(), 1e-9);
    IFCInfo surfaceInfo(surfaces, session, 1e-6);
    // Only the surface is kept here; the curve and the face are dropped.
    fill(surfaceInfo);
    EXPECT_THAT(surfaces, ElementsAre(surface));
    EXPECT_FALSE(surfaceInfo.getExportPlane());
}

}    // namespace
