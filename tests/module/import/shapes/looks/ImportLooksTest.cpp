#include "host/base/DiagnosticListener.h"
#include "module/import/shapes/looks/ImportLooks.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;

TEST(ImportStyles, AreCreatedOnce) {
    DiagnosticRecorder recorder;
    ImportLooks looks;
    looks.setStyle(5, ElementId(70));
    looks.setStyle(5, ElementId(71));
    EXPECT_EQ(looks.findStyle(5), ElementId(70));
    EXPECT_FALSE(looks.findStyle(6).isValid());
    EXPECT_EQ(looks.getColorForStyle(6), 16777216u);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: GStyle 70 already created for style #5"));

    looks.setPenWidthUnavailable(5);
    for (int pen = -1; pen <= 17; ++pen)
        EXPECT_EQ(looks.isPenWidthAvailable(pen), pen >= 2 && pen <= 16 && pen != 5) << pen;
}

}    // namespace
