/*
 * Exercises the style lookup on its own, without importing a file: which element a style number
 * resolves to, and which pens can be used.
 */
#include "host/base/DiagnosticListener.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;

TEST(ImportStyles, KeepTheFirstElementOfEachStyle) {
    DiagnosticRecorder recorder;
    ImportStyles styles;
    styles.setStyle(5, ElementId(70));
    styles.setStyle(5, ElementId(71));
    EXPECT_EQ(styles.findStyle(5), ElementId(70));
    EXPECT_FALSE(styles.findStyle(6).isValid());
    EXPECT_EQ(styles.getColorForStyle(6), 16777216u);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: GStyle 70 already created for style #5"));
}

TEST(ImportStyles, TrackAvailablePenWidths) {
    ImportStyles styles;
    styles.setPenWidthUnavailable(5);
    // Pens -1 to 1 and 17 fall outside the usable range of 2 to 16, so both of its ends are
    // tested.
    for (int pen = -1; pen <= 17; ++pen)
        EXPECT_EQ(styles.isPenWidthAvailable(pen), pen >= 2 && pen <= 16 && pen != 5) << pen;
}

}    // namespace
