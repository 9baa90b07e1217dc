#include <filesystem>

#include "IFCFileWriteOptions.h"
#include "OpenFile.h"
#include "host/base/AutoName.h"
#include "host/base/DebugModes.h"
#include "host/document/interop/ItfFilter.h"
#include "module/toolkit/IFCInverseManager.h"
#include "tests/SourceTree.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(IFCFileOwnerCreate, RefusesInvalidOptionsBeforeCallingTheToolkit) {
    struct Case {
        const char* schemaFile;
        const char* schemaName;
        const char* message;
    };
    const std::string file = inSourceTree("EDM/IFC2X3_TC1.exp");
    const char* const kExisting = file.c_str();
    const Case cases[] = {
        {"missing.exp", "IFC2x3", "Schema file does not exist."},
        {"missing.exp", "", "Schema file does not exist."},
        {kExisting, "", "Schema name is not valid."},
        {kExisting, "IFC2x3,IFC", "Schema name is not valid."},
    };
    sdai::testing::reset();
    for (const Case& c : cases) {
        IFCFileModelOptions options;
        options.setSchemaFile(c.schemaFile);
        options.setSchemaName(c.schemaName);
        EXPECT_REFUSED(IFCFileOwner::create(options), InvalidOperationException, c.message);
    }
    EXPECT_EQ(sdai::testing::callsSinceReset(), 0);
}

class IFCFileOwnerTest : public OpenFile {};

TEST_F(IFCFileOwnerTest, LoadsTheSchemaOfAVersion) {
    struct Case {
        IFCVersion version;
        const char* schema;
    };
    const Case cases[] = {{IFCVersion::IFC2x2, "IFC2x2_FINAL"},
                          {IFCVersion::IFC2x2Coordination, "IFC2x2_FINAL"},
                          {IFCVersion::IFC2x3, "IFC2x3"},
                          {IFCVersion::IFC2x3NoCutPatterns, "IFC2x3"}};
    for (const Case& c : cases) {
        file = IFCFileOwner::create(IFCFileModelOptions::forVersion(c.version));
        EXPECT_NE(edmiGetSchema(c.schema), 0u) << c.schema;
    }
}

TEST_F(IFCFileOwnerTest, ClosesOnce) {
    file->close();
    sdai::testing::reset();
    file->close();
    EXPECT_EQ(sdai::testing::callsSinceReset(), 0);
}

TEST_F(IFCFileOwnerTest, ClosesEvenIfItsDatabaseCantBeDeleted) {
    sdai::testing::failCall("edmiDeleteDatabase", 1, sdai::kBadFile);
    DiagnosticRecorder recorder;
    file->close();
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), ::testing::Contains(AString("IFC: EDM: Error deleting database")));
    file->close();
}

TEST_F(IFCFileOwnerTest, KeepsItsTraceForDevelopers) {
    const DebugModes::DebugModeScope traced(*DebugModes::find("IFCDebugEDMToolkit"), true);
    DiagnosticRecorder recorder;
    file = IFCFileOwner::create(ifc2x3());
    EXPECT_ANY_THROW(file->createInstance("IfcCastle"));
    file->close();
    file.reset();
    const std::string message = recorder.texts(Diagnostic::Output).at(0).toUtf8(),
                      traceFile = message.substr(message.find('/'), message.find('\n') - message.find('/'));
    EXPECT_TRUE(std::filesystem::exists(traceFile)) << message;
    std::filesystem::remove_all(std::filesystem::path(traceFile).parent_path());
}

// Several owners may refer to one model, and each may close it. Closing a model doesn't close one that was opened
// later.
TEST_F(IFCFileOwnerTest, ClosesOnlyItsOwnModel) {
    IFCFileOwner other;
    other = *file;
    file->close();
    other.close();

    file = IFCFileOwner::create(ifc2x3());
    const OwnerReturn<IFCFileOwner> next = IFCFileOwner::create(ifc2x3());
    file->close();
    EXPECT_TRUE(next->createInstance("IfcWall").hasValue());
}

TEST_F(IFCFileOwnerTest, LeavesNoDatabaseOpenIfCreationFails) {
    sdai::testing::failCall("edmiCreateModel", 2, sdaiOutOfStore);
    EXPECT_THROW(IFCFileOwner::create(ifc2x3()), InvalidOperationException);
    edmiCloseDatabase("zqk");
    EXPECT_EQ(sdaiErrorQuery(), sdai::kNotOpen);
}

// Callers need to know which of their calls failed.
TEST_F(IFCFileOwnerTest, ExceptionsNameTheCalledFunction) {
    const IFCAnyHandle person = file->createInstance("IfcPerson");
    struct Case {
        const char* failingCall;
        const char* function;
        std::function<void()> call;
    };
    const Case cases[] = {
        {"sdaiCreateInstanceBN", "IFCFileOwner::createInstance", [&] { file->createInstance("IfcWall"); }},
        {"sdaiCreateInstanceBN", "IFCFileOwner::createPolyline", [&] { file->createPolyline({}); }},
        {"sdaiCreateAggrBN", "IFCAnyHandle::setAttribute",
         [&] { person.setAttribute("MiddleNames", Arr<AString>{"Ann"}); }},
        {"edmiWriteStepFileEx", "IFCFileOwner::write", [&] { file->write({}); }},
        {"sdaiCloseModel", "IFCFileOwner::close", [&] { file->close(); }},
        {"edmiDefineSchema", "IFCFileOwner::create", [&] { IFCFileOwner::create(ifc2x3()); }},
        {"edmiCreateModel", "IFCFileOwner::create", [&] { IFCFileOwner::create(ifc2x3()); }},
    };
    for (const Case& c : cases) {
        sdai::testing::failCall(c.failingCall, 1, sdaiOutOfStore);
        try {
            c.call();
            ADD_FAILURE() << c.function;
        } catch (const InvalidOperationException& refusal) {
            EXPECT_EQ(refusal.getFunctionId().qualifiedName(), c.function);
        }
    }
}

TEST_F(IFCFileOwnerTest, PreparesForReadingOrCreatesABareModel) {
    EXPECT_EQ(file->initializeEDM(true), ItfGenericError::Success);
    EXPECT_TRUE(file->createInstance("IfcWall").hasValue());
    file->close();    // works although a bare model has no header

    EXPECT_EQ(file->initializeEDM(false), ItfGenericError::Success);
    for (const char* schema : {"IFC2x_FINAL", "IFC2x2_FINAL", "IFC2x3"}) EXPECT_NE(edmiGetSchema(schema), 0u) << schema;

    AutoName::setInstalledDirectory("/nowhere");
    EXPECT_EQ(file->initializeEDM(false), ItfGenericError::SessionFailed);
    AutoName::setInstalledDirectory("");
}

// --- inverse attributes ----------------------------------------------------------------------------------------------

class IFCInverseManagerTest : public OpenFile {
protected:
    IFCAnyHandle placeDoor(const IFCAnyHandle& placement) {
        return file->createDoor({}, {}, {}, {}, {}, placement, {}, {}, {}, {});
    }
    std::set<IFCAnyHandle> getInverse(const IFCAnyHandle& instance, const char* attribute) {
        std::set<IFCAnyHandle> found;
        EXPECT_EQ(getIFCInverseManager().getInverse(instance, attribute, found), 0);
        return found;
    }

    IFCTransaction transaction{*file};
    IFCAnyHandle placement = file->createInstance("IfcLocalPlacement");
};

TEST_F(IFCInverseManagerTest, FollowsTheModel) {
    IFCAnyHandle first = placeDoor(placement);
    const IFCAnyHandle second = placeDoor(placement);
    EXPECT_THAT(getInverse(placement, "PlacesObject"), ElementsAre(first, second));
    EXPECT_THAT(getInverse(placement, "placesobject"), ElementsAre(first, second));
    EXPECT_THAT(getInverse(placement, "ReferencedByPlacements"), IsEmpty());

    first.Delete();
    EXPECT_THAT(getInverse(placement, "PlacesObject"), ElementsAre(second));
    second.set("ObjectPlacement", file->createInstance("IfcLocalPlacement"));
    EXPECT_THAT(getInverse(placement, "PlacesObject"), IsEmpty());
}

TEST_F(IFCInverseManagerTest, FindsReferrersWithListsAndSingleAttributes) {
    const IFCAnyHandle opening = file->createInstance("IfcOpeningElement");
    const IFCAnyHandle wall = file->createInstance("IfcWall");
    const IFCAnyHandle relation = file->createRelVoidsElement({}, {}, {}, {}, wall, opening);
    EXPECT_THAT(getInverse(opening, "VoidsElements"), ElementsAre(relation));

    const IFCAnyHandle containment = file->createInstance("IfcRelContainedInSpatialStructure");
    containment.set("RelatedElements", std::set<IFCAnyHandle>{wall});
    EXPECT_THAT(getInverse(wall, "ContainedInStructure"), ElementsAre(containment));
}

TEST_F(IFCInverseManagerTest, ReturnsNothingIfUserControlled) {
    IFCFileModelOptions options = ifc2x3();
    options.setUserControlledInverses(true);
    const OwnerReturn<IFCFileOwner> userControlled = IFCFileOwner::create(options);
    IFCTransaction transaction(*userControlled);
    const IFCAnyHandle placement = userControlled->createInstance("IfcLocalPlacement");
    userControlled->createDoor({}, {}, {}, {}, {}, placement, {}, {}, {}, {});
    EXPECT_THAT(getInverse(placement, "PlacesObject"), IsEmpty());

    userControlled->initializeEDM(false);
    EXPECT_FALSE(getIFCInverseManager().isUserControlled()) << "the next import needs inverse attributes";
}

}    // namespace
