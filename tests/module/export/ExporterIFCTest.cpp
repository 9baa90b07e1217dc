#include "ExporterIFC.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "ExporterIFCRegistry.h"
#include "IFCTransaction.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/Exceptions.h"
#include "host/document/model/Phases.h"
#include "module/common/DebugSwitches.h"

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

// --- the external exporter -----------------------------------------------------------------------------------

struct TrialExporter : IExporterIFC {
    explicit TrialExporter(std::vector<AString>& files, bool isBroken = false) : files(files), isBroken(isBroken) {}
    void exportIFC_(ADocument&, ExporterIFC& session, DBView*) override {
        files.push_back(session.getFileName());
        if (isBroken) throw 1;
    }
    std::vector<AString>& files;
    const bool isBroken;
};

TEST_F(ExporterIFCTest, ExternalExporterWritesUntilItFails) {
    std::vector<AString> files;
    DiagnosticRecorder recorder;
    ExporterIFCRegistry::registerIFCExporter(std::make_unique<TrialExporter>(files));
    session.doExport("a.ifc", &document, nullptr);
    session.doExport("b.ifc", &document, nullptr);
    EXPECT_THAT(recorder.all(), ::testing::IsEmpty());
    ExporterIFCRegistry::unregisterCurrentIFCExporter();

    ExporterIFCRegistry::registerIFCExporter(std::make_unique<TrialExporter>(files, true));
    session.doExport("c.ifc", &document, nullptr);
    EXPECT_FALSE(ExporterIFCRegistry::isIFCExporterRegistered());
    session.doExport("d.ifc", &document, nullptr);
    EXPECT_THAT(files, ElementsAre("a.ifc", "b.ifc", "c.ifc"));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("An exception thrown from exportIFC.",
                            "No exporter is registered, and the host has none of its own."));
}

TEST_F(ExporterIFCTest, ThereIsOneExternalExporter) {
    EXPECT_THROW(ExporterIFCRegistry::unregisterCurrentIFCExporter(), InvalidOperationException);
    std::vector<AString> files;
    Owner<IExporterIFC> first = std::make_unique<TrialExporter>(files), second = std::make_unique<TrialExporter>(files);
    const IExporterIFC* const registered = first.get();
    ExporterIFCRegistry::registerIFCExporter(std::move(first));
    EXPECT_THROW(ExporterIFCRegistry::registerIFCExporter(std::move(second)), InvalidOperationException);
    EXPECT_EQ(ExporterIFCRegistry::getIExporterIFC(), registered);
    EXPECT_TRUE(second) << "it stays with its owner";
    EXPECT_THROW(second->exportIFC(nullptr, &session, nullptr), ArgumentNullException);
    EXPECT_THROW(second->exportIFC(&document, nullptr, nullptr), ArgumentNullException);
}

// --- the records ---------------------------------------------------------------------------------------------

TEST_F(ExporterIFCTest, ElementsFindTheirStoreys) {
    EXPECT_FALSE(session.getBuildingStorey(ElementId(7)).storey.hasValue());
    session.getBuildingStoreysForWrite()[ElementId(9)].storey = IFCAnyHandle(90);
    session.getBuildingStoreysForWrite()[ElementId(7)].storey = IFCAnyHandle(70);
    struct Case { int level; std::uint32_t storey; bool isWritten; };
    for (const Case& c : {Case{7, 70, true}, {9, 90, true}, {8, 70, false}, {-1, 0, false}}) {
        SCOPED_TRACE(c.level);
        EXPECT_EQ(session.getBuildingStorey(ElementId(c.level)).storey, IFCAnyHandle(c.storey));
        EXPECT_EQ(session.getBuildingStoreyForWrite(ElementId(c.level)) != nullptr, c.isWritten);
    }
}

TEST_F(ExporterIFCTest, OpeningsFindThePieceOfTheirWall) {
    constexpr ElementId kWall{1}, kTower{2}, kGround{10}, kUpper{11};
    session.registerHostObject(kWall, kGround, IFCAnyHandle(100));
    session.registerHostObject(kWall, kNoElement, IFCAnyHandle(101));
    session.registerHostObject(kTower, kUpper, IFCAnyHandle(102));
    struct Case { ElementId element, level; std::uint32_t piece; };
    const Case cases[] = {
        {kWall,      kGround,    100},
        {kWall,      kUpper,     101},
        {kWall,      kNoElement, 101},
        {kTower,     kUpper,     102},
        {kTower,     kGround,    0},
        {kNoElement, kGround,    0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.piece);
        EXPECT_EQ(session.findHostObjectHandle(c.element, c.level), IFCAnyHandle(c.piece));
    }
    session.getDBViewsToExportForWrite()[ElementId(20)] = kGround;
    session.clearMaps();
    EXPECT_FALSE(session.findHostObjectHandle(kWall, kGround).hasValue());
    EXPECT_TRUE(session.getDBViewsToExportForWrite().empty());
}

TEST_F(ExporterIFCTest, KnowsThePhasesOfItsDocument) {
    EXPECT_THAT(document.getElements<AllProjectPhases>(), ElementsAre(session.getAllProjectPhases()));
    ADocument family(ADocument::Kind::Family);
    EXPECT_FALSE(ExporterIFC({}, &family).getAllProjectPhases());
    EXPECT_FALSE(ExporterIFC({}, nullptr).getAllProjectPhases());
}

TEST_F(ExporterIFCTest, TakesTheSwitchesForDoorsAsTheyWereAtItsStart) {
    const DebugModes::DebugModeScope warn(DebugSwitches::IFCWarnOnBadDoorOperationTypes, true);
    const DebugModes::DebugModeScope calculate(DebugModes::IFCCalculateDoorOperationTypes, true);
    EXPECT_FALSE(session.warnOnBadDoorStyleOperation() || session.calcDoorStyleOperation());
    const ExporterIFC next({}, nullptr);
    EXPECT_TRUE(next.warnOnBadDoorStyleOperation() && next.calcDoorStyleOperation());
}

TEST_F(ExporterIFCTest, SaysWhetherItsFileHasATransaction) {
    EXPECT_FALSE(IFCFileOwner::isTransactionStarted(&session));
    const IFCTransaction transaction(session.getFileOwner());
    EXPECT_TRUE(IFCFileOwner::isTransactionStarted(&session));
    EXPECT_THROW(IFCFileOwner::isTransactionStarted(nullptr), ArgumentNullException);
}

}  // namespace
