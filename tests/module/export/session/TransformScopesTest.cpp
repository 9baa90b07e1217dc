/*
 * Checks objects that put transforms or records on a shared stack and take them off when they are
 * destroyed. The import tests push placements in metres through nested scopes and read the
 * combined result in feet. The export tests go from feet to metres through frames set on a
 * session, and also check which record the session holds as current. Several tests close an inner
 * block and then look at what is left, so braces and declaration order are part of what is tested.
 */
#include "IFCTmpTrfSetter.h"

#include "host/base/DiagnosticListener.h"
#include "host/document/interop/ItfInfo.h"
#include "host/document/model/Units.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/export/geometry/IFCInfo.h"
#include "module/export/session/ExportSession.h"
#include "tests/module/common/Near.h"

namespace {

using ::testing::ElementsAre;

const Trf kQuarterTurn = Trf::rotation({0, 0, 1}, kPi / 2);

class ImportScopes : public ::testing::Test {
protected:
    // `info` is built from `scale` before this body runs, so the results in feet also depend on
    // `info` seeing a scale that is set later.
    ImportScopes() { scale.setLinearScale(kFeetPerMetre); }

    ItfImportExportInfo scale;
    ItfImportInfo info{scale};
};

// A storey 10 m east of the site, and in it a wall turned by 90 degrees and 2 m along the storey's x axis.
TEST_F(ImportScopes, CombinePlacementsAndConvertMetresToFeet) {
    IFCImportTrfScope storey(&info);
    storey.pushTrf(Trf::translation({10, 0, 0}));
    {
        IFCImportTrfScope wall(&info);
        wall.pushTrf(Trf::translation({2, 0, 0}));
        wall.pushTrf(kQuarterTurn);
        EXPECT_THAT(wall.getTrf().origin, Near(XYZ(12 * kFeetPerMetre, 0, 0)));
        EXPECT_THAT(wall.getTrf().x, Near(XYZ(0, 1, 0)));
        // The point is first turned to (0, 3, 0), then moved by 2 m and 10 m, which gives (12, 3,
        // 0) in metres.
        EXPECT_THAT(info.transformPointIfNecessary({3, 0, 0}), Near(XYZ(12 * kFeetPerMetre, 3 * kFeetPerMetre, 0)));
    }
    EXPECT_THAT(storey.getTrf().origin, Near(XYZ(10 * kFeetPerMetre, 0, 0)));
}

TEST_F(ImportScopes, PopWhatTheyPushed) {
    {
        const IFCImportTrfScope outer(&info);
        IFCImportTrfScope scope(&info);
        scope.pushTrf(Trf());
        scope.pushTrf(kQuarterTurn);
        scope.pushTrf(Trf::translation({1, 0, 0}));
        // `outer` pushed nothing and still sees what `scope` pushed, because both work on `info`.
        // The turn came before the step of 1 m along x, so the step ends up along y.
        EXPECT_THAT(outer.getTrf().origin, Near(XYZ(0, kFeetPerMetre, 0)));
    }
    EXPECT_TRUE(IFCImportTrfScope(&info).getTrf().isIdentity());
}

TEST_F(ImportScopes, IgnoreOnlySingularTransforms) {
    const double milli = 1e-3;
    struct Case {
        const char* name;
        Trf trf;
        bool isAccepted;
    };
    // The braces hold three axes and the origin. Two equal axes or a zero axis give a determinant
    // of 0. Comparisons with NaN are false, so a plain test for 0 would miss the last case.
    const Case cases[] = {
        {"millimetres to metres", {{milli, 0, 0}, {0, milli, 0}, {0, 0, milli}, {}}, true},
        {"mirrored", {{-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}}, true},
        {"two equal axes", {{1, 0, 0}, {1, 0, 0}, {0, 0, 1}, {5, 0, 0}}, false},
        {"no axis", {{}, {0, 1, 0}, {0, 0, 1}, {5, 0, 0}}, false},
        {"NaN", {{std::nan(""), 0, 0}, {0, 1, 0}, {0, 0, 1}, {}}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        DiagnosticRecorder recorder;
        IFCImportTrfScope scope;
        scope.pushTrf(c.trf);
        EXPECT_EQ(scope.getTrf(), c.isAccepted ? c.trf : Trf());
        EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), c.isAccepted ? 0u : 1u);
    }
}

// --- export ----------------------------------------------------------------------------------------------------------

class ExportScopes : public ::testing::Test {
protected:
    ExportScopes() { session.setLinearScale(0.3048); }    // metres

    ExportSession session{{}, nullptr};
};

TEST_F(ExportScopes, SetAFrameUntilTheyEnd) {
    const XYZ point(1, 0, 0), origin(10, 0, 0), x(0, 1, 0), y(-1, 0, 0);
    {
        IFCTmpTrfSetter door, unused;
        EXPECT_EQ(door.initialize(session, &origin, &x, &y), 0);
        // The frame takes (1, 0, 0) to its origin plus one step along its x axis, (10, 1, 0) in
        // feet, which is then scaled by 0.3048.
        EXPECT_THAT(session.getIFCExportInfo().projectPointIfNecessary(point), Near(XYZ(3.048, 0.3048, 0)));
        EXPECT_NE(door.initialize(session, &origin, nullptr, nullptr), 0) << "it is in use";
        EXPECT_THAT(session.getIFCExportInfo().projectPointIfNecessary(point), Near(XYZ(3.048, 0.3048, 0)));
        // A direction is turned, but neither moved nor scaled.
        EXPECT_THAT(session.getIFCExportInfo().projectVectorIfNecessary(point), Near(XYZ(0, 1, 0)));
    }
    EXPECT_THAT(session.getIFCExportInfo().projectPointIfNecessary(point), Near(XYZ(0.3048, 0, 0)));
}

TEST_F(ExportScopes, PopOnlyTheirOwnFrame) {
    const XYZ origin(10, 0, 0), x(1, 0, 0), y(0, 0, 1);
    DiagnosticRecorder recorder;
    {
        // Held by pointer so that it can end before `inner`, since locals are destroyed in reverse
        // order.
        auto outer = std::make_unique<IFCTmpTrfSetter>();
        IFCTmpTrfSetter inner;
        ASSERT_EQ(outer->initialize(session, &origin, nullptr, nullptr), 0);
        ASSERT_EQ(inner.initialize(session, &origin, &x, &y), 0);
        outer.reset();
        // The third axis is x cross y = (0, -1, 0), so `inner` takes the point to (10, -1, 0). The
        // 20 shows that the frame of `outer` still counts after its setter is gone.
        EXPECT_THAT(session.getIFCExportInfo().projectPointIfNecessary({0, 0, 1}), Near(XYZ(20, -1, 0) * 0.3048))
            << "the third axis is perpendicular to the others";
    }
    EXPECT_THAT(session.getIFCExportInfo().projectPointIfNecessary(origin), Near(origin * 0.3048));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("A transform was removed before the one inside it."));
}

TEST_F(ExportScopes, MakeTheNewestRecordCurrent) {
    std::vector<IFCAnyHandle> curves;
    const IFCInfo outer(curves, session, Plane(), {0, 0, 1});
    {
        const IFCInfo inner(curves, session, Plane(), {0, 0, 1});
        EXPECT_EQ(session.getCurrIFCInfo(), &inner);
    }
    EXPECT_EQ(session.getCurrIFCInfo(), &outer);
}

TEST_F(ExportScopes, KeepRecordsThatOthersPushed) {
    std::vector<IFCAnyHandle> curves;
    IFCInfo outer(curves, session, Plane(), {0, 0, 1});
    DiagnosticRecorder recorder;
    {
        const IFCInfo inner(curves, session, Plane(), {0, 0, 1});
        // The records pushed are now outer, inner, outer, so `inner` does not find itself on top
        // when it ends.
        session.pushIFCInfo(&outer);
    }
    EXPECT_EQ(session.getCurrIFCInfo(), &outer);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("Unmatched push/pop in ExporterIFCCurrInfoSetter"));
    for (int i = 0; i < 4; ++i) session.popIFCInfo();    // more than there are
    EXPECT_EQ(session.getCurrIFCInfo(), nullptr);
    session.pushIFCInfo(&outer);    // because the destructor of `outer` removes it
}

}    // namespace
