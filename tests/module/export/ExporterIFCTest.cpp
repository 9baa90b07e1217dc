#include "ExporterIFC.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "ExporterIFCRegistry.h"
#include "IFCTransaction.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/Exceptions.h"
#include "host/document/model/Phases.h"
#include "host/elements/project/SampleBuilding.h"
#include "module/common/DebugSwitches.h"
#include "module/export/session/ExportSession.h"

namespace {

using ::testing::ElementsAre;

class ExporterIFCTest : public ::testing::Test {
protected:
    ~ExporterIFCTest() override {
        if (ExporterIFCRegistry::isIFCExporterRegistered()) ExporterIFCRegistry::unregisterCurrentIFCExporter();
    }

    ADocument document;
    ExporterIFC session{InterfaceFileType{10}, &document};
};

TEST_F(ExporterIFCTest, WarnsOfUnknownFileTypes) {
    DiagnosticRecorder recorder;
    const ExporterIFC withKnownType(InterfaceFileType{24}, &document);
    EXPECT_TRUE(withKnownType.getExportQTO() && withKnownType.splitWallsAndColumns() && recorder.all().empty());
    const ExporterIFC withUnknownType(InterfaceFileType{99}, &document);
    EXPECT_TRUE(withUnknownType.exportAs2x3() && !withUnknownType.splitWallsAndColumns());
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: There is no file type 99. Plain IFC2x3 is used instead."));
}

// --- the external exporter -----------------------------------------------------------------------------------

struct RecordingExporter : IExporterIFC {
    explicit RecordingExporter(std::vector<AString>& files, std::exception_ptr failure = {})
        : files(files), failure(failure) {}
    void exportIFC_(ADocument&, ExporterIFC& session, DBView*) override {
        files.push_back(session.getFileName());
        if (failure) std::rethrow_exception(failure);
    }
    std::vector<AString>& files;
    const std::exception_ptr failure;
};

TEST_F(ExporterIFCTest, ExternalExporterWritesUntilItFails) {
    std::vector<AString> files;
    DiagnosticRecorder recorder;
    ExporterIFCRegistry::registerIFCExporter(std::make_unique<RecordingExporter>(files));
    session.doExport("a.ifc", &document, nullptr);
    session.doExport("b.ifc", &document, nullptr);
    EXPECT_THAT(recorder.all(), ::testing::IsEmpty());
    ExporterIFCRegistry::unregisterCurrentIFCExporter();

    for (const std::exception_ptr& failure :
         {std::make_exception_ptr(1), std::make_exception_ptr(std::runtime_error(""))}) {
        ExporterIFCRegistry::registerIFCExporter(std::make_unique<RecordingExporter>(files, failure));
        ASSERT_EQ(session.beginExport({}, 0), ItfGenericError::Success);
        session.doExport("c.ifc", &document, nullptr);
        EXPECT_NE(session.endExport(nullptr, {}), ItfGenericError::Success);
        EXPECT_FALSE(ExporterIFCRegistry::isIFCExporterRegistered());
    }
    session.doExport("d.ifc", &document, nullptr);
    EXPECT_THAT(files, ElementsAre("a.ifc", "b.ifc", "c.ifc", "c.ifc"));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("An exception thrown from exportIFC.", "An exception thrown from exportIFC.",
                            "No exporter is registered, and the host has none of its own."));
}

struct InvalidExporter final : RecordingExporter {
    using RecordingExporter::RecordingExporter;
    bool isInterfaceValid_() const override { return false; }
};

TEST_F(ExporterIFCTest, FailsIfTheExternalExporterCantBeCalled) {
    std::vector<AString> files;
    const DiagnosticSilence quiet;
    ExporterIFCRegistry::registerIFCExporter(std::make_unique<InvalidExporter>(files));
    ASSERT_EQ(session.beginExport({}, 0), ItfGenericError::Success);
    session.doExport("a.ifc", &document, nullptr);
    EXPECT_NE(session.endExport(nullptr, {}), ItfGenericError::Success);
    EXPECT_TRUE(files.empty());
}

TEST_F(ExporterIFCTest, AcceptsOnlyOneExternalExporter) {
    EXPECT_THROW(ExporterIFCRegistry::unregisterCurrentIFCExporter(), InvalidOperationException);
    std::vector<AString> files;
    Owner<IExporterIFC> first = std::make_unique<RecordingExporter>(files),
                        second = std::make_unique<RecordingExporter>(files);
    const IExporterIFC* const registered = first.get();
    ExporterIFCRegistry::registerIFCExporter(std::move(first));
    EXPECT_THROW(ExporterIFCRegistry::registerIFCExporter(std::move(second)), InvalidOperationException);
    EXPECT_EQ(ExporterIFCRegistry::getIExporterIFC(), registered);
    EXPECT_TRUE(second) << "its owner keeps it";
    EXPECT_THROW(second->exportIFC(nullptr, &session, nullptr), ArgumentNullException);
    EXPECT_THROW(second->exportIFC(&document, nullptr, nullptr), ArgumentNullException);
}

// --- data of the session -------------------------------------------------------------------------------------

TEST_F(ExporterIFCTest, CountsNonemptyStoreys) {
    const auto addStorey = [this](int levelId, double elevation) {
        session.addBuildingStorey(ElementId(levelId),
                                  *IFCLevelInfo::create(IFCAnyHandle(levelId), {}, 0, elevation, 0.3048, true));
        return session.getBuildingStoreyForWrite(ElementId(levelId));
    };
    for (IFCLevelInfo* storey : {addStorey(7, 0), addStorey(8, 10), addStorey(9, 10 + 1e-12)})
        storey->relatedElements.insert(storey->storey);
    addStorey(10, 20);
    EXPECT_EQ(session.getSession().storeys.getNumBuildingStoreys(), 2)
        << "two have the same elevation, and one is empty";
    EXPECT_NEAR(session.getBuildingStoreyForWrite(ElementId(8))->getElevation(), 3.048, 1e-12);
    addStorey(8, 30);
    EXPECT_TRUE(session.getBuildingStoreyForWrite(ElementId(8))->relatedElements.empty()) << "the storey was replaced";
    EXPECT_FALSE(session.getBuildingStoreyForWrite(ElementId(11)));
}

TEST_F(ExporterIFCTest, FindsThePieceOfAWallForAStorey) {
    constexpr ElementId kWall{1}, kTower{2}, kGround{10}, kUpper{11};
    session.registerSpaceBoundingElementHandle(IFCAnyHandle(100), kWall, kGround);
    session.registerSpaceBoundingElementHandle(IFCAnyHandle(101), kWall, kNoElement);
    session.registerSpaceBoundingElementHandle(IFCAnyHandle(102), kTower, kUpper);
    // clang-format off
    struct Case { ElementId element, level; std::uint32_t pieceHandle; };
    const Case cases[] = {
        {kWall,      kGround,    100},
        {kWall,      kUpper,     100},
        {kWall,      kNoElement, 101},
        {kTower,     kUpper,     102},
        {kTower,     kGround,    102},
        {kNoElement, kGround,    0},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.pieceHandle);
        EXPECT_EQ(session.findSpaceBoundingElementHandle(c.element, c.level), IFCAnyHandle(c.pieceHandle));
    }
    session.addViewIdToExport(ElementId(20), kGround);
    ASSERT_EQ(session.beginExport({}, 0), ItfGenericError::Success);
    EXPECT_FALSE(session.findSpaceBoundingElementHandle(kWall, kGround).hasValue());
    EXPECT_TRUE(session.getViewIdsToExport().empty());
}

TEST_F(ExporterIFCTest, FailsToExportElementsWithoutAFile) {
    SampleBuilding building(document);
    ASSERT_EQ(session.beginExport({}, 0), ItfGenericError::Success);
    for (Element* const element :
         {static_cast<Element*>(&building.veranda), static_cast<Element*>(building.groundWalls[0])})
        EXPECT_EQ(session.exportElement(nullptr, element, nullptr), 1);
}

TEST_F(ExporterIFCTest, ReferencesToExportersStayValidInNestedExports) {
    const Element* const element = document.getElements<AllProjectPhases>().at(0);
    session.pushExportState(element, nullptr);
    const Exporter& exporter = session.getCurrentExporter();
    const AString name = exporter.elementName;
    for (int depth = 0; depth < 9; ++depth) session.pushExportState(element, nullptr);
    EXPECT_EQ(exporter.elementName, name);
}

TEST_F(ExporterIFCTest, ForgetsAnInterruptedExport) {
    session.pushExportState(document.getElements<AllProjectPhases>().at(0), nullptr);
    session.getExportInfo()->pushTransform(Trf::translation({1, 2, 3}));
    session.setOwnerHistoryHandle(IFCAnyHandle(5));
    session.set2DContextHandle(IFCAnyHandle(6));
    session.set3DContextHandle(IFCAnyHandle(7), "Body");
    session.getSpaceBoundaryListForWrite().push_back(
        *IFCSpaceBoundary::create({}, {}, IFCAnyHandle(8), IFCSpaceBoundaryType::Virtual, false));
    session.getWallWallSetForWrite() = {{ElementId(9), ElementId(10)}, {ElementId(10), ElementId(9)}};
    EXPECT_EQ(session.getWallWallSet().size(), 1u) << "the order of a pair doesn't matter";
    ASSERT_EQ(session.beginExport({}, 0), ItfGenericError::Success);
    EXPECT_TRUE(session.getNameFromExporter().empty());
    EXPECT_EQ(session.getExportInfo()->projectPointIfNecessary({}), XYZ());
    for (const IFCAnyHandle& handle :
         {session.getOwnerHistoryHndForAPI(), session.get2DContextHandle(), session.get3DContextHandle("Body")})
        EXPECT_FALSE(handle.hasValue());
    EXPECT_TRUE(session.getSpaceBoundaryList().empty() && session.getWallWallSet().empty());
}

TEST_F(ExporterIFCTest, KnowsThePhasesOfItsDocument) {
    EXPECT_THAT(document.getElements<AllProjectPhases>(), ElementsAre(session.getSession().getAllProjectPhases()));
    ADocument familyDocument(ADocument::Kind::Family);
    EXPECT_EQ(ExporterIFC({}, &familyDocument).beginExport({}, 0), ItfGenericError::NoPhases);
    EXPECT_EQ(ExporterIFC({}, nullptr).beginExport({}, 0), ItfGenericError::NoPhases);
}

TEST_F(ExporterIFCTest, ReadsTheSwitchesForDoorsWhenCreated) {
    const DebugModes::DebugModeScope warn(DebugSwitches::IFCWarnOnBadDoorOperationTypes, true);
    const DebugModes::DebugModeScope calculate(DebugModes::IFCCalculateDoorOperationTypes, true);
    EXPECT_FALSE(session.getSession().warnOnBadDoorStyleOperation || session.getSession().calcDoorStyleOperation);
    const ExporterIFC nextSession({}, nullptr);
    EXPECT_TRUE(nextSession.getSession().warnOnBadDoorStyleOperation &&
                nextSession.getSession().calcDoorStyleOperation);
}

TEST_F(ExporterIFCTest, SaysWhetherItsFileHasATransaction) {
    EXPECT_FALSE(IFCFileOwner::isTransactionStarted(&session));
    const IFCTransaction transaction(session.getFileOwner());
    EXPECT_TRUE(IFCFileOwner::isTransactionStarted(&session));
    EXPECT_THROW(IFCFileOwner::isTransactionStarted(nullptr), ArgumentNullException);
}

}    // namespace
