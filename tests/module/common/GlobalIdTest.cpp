/*
 * Checks how GlobalIds are computed, kept unique within an export and repeated from one export to
 * the next. Issued ids are remembered outside the fixture, so the tests call forgetIssuedIFCGuids
 * to stand for the start of a new export. Random GUIDs come from a source that a test can replace
 * through TestHooks. Ids of elements come from their parameters if those hold a valid id and are
 * generated otherwise.
 */
#include "module/common/GlobalId.h"

#include <algorithm>
#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "IFCLabel.h"
#include "host/base/Exceptions.h"
#include "host/base/TestHooks.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/ProjectInfo.h"
#include "module/common/DebugSwitches.h"

namespace {

constexpr Guid kGuid = {0x3F, 0x25, 0x04, 0xE0, 0x4F, 0x89, 0x41, 0xD3, 0x9A, 0x0C, 0x03, 0x05, 0xE8, 0x2C, 0x33, 0x01};

class GlobalIds : public ::testing::Test {
protected:
    // Ids issued by an earlier test would otherwise count as taken and change the results of this
    // one.
    GlobalIds() { forgetIssuedIFCGuids(); }
    // The hook is global as well, so a source set by one test must not reach the next.
    ~GlobalIds() override { TestHooks::setGuidSource(nullptr); }
};

// A GlobalId is a GUID of 128 bits, written as 22 digits in base 64. The number of an element changes the last 32 bits
// of the GUID, and the index of a property set the 16 bits before them.
TEST_F(GlobalIds, AreGuidsInBase64) {
    Guid ones;
    ones.fill(0xFF);
    // clang-format off
    struct Case { Guid guid; std::uint32_t number; std::uint16_t index; const char* id; };
    // 22 digits hold 132 bits, so the first digit has only 2 of them to carry and never exceeds 3.
    // The number is combined by exclusive or: the GUID ends in 0x01, and number 1 turns that into
    // 0x00, so the last digit goes from 1 to 0.
    const Case cases[] = {
        {Guid{}, 0,          0,      "0000000000000000000000"},
        {ones,   0,          0,      "3$$$$$$$$$$$$$$$$$$$$$"},
        {kGuid,  0,          0,      "0$9GJWJub1qveC0mNeB3C1"},
        {kGuid,  1,          0,      "0$9GJWJub1qveC0mNeB3C0"},
        {kGuid,  0x12345678, 0,      "0$9GJWJub1qveC0mNw66Lv"},
        {kGuid,  0x12345678, 0xABCD, "0$9GJWJub1qveCgCZw66Lv"},
    };
    // clang-format on
    for (const Case& c : cases) EXPECT_EQ(generateIFCGuid(c.guid, c.number, c.index), c.id);
}

TEST_F(GlobalIds, AreUniqueInAnExport) {
    const AString id = generateIFCGuid(kGuid, 7);
    EXPECT_EQ(id.size(), 22u);
    // An id that is already taken gives an empty string, not a different id.
    EXPECT_EQ(generateIFCGuid(kGuid, 7), "");
    // The index defaults to 0, so this is the same request again.
    EXPECT_EQ(generateIFCGuid(kGuid, 7, 0), "");
    EXPECT_NE(generateIFCGuid(kGuid, 7, 1), "");
    forgetIssuedIFCGuids();
    EXPECT_EQ(generateIFCGuid(kGuid, 7), id);
}

// --- new ids ---------------------------------------------------------------------------------------------------------

int guidRequests = 0;

TEST_F(GlobalIds, AreGeneratedAgainIfNotUnique) {
    guidRequests = 0;
    // Returns each GUID three times in a row.
    TestHooks::setGuidSource([](unsigned char(&bytes)[16]) {
        // Integer division gives 0 for requests 0 to 2, 1 for requests 3 to 5, and so on. The
        // second id thus meets two repeats before request 3 brings a new GUID.
        std::fill(std::begin(bytes), std::end(bytes), static_cast<unsigned char>(guidRequests++ / 3));
        return true;
    });
    std::set<AString> ids;
    for (int i = 0; i < 5; ++i) ids.insert(generateIFCGuid());
    EXPECT_EQ(ids.size(), 5u);
}

TEST_F(GlobalIds, FailWithoutRandomNumbers) {
    TestHooks::setGuidSource([](unsigned char(&)[16]) { return false; });
    EXPECT_THROW(generateIFCGuid(), InvalidOperationException);
    TestHooks::setGuidSource([](unsigned char(&bytes)[16]) {    // always the same
        std::fill(std::begin(bytes), std::end(bytes), static_cast<unsigned char>(1));
        return true;
    });
    EXPECT_NO_THROW(generateIFCGuid());
    // The source has nothing new to offer after the first id, so the attempts must end in an
    // exception and not in an endless loop or a duplicate.
    EXPECT_THROW(IFCLabel::createGUID(), InvalidOperationException);
}

TEST_F(GlobalIds, AreAllZeroWithTheDebugSwitch) {
    const DebugModes::DebugModeScope scope(DebugSwitches::IFCExportWithNullGuid, true);
    // Asked for twice to show that the check for uniqueness doesn't apply to these ids.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(IFCLabel::createGUID()->getString(), "0000000000000000000000");
    // Ids computed from a given GUID ignore the switch.
    EXPECT_NE(generateIFCGuid(kGuid, 1), "0000000000000000000000");
}

// --- ids of elements -------------------------------------------------------------------------------------------------

struct Thing final : ElementKind<Thing> {};
// Being an ElementType, it takes its id from IFC_TYPE_GUID, and IFC_GUID is ignored.
struct ThingType final : ElementKind<ThingType, ElementType> {};

TEST_F(GlobalIds, AreTheSameInEachExport) {
    ADocument document;
    Element& thing = document.add(std::make_unique<Thing>());
    Element& other = document.add(std::make_unique<Thing>());

    const AString id = getIFCGUID(thing);
    EXPECT_EQ(id.size(), 22u);
    EXPECT_NE(getIFCGUID(other), id);
    EXPECT_NE(getIFCGUID(thing), id) << "a second entity for one element needs an id of its own";
    forgetIssuedIFCGuids();
    EXPECT_EQ(IFCLabel::createGUID(&thing)->getString(), id) << "the next export writes the same id";
}

TEST_F(GlobalIds, AreKeptFromImportedFiles) {
    const AString importedId = "3Ep4PWnPf5fwpTTxGNkx9v";
    ADocument document;
    Element& thing = document.add(std::make_unique<Thing>());
    Element& type = document.add(std::make_unique<ThingType>());
    thing.addParamAString(IFC_GUID, importedId);
    type.addParamAString(IFC_GUID, "not a type's");
    type.addParamAString(IFC_TYPE_GUID, importedId);
    EXPECT_EQ(getIFCGUID(thing), importedId);
    EXPECT_NE(getIFCGUID(type), importedId) << "the first of two elements keeps the id";
    // Frees the imported id, which `thing` has used, so that the type can now get it.
    forgetIssuedIFCGuids();
    EXPECT_EQ(getIFCGUID(type), importedId);
    // Wrong in different ways: too short, a first digit above 3 (twice), one digit too many, a
    // space and a character outside the 64 digits.
    for (const char* damaged : {"damaged", "4Ep4PWnPf5fwpTTxGNkx9v", "$$$$$$$$$$$$$$$$$$$$$$",
                                "3Ep4PWnPf5fwpTTxGNkx9v2", "3Ep4 PWnPf5fwpTTxGNkx9", "3Ep4PWnPf5fwpTTxGNkx9é"}) {
        thing.setParameterValue(IFC_GUID, StringParameterValue(damaged));
        const AString replacement = getIFCGUID(thing);
        // Also rules out the empty string that stands for a duplicate.
        EXPECT_EQ(replacement.size(), 22u);
        EXPECT_NE(replacement, damaged);
    }
    EXPECT_EQ(getIFCGUID(Thing()).size(), 22u) << "an element without a document";
}

TEST_F(GlobalIds, OfSetsStayTheSameIfThatOfTheirElementIsDamaged) {
    ADocument document;
    Element& thing = document.add(std::make_unique<Thing>());
    thing.addParamAString(IFC_GUID, "damaged");
    std::set<AString> ids;
    // The first round starts from the damaged id, the second from the id written in the first. The
    // set's id must therefore follow from the id the element is given, not from the damaged text.
    for (int roundTrip = 0; roundTrip < 2; ++roundTrip) {
        forgetIssuedIFCGuids();
        beginIdsOf(thing);
        ids.insert(generateIdOfSet("Dimensions"));
        endIdsOfElement();
        // Stores the written id in the element, as a later import of the file would.
        thing.setParameterValue(IFC_GUID, StringParameterValue(getIFCGUID(thing)));
    }
    EXPECT_EQ(ids.size(), 1u);
}

TEST_F(GlobalIds, StayTheSameIfThatOfTheProjectIsDamaged) {
    std::set<AString> ids;
    for (int import = 0; import < 2; ++import) {
        ADocument document;
        ProjectInfo::getProjectInfo(document)->setParameterValue(IFC_PROJECT_GUID, StringParameterValue("damaged"));
        forgetIssuedIFCGuids();
        for (const ElementId spatialElement : {kProjectElementId, kSiteElementId, kBuildingElementId})
            ids.insert(getIFCGUID(document, spatialElement));
    }
    // Six calls give three ids: project, site and building differ from each other, but each is the
    // same in both documents.
    EXPECT_EQ(ids.size(), 3u);
}

TEST(DebugSwitches, AreKnownByName) {
    // Switches are looked up by these strings, so renaming one makes the test fail.
    for (const char* name : {"IFCUseBetterWallElevationSketchCode", "IFCWarnOnBadDoorOperationTypes", "VerboseIFC",
                             "ExtraIFCChecks", "TestIFCExportTable", "IFCDebugEDMToolkit", "IFCExportWithNullGuid"}) {
        EXPECT_TRUE(DebugModes::find(name)) << name;
    }
}

}    // namespace
