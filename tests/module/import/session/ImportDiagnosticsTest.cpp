#include "module/import/session/ImportDiagnostics.h"

#include "tests/module/import/ImportFile.h"

namespace {

TEST_F(ImportFile, MissingValuesAreReported) {
    begin("#12=IFCWALL('w',$,$,$,$,$,$,$);");
    const IFCAnyHandle wall = entity(12), none;
    struct Case { IFCAnyHandle entity; int argument; DbgSeverity severity; const char* text; };
    const Case cases[] = {
        {wall, 3,             DbgSeverity::Ordinary, "IFC: Expected value for argument 3 of IfcWall (#12), found '$'"},
        {wall, kSomeArgument, DbgSeverity::Serious,  "IFC: Expected value for argument of IfcWall (#12), found '$'"},
        {wall, kNoHandle,     DbgSeverity::Ordinary, "IFC: Handle has no value."},
        {none, 3,             DbgSeverity::Ordinary, "IFC: Invalid handle passed to giveExpectedValueWarning."},
    };
    for (const Case& c : cases) {
        DiagnosticRecorder recorder;
        giveExpectedValueWarning(c.entity, c.argument);
        ASSERT_EQ(recorder.all().size(), 1u);
        EXPECT_EQ(recorder.all()[0].text, c.text);
        EXPECT_EQ(recorder.all()[0].severity, c.severity);
    }
    DiagnosticRecorder recorder;
    giveExpectedValueWarning(none, kNoHandle, &session().getWarnings());
    giveExpectedValueWarning(none, kNoHandle, &session().getWarnings());
    EXPECT_TRUE(recorder.all().empty());
    EXPECT_THAT(importer->getGenericUserWarnings(), ::testing::ElementsAre("IFC: Handle has no value."));
}

}  // namespace
