/*
 * Feeds small STEP texts to processIFCRepresentation and checks the error code, the shapes that
 * reach a GGroup or an import record, and the warnings for the user. Each test calls open(), which
 * puts a list of items into representation #1 among a fixed set of entities, and then reads
 * entity(1) through session(). Handles, session and warnings all depend on the importer, so a file
 * has to be open before they are used. Loops that open one file per pass reset the importer at the
 * end of the pass.
 */
#include "module/import/shapes/RepresentationReader.h"

#include "host/base/DiagnosticListener.h"
#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/DebugSwitches.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/ImportData.h"
#include "tests/StepText.h"
#include "tests/module/common/Near.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Imports representations from files whose lengths are in feet.
class Representations : public ImportFile {
protected:
    // The items replace the % in #1, so "#10,#20" gives a representation of two polylines. Extra
    // entities follow after the substitution. Their numbers must differ from those used here,
    // which is why the tests start theirs at #50 or #90.
    void open(const std::string& items, const std::string& extraEntities = "") {
        begin(fillIn(R"(
#1=IFCSHAPEREPRESENTATION(#2,$,$,(%));
#2=IFCGEOMETRICREPRESENTATIONCONTEXT($,$,3,0.001,#3,$);
#3=IFCAXIS2PLACEMENT3D(#4,$,$);
#4=IFCCARTESIANPOINT((10.,0.,0.));
#10=IFCPOLYLINE((#11,#12));
#11=IFCCARTESIANPOINT((0.,0.));
#12=IFCCARTESIANPOINT((4.,0.));
#20=IFCPOLYLINE((#11,#12,#21));
#21=IFCCARTESIANPOINT((4.,3.));
#30=IFCBOUNDINGBOX(#4,1.,1.,1.);
#29=IFCOFFSETCURVE2D(#10,0.5,.F.);
#40=IFCRECTANGULARPYRAMID(#3,1.,1.,1.);
#41=IFCRECTANGULARPYRAMID(#3,2.,1.,1.);
#42=IFCEXTRUDEDAREASOLID(#43,#3,$,0.);
#43=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1.,1.);
#44=IFCGEOMETRICSET(());
#45=IFCGEOMETRICSET((#46));
#46=IFCTRIMMEDCURVE(#47,(IFCPARAMETERVALUE(1.)),(IFCPARAMETERVALUE(1.)),.T.,.PARAMETER.);
#47=IFCLINE(#11,#48);
#48=IFCVECTOR(#49,1.);
#49=IFCDIRECTION((1.,0.));)",
                     items) +
              extraEntities);
    }
    // Each map contains the next one twice, and the last one a line.
    static std::string nestedMaps(int depth) {
        std::string text = "#90=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#12,2.,$);";
        // Each level takes ten numbers: depth 3 gives the maps #100, #110 and #120. The item that
        // a test puts into #1 is #102, the first item that uses the outermost map.
        for (int i = 100; i < 100 + 10 * depth; i += 10) {
            // @12 and @13 reach into the next level: from #100 they are #112 and #113. The last
            // level has no next one and holds the line #10 instead, which ends the nesting.
            const std::string items = i + 10 < 100 + 10 * depth ? "@12,@13" : "#10";
            text += numberRecords(i, fillIn(R"(
@0=IFCREPRESENTATIONMAP(#3,@1);
@1=IFCSHAPEREPRESENTATION(#2,$,$,(%));
@2=IFCMAPPEDITEM(@0,#90);
@3=IFCMAPPEDITEM(@0,#90);)",
                                            items));
        }
        return text;
    }
    std::vector<AString> warnings() const {
        return {importer->getGenericUserWarnings().begin(), importer->getGenericUserWarnings().end()};
    }
};

TEST_F(Representations, ReturnWhatCanBeRead) {
    // The cases append the entity numbers, because one warning per kind lists all entities of that
    // kind, such as #40 and #41.
    const AString pyramidWarning =
        AString::format(loadAndFormatResourceString(IDS_IFC_KIND_NOT_IMPORTED), "IfcRectangularPyramid");
    // The warning names the representation #1, not the solid #42 that has no height.
    const AString emptyWarning = loadAndFormatResourceString(IDS_IFC_GEOM_IS_EMPTY_NOT_SURE, "The shape #1 is empty.");
    // clang-format off
    struct Case { const char* name; const char* items; Err err; int nodes; std::vector<AString> warnings; };
    // The nodes are single lines: #10 has one and #20 has two, which makes 3. A bounding box is
    // skipped without a warning, but alone it leaves nothing to import and gives kNotImported. An
    // unknown kind is an error only if nothing else could be read. In the sets, #44 is empty and
    // #46 is trimmed from 1 to 1, and neither causes an error or a warning.
    const Case cases[] = {
        {"curves",             "#10,#20",     0,            3, {}},
        {"one beside a curve", "#29",         0,            1, {}},
        {"a box",              "#30,#10",     0,            1, {}},
        {"a box alone",        "#30",         kNotImported, 0, {}},
        {"an unknown kind",    "#40,#10,#41", 0,            1, {pyramidWarning + " #40 #41"}},
        {"unknown kinds",      "#40",         kUnsupported, 0, {pyramidWarning + " #40"}},
        {"no height",          "#42",         kEmptyShape,  0, {emptyWarning}},
        {"sets of no length",  "#44,#45",     0,            0, {}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        open(c.items);
        GGroup group;
        EXPECT_EQ(processIFCRepresentation(entity(1), session(), {.group = &group}), c.err);
        EXPECT_EQ(group.numSubNodes(), c.nodes);
        EXPECT_EQ(warnings(), c.warnings);
        EXPECT_EQ(session().getWarnings().getLosses(), c.warnings);
        // The warnings are read from the importer, so it has to go before the next case compares
        // its own.
        importer.reset();
    }
}

TEST_F(Representations, FillTheGivenRecord) {
    open("#10");
    IFCImportCurveData axis;
    ASSERT_EQ(processIFCRepresentation(entity(1), session(), {.record = &axis}), 0);
    ASSERT_TRUE(axis.getSingleCurve());
    // The context's origin is at x = 10. If it were applied, the end would be at 14 instead of 4.
    EXPECT_THAT(axis.getSingleCurve()->getEnd(1), Near(XYZ(4, 0, 0)));    // without the context's coordinate system

    IFCImportInstanceData instance;
    EXPECT_EQ(processIFCRepresentation(entity(1), session(), {.record = &instance}), kNotImported);    // no mapped item
    // The record gets its representation even though the call returns kNotImported.
    EXPECT_EQ(instance.representation, entity(1));
    EXPECT_THAT(warnings(), IsEmpty());

    // With neither a group nor a record there is no place for a result, which is a different error
    // from an empty handle.
    EXPECT_EQ(processIFCRepresentation(entity(1), session(), {}), kRecordRefused);
    EXPECT_EQ(processIFCRepresentation({}, session(), {.record = &axis}), kNotImported);
}

// The line runs from x = 0 to 4. The origin of its map is at x = 10, and the map is scaled by 2 and placed at x = 4.
TEST_F(Representations, TransformMappedShapes) {
    open("#102", nestedMaps(1));
    GGroup group;
    ASSERT_EQ(processIFCRepresentation(entity(1), session(), {.group = &group}), 0);
    ASSERT_EQ(group.numSubNodes(), 1);
    const auto& line = dynamic_cast<const GCurve&>(*group.getSubNode(0));
    // A point x of the line moves to 4 + 2 * (10 + x), which is 24 for the start and 32 for the
    // end.
    EXPECT_THAT(line.getEnd(0), Near(XYZ(4 + 2 * 10, 0, 0)));
    EXPECT_THAT(line.getEnd(1), Near(XYZ(4 + 2 * (10 + 4), 0, 0)));

    IFCImportInstanceData instance;
    ASSERT_EQ(processIFCRepresentation(entity(1), session(), {.record = &instance}), 0);
    // The record refers to the representation inside the map, #101, and not to #1, which only
    // places it. The transformation carries the whole placement, so its origin is where x = 0
    // arrives.
    EXPECT_EQ(instance.representation, entity(101));
    EXPECT_THAT(instance.trf.origin, Near(XYZ(24, 0, 0)));
}

// Both items place the same map, whose solid lacks a profile. The warning must still list #104
// only once.
TEST_F(Representations, WarnOnceOfErrorsInAMappedShape) {
    open("#102,#103", R"(
#90=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#4,$,$);
#100=IFCREPRESENTATIONMAP(#3,#101);
#101=IFCSHAPEREPRESENTATION($,$,$,(#104));
#102=IFCMAPPEDITEM(#100,#90);
#103=IFCMAPPEDITEM(#100,#90);
#104=IFCEXTRUDEDAREASOLID($,#3,$,1.);)");
    GGroup group;
    EXPECT_NE(processIFCRepresentation(entity(1), session(), {.group = &group}), 0);
    EXPECT_THAT(warnings(), ElementsAre(AString::format(loadAndFormatResourceString(IDS_IFC_KIND_NOT_IMPORTED),
                                                        "IfcExtrudedAreaSolid") +
                                        " #104"));
}

// Every level doubles the number of lines. Depth 3 gives 2 * 2 = 4, because the outermost map is
// used once, while depth 31 would give 2^30, about a billion. The reader has to give up on that
// with a warning instead of building them all.
TEST_F(Representations, StopIfMappedShapesAreNestedTooDeeply) {
    struct Case {
        const char* name;
        int depth;
        int nodes;
        bool hasWarning;
    };
    for (const Case& c : {Case{"four", 3, 4, false}, {"a billion", 31, 0, true}}) {
        SCOPED_TRACE(c.name);
        open("#102", nestedMaps(c.depth));
        GGroup group;
        processIFCRepresentation(entity(1), session(), {.group = &group});
        // The count matters only for the case without a warning. What is left in the group after
        // giving up is not checked.
        EXPECT_TRUE(c.hasWarning || group.numSubNodes() == c.nodes) << group.numSubNodes();
        EXPECT_EQ(!warnings().empty(), c.hasWarning);
        importer.reset();
    }
    // Here the map contains the item that places it, so the nesting has no end. One warning is
    // expected, not one per level.
    open("#102", R"(
#90=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#4,$,$);
#100=IFCREPRESENTATIONMAP(#3,#101);
#101=IFCSHAPEREPRESENTATION($,$,$,(#102));
#102=IFCMAPPEDITEM(#100,#90);)");
    GGroup group;
    EXPECT_NE(processIFCRepresentation(entity(1), session(), {.group = &group}), 0);
    EXPECT_THAT(warnings(), ::testing::SizeIs(1));
}

// With the debug switch, open solids cause a warning.
TEST_F(Representations, CheckSolidsWithTheDebugSwitch) {
    // The shell is a single triangle, so it encloses nothing although its entity is a closed
    // shell.
    open("#50", R"(
#50=IFCFACETEDBREP(#51);
#51=IFCCLOSEDSHELL((#52));
#52=IFCFACE((#53));
#53=IFCFACEOUTERBOUND(#54,.T.);
#54=IFCPOLYLOOP((#55,#56,#57));
#55=IFCCARTESIANPOINT((0.,0.,0.));
#56=IFCCARTESIANPOINT((1.,0.,0.));
#57=IFCCARTESIANPOINT((0.,1.,0.));)");
    for (const bool isSwitchedOn : {false, true}) {
        // The same file is read in both passes. The switch adds a diagnostic but must not change
        // the result, which stays 0.
        const DebugModes::DebugModeScope checks(DebugSwitches::ExtraIFCChecks, isSwitchedOn);
        DiagnosticRecorder recorder;
        GGroup group;
        EXPECT_EQ(processIFCRepresentation(entity(1), session(), {.group = &group}), 0);
        EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), isSwitchedOn ? 1u : 0u);
    }
}

}    // namespace
