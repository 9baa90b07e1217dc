#include "host/base/FileUtil.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "host/base/AutoName.h"
#include "host/base/Exceptions.h"
#include "host/base/TestHooks.h"

using namespace FileUtil;

namespace {

void writeFile(const AString& path, const char* content) { std::ofstream(path.toUtf8()) << content; }

}    // namespace

TEST(FileUtil, SplitsPaths) {
    struct Case {
        const char* path;
        const char* folder;
        const char* name;
        const char* extension;
        const char* directory;
    };
    // clang-format off
    const Case cases[] = {
        {"/a/b/house.ifc",  "/a/b/", "house",    ".ifc",    "/a/b"},
        {"house.v2.ifcZIP", "",      "house.v2", ".ifcZIP", ""},
        {"/house",          "/",     "house",    "",        "/"},
        {"a.b/house",       "a.b/",  "house",    "",        "a.b"},
        {"a/.hidden",       "a/",    ".hidden",  "",        "a"},
        {"a/b/",            "a/b/",  "",         "",        "a/b"},
        {"",                "",      "",         "",        ""},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.path);
        const PathParts parts = Split(c.path);
        EXPECT_EQ(parts.folder, c.folder);
        EXPECT_EQ(parts.name, c.name);
        EXPECT_EQ(parts.extension, c.extension);
        EXPECT_EQ(directoryFromFile(c.path), c.directory);
    }
}

TEST(FileUtil, TemporaryFoldersArePrivateAndDeletedWithTheirContents) {
    AString path;
    {
        AutoCleanTempFolder folder;
        path = folder.getPath();
        EXPECT_EQ(std::filesystem::status(path.toUtf8()).permissions(), std::filesystem::perms::owner_all);
        const AString nestedFolder = joinPath(path, "Gr\u00F6\u00DFe/b/c");
        EXPECT_FALSE(dirExists(nestedFolder));
        EXPECT_TRUE(createDirectory(nestedFolder));
        EXPECT_TRUE(createDirectory(nestedFolder));
        EXPECT_TRUE(dirExists(nestedFolder));
        EXPECT_FALSE(fileExists(nestedFolder));
        writeFile(joinPath(nestedFolder, "x"), "x");
        EXPECT_TRUE(fileExists(joinPath(nestedFolder, "x")));
        EXPECT_FALSE(createDirectory(joinPath(nestedFolder, "x/y")));
    }
    EXPECT_FALSE(dirExists(path));
}

TEST(FileUtil, MakesNewGuids) {
    std::set<AString> guids;
    for (int i = 0; i < 1000; ++i) guids.insert(getGUIDString());
    EXPECT_EQ(guids.size(), 1000u);

    TestHooks::setGuidSource([](unsigned char(&bytes)[16]) {
        std::fill(bytes, bytes + 16, 0xFF);
        return true;
    });
    EXPECT_EQ(getGUIDString(), "FFFFFFFF-FFFF-4FFF-BFFF-FFFFFFFFFFFF");
    TestHooks::setGuidSource([](unsigned char(&)[16]) { return false; });
    EXPECT_THROW(getGUIDString(), InternalException);
    TestHooks::setGuidSource(nullptr);
}

TEST(AutoName, FindsTheSchemasFolder) {
    EXPECT_TRUE(dirExists(joinPath(AutoName::installedDirectory(), "EDM")));
    AutoName::setInstalledDirectory("/elsewhere");
    EXPECT_EQ(AutoName::installedDirectory(), "/elsewhere");
    AutoName::setInstalledDirectory({});
    EXPECT_NE(AutoName::installedDirectory(), "/elsewhere");
}
