#include "module/import/geometry/RepresentationReader.h"

#include "host/base/Resources.h"
#include "host/display/GGroup.h"
#include "module/import/geometry/ImportData.h"
#include "module/import/session/ImportResult.h"
#include "tests/module/common/Near.h"
#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Lengths are in feet.
class Representations : public ImportFile {
protected:
    void open(const std::string& items) {
        begin("#1=IFCSHAPEREPRESENTATION(#2,$,$,(" + items + "));"
              "#2=IFCGEOMETRICREPRESENTATIONCONTEXT($,$,3,0.001,#3,$);#3=IFCAXIS2PLACEMENT3D(#4,$,$);#4=IFCCARTESIANPOINT((10.,0.,0.));"
              "#10=IFCPOLYLINE((#11,#12));#11=IFCCARTESIANPOINT((0.,0.));#12=IFCCARTESIANPOINT((4.,0.));"
              "#20=IFCPOLYLINE((#11,#12,#21));#21=IFCCARTESIANPOINT((4.,3.));#30=IFCBOUNDINGBOX(#4,1.,1.,1.);"
              "#40=IFCSPHERE(#3,1.);#41=IFCSPHERE(#3,2.);#50=IFCPOLYLINE((#11,#11));");
    }
    std::vector<AString> warnings() const { return {importer->getGenericUserWarnings().begin(), importer->getGenericUserWarnings().end()}; }
};

TEST_F(Representations, GiveWhatCanBeRead) {
    const AString spheres = AString::format(AString::loadString(IDS_IFC_KIND_NOT_IMPORTED), "IfcSphere");
    struct Case { const char* name; const char* items; Err err; int nodes; std::vector<AString> warnings; };
    const Case cases[] = {
        {"curves",            "#10,#20",     0,            3, {}},
        {"a box",             "#30,#10",     0,            1, {}},
        {"a box alone",       "#30",         kNotImported, 0, {}},
        {"an unknown kind",   "#40,#10,#41", 0,            1, {spheres + " #40 #41"}},
        {"unknown kinds",     "#40",         kUnsupported, 0, {spheres + " #40"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        open(c.items);
        GGroup group;
        EXPECT_EQ(processIFCRepresentation(entity(1), *importer, {.group = &group}), c.err);
        EXPECT_EQ(group.numSubNodes(), c.nodes);
        EXPECT_EQ(warnings(), c.warnings);
        importer.reset();
    }
}

TEST_F(Representations, FillRecords) {
    open("#10");
    IFCImportCurveData axis(false);
    ASSERT_EQ(processIFCRepresentation(entity(1), *importer, {.record = &axis}), 0);
    ASSERT_TRUE(axis.getSingleCurve());
    EXPECT_THAT(axis.getSingleCurve()->getEnd(1), Near(XYZ(14, 0, 0)));    // in the frame of the context
    EXPECT_EQ(axis.getTolerance(), 0.001);

    IFCImportInstanceData instance;
    EXPECT_EQ(processIFCRepresentation(entity(1), *importer, {.record = &instance}), kNotImported);    // no mapped item
    EXPECT_EQ(instance.getRepresentation(), entity(1));
    EXPECT_THAT(warnings(), IsEmpty());

    EXPECT_EQ(processIFCRepresentation(entity(1), *importer, {}), kRecordRefused);
    EXPECT_EQ(processIFCRepresentation({}, *importer, {.record = &axis}), kNotImported);
}

TEST(ImportData, RectanglesNeedTwoDirections) {
    struct Case { XYZ corner; Err err; };
    for (const Case& c : {Case{{1, 0, 0}, 1}, {{0, 0, 5}, 1}, {{1, 0, 1}, 0}, {{1, 1, 0}, 0}, {{0, 0, 0}, 1}}) {
        IFCRectangularProfileDefSubData rectangle;
        EXPECT_EQ(rectangle.setPoints({}, c.corner), c.err);
        EXPECT_EQ(rectangle.isValid(), c.err == 0);
    }
}

}  // namespace
