#include "host/base/Diagnostics.h"

#include <gmock/gmock.h>

#include <limits>

#include "host/base/DebugModes.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/Journal.h"

using testing::ElementsAre;
using testing::MatchesRegex;

TEST(Diagnostics, ReachTheListener) {
    dbgWarn("IFC: nobody hears this");
    DiagnosticRecorder recorder;
    dbgWarn("IFC: Element %d of %s", 7, AString("Level 1"));
    const unsigned line = __LINE__ - 1;
    dbgWarn(DbgSeverity::Serious, "An exception thrown from exportIFC.");
    dbgOut("Creating family\n");
    Journal::comment("%s: %d", "IfcWall", 3);

    ASSERT_EQ(recorder.all().size(), 4u);
    EXPECT_EQ(recorder.all()[0].where.line(), line);
    EXPECT_EQ(recorder.all()[0].severity, DbgSeverity::Ordinary);
    EXPECT_EQ(recorder.all()[1].severity, DbgSeverity::Serious);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: Element 7 of Level 1", "An exception thrown from exportIFC."));
    EXPECT_THAT(recorder.texts(Diagnostic::Output), ElementsAre("Creating family\n"));
    EXPECT_THAT(recorder.texts(Diagnostic::Journal), ElementsAre("IfcWall: 3"));
}

TEST(Diagnostics, ReachOnlyTheNewestListener) {
    DiagnosticRecorder outer;
    {
        DiagnosticRecorder inner;
        dbgWarn("first");
        const DiagnosticSilence quiet;
        dbgWarn("a try that failed");
        EXPECT_EQ(inner.all().size(), 1u);
    }
    dbgWarn("second");
    EXPECT_THAT(outer.texts(Diagnostic::Warning), ElementsAre("second"));
}

TEST(DebugModes, CanBeFoundWhileTheyExist) {
    EXPECT_NE(DebugModes::find("BlockTimer_ForceXML"), nullptr);
    {
        DebugModes::DebugMode first("TestFirst", ""), second("TestSecond", "");
        EXPECT_EQ(DebugModes::find("TestFirst"), &first);
        EXPECT_FALSE(first.isSet());
        {
            DebugModes::DebugModeScope scope(first, true);
            EXPECT_TRUE(first.isSet());
        }
        EXPECT_FALSE(first.isSet());
    }
    EXPECT_EQ(DebugModes::find("TestFirst"), nullptr);
    EXPECT_EQ(DebugModes::find("TestSecond"), nullptr);
}

TEST(Journal, KeepsEntriesWrittenBeforeACrash) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");    // starts a new process, which opens the journal
    ASSERT_EQ(setenv("QUORBIN_JOURNAL", "/dev/stderr", 1), 0);
    EXPECT_EXIT((Journal::comment("Wall %d", 3), std::_Exit(1)), testing::ExitedWithCode(1), "Wall 3");
    ASSERT_EQ(unsetenv("QUORBIN_JOURNAL"), 0);
}

TEST(BlockTimer, JournalsTextOrXml) {
    DiagnosticRecorder recorder;
    { BlockTimer timer(false, "unwanted"); }
    { BlockTimer timer(true, "createFamilyCommon id = %d", 12); }
    {
        DebugModes::DebugModeScope xml(DebugModes::BlockTimer_ForceXML, true);
        BlockTimer timer(true, "createFamilyForIFC: %s", "\"A\"<B&C");
    }
    const std::vector<AString> lines = recorder.texts(Diagnostic::Journal);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0].toUtf8(), MatchesRegex("createFamilyCommon id = 12: [0-9.]+ s"));
    EXPECT_THAT(lines[1].toUtf8(),
                MatchesRegex("<timer label=\"createFamilyForIFC: &quot;A&quot;&lt;B&amp;C\" seconds=\"[0-9.]+\"/>"));
}
