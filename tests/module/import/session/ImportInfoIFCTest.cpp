// What an import remembers of styles.
#include "host/base/DiagnosticListener.h"
#include "module/import/session/ImportInfoIFC.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;

TEST(ImportStyles, AreMadeOnce) {
    DiagnosticRecorder recorder;
    ItfImportExportInfo common;
    ImportInfoIFC info(common);
    info.reset(true);
    info.setStyle(5, ElementId(70));
    info.setStyle(5, ElementId(71));
    EXPECT_EQ(info.findStyle(5), ElementId(70));
    EXPECT_FALSE(info.findStyle(6).isValid());
    EXPECT_EQ(info.getColorForStyle(6), 16777216u);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: GStyle 70 already created for style #5"));

    info.setPenWidthUnavailable(5);
    for (int pen = -1; pen <= 17; ++pen) EXPECT_EQ(info.isPenWidthAvailable(pen), pen >= 2 && pen <= 16 && pen != 5) << pen;
    info.reset(true);
    EXPECT_TRUE(info.isPenWidthAvailable(5));
    EXPECT_FALSE(info.findStyle(5).isValid());
}

}  // namespace
