#include "module/toolkit/ZipContainer.h"

#include <gmock/gmock.h>
#include <minizip/unzip.h>
#include <minizip/zip.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>

#include "host/base/DiagnosticListener.h"
#include "host/base/FileUtil.h"
#include "tests/FullDisk.h"

using testing::UnorderedElementsAre;

namespace {

struct Entry {
    std::string name, content;
};

// Each test has a folder for its files, and a target folder inside it, into which archives are unpacked.
class ZipContainer : public testing::Test {
protected:
    ZipContainer() { std::filesystem::create_directory(target()); }

    std::string path(const std::string& name) const { return folder_.getPath().toUtf8() + "/" + name; }
    std::string target() const { return path("target"); }

    std::string writeFile(const std::string& name, const std::string& content) const {
        std::ofstream(path(name), std::ios::binary) << content;
        return path(name);
    }

    static std::string readFile(const std::string& path) {
        std::ostringstream content;
        content << std::ifstream(path, std::ios::binary).rdbuf();
        return content.str();
    }

    std::string writeArchive(const std::vector<Entry>& entries) const {
        zipFile archive = zipOpen64(path("archive.zip").c_str(), APPEND_STATUS_CREATE);
        for (const Entry& entry : entries) {
            const int method = entry.content.size() < 100 ? 0 : Z_DEFLATED;
            zipOpenNewFileInZip(archive, entry.name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, method, 9);
            zipWriteInFileInZip(archive, entry.content.data(), entry.content.size());
            zipCloseFileInZip(archive);
        }
        zipClose(archive, nullptr);
        return path("archive.zip");
    }

    // Paths are relative to the target folder.
    std::vector<std::string> unpackedFiles() const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(target())) {
            if (!entry.is_directory()) files.push_back(entry.path().lexically_relative(target()));
        }
        return files;
    }

    FileUtil::AutoCleanTempFolder folder_;
};

std::string makeText(std::size_t size) {
    std::mt19937 random(1);
    std::string text;
    while (text.size() < size) text += "#" + std::to_string(random() % 1000) + "=IFCWALL();\n";
    return text.substr(0, size);
}

}    // namespace

TEST_F(ZipContainer, RestoresPackedFiles) {
    setenv("QUORBIN_THREADS", "1", 1);    // packs two megabytes at a time, in four blocks
    const std::size_t sizes[] = {0, 1, 16384, 700'000, 2 << 20, (2 << 20) + 100'000};
    for (const std::size_t size : sizes) {
        SCOPED_TRACE(size);
        const std::string text = makeText(size);
        const std::string model = writeFile("3F25.ifc", text);
        ASSERT_EQ(addFileToZip(path("house.ifcZIP"), model, "Geb\u00E4ude.ifc"), 0);
        AString fileToRead;
        ASSERT_EQ(unzipAllToFolder(path("house.ifcZIP"), target(), fileToRead), 0);
        EXPECT_EQ(fileToRead, target() + "/Geb\u00E4ude.ifc");
        EXPECT_EQ(readFile(fileToRead.toUtf8()), text);
        EXPECT_LT(std::filesystem::file_size(path("house.ifcZIP")), size / 3 + 200);
    }
    const std::string packedOnOneCore = readFile(path("house.ifcZIP"));
    setenv("QUORBIN_THREADS", "5", 1);
    EXPECT_EQ(addFileToZip(path("house.ifcZIP"), path("3F25.ifc"), "Geb\u00E4ude.ifc"), 0);
    EXPECT_TRUE(readFile(path("house.ifcZIP")) == packedOnOneCore);
    EXPECT_EQ(packedOnOneCore.substr(10, 4), std::string("\0\0\x21\0", 4))
        << "1 January 1980: some tools refuse the day before";
    EXPECT_EQ(packedOnOneCore[packedOnOneCore.find("PK\1\2") + 5], 3)
        << "made on Unix: otherwise some tools read the name in a DOS code page";
    unsetenv("QUORBIN_THREADS");
}

TEST_F(ZipContainer, CreatesFoldersAndReturnsTheLastModel) {
    const std::string archive = writeArchive({{"a.ifc", "a"},
                                              {"sub/deep/", ""},
                                              {"other/b.ifc", "b"},
                                              {"win\\c.ifc", "c"},
                                              {std::string(200, 'x') + "/" + std::string(200, 'y'), "long"},
                                              {"d.ifc", "d"},
                                              {"last/", ""},
                                              {"__MACOSX/._d.ifc", "attributes"},
                                              {"d.png", "view"},
                                              {"T\x81r.ifc", "of DOS"},
                                              {"T\u00F6r.ifc", "in UTF-8"},
                                              {"d.ifc", "d"}});
    AString fileToRead;
    ASSERT_EQ(unzipAllToFolder(archive, target(), fileToRead), 0);
    EXPECT_EQ(fileToRead, target() + "/d.ifc");
    EXPECT_TRUE(std::filesystem::is_directory(target() + "/sub/deep"));
    EXPECT_THAT(unpackedFiles(),
                UnorderedElementsAre("a.ifc", "other/b.ifc", "win/c.ifc", "d.ifc", "d.png", "T\u00FCr.ifc",
                                     "T\u00F6r.ifc", std::string(200, 'x') + "/" + std::string(200, 'y')));
}

TEST_F(ZipContainer, WritesNothingOutsideTheFolder) {
    const char* names[] = {
        "../out.ifc", "..\\out.ifc", "a/../../out.ifc", "a\\..\\..\\out.ifc", "..",    "a/..", "/tmp/out.ifc",
        "\\out.ifc",  "C:\\out.ifc", "C:out.ifc",       "a\nb.ifc",           "a\x7F", ""};
    for (const char* name : names) {
        SCOPED_TRACE(name);
        AString fileToRead;
        EXPECT_EQ(unzipAllToFolder(writeArchive({{name, "x"}}), target(), fileToRead), 1);
        EXPECT_TRUE(fileToRead.empty());
        EXPECT_TRUE(unpackedFiles().empty());
        EXPECT_FALSE(std::filesystem::exists(path("out.ifc")));
    }
}

TEST_F(ZipContainer, RefusesDamagedArchives) {
    const std::string whole = readFile(writeArchive({{"a.ifc", "0123456789"}, {"b.ifc", makeText(5000)}}));
    const std::size_t directoryPosition = whole.find("PK\1\2"), endRecordPosition = whole.find("PK\5\6");
    const auto replaceByte = [&](std::size_t position, char value) {
        std::string copy = whole;
        copy[position] = value;
        return copy;
    };
    struct Case {
        const char* name;
        std::string content;
    };
    const Case cases[] = {
        {"empty", ""},
        {"no archive", "ISO-10303-21;"},
        {"nothing but a folder", readFile(writeArchive({{"sub/", ""}}))},
        {"cut in the middle", whole.substr(0, whole.size() / 2)},
        {"another text than its checksum", replaceByte(whole.find("0123456789"), 'x')},
        {"damaged compressed data", replaceByte(whole.find("b.ifc") + 500, '\xFF')},
        {"a directory of more entries", replaceByte(endRecordPosition + 10, 3)},
        {"a directory that breaks off", replaceByte(whole.find("PK\1\2", directoryPosition + 1), 'x')},
        {"a longer text than there is", replaceByte(directoryPosition + 24, 11)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        AString fileToRead;
        EXPECT_EQ(unzipAllToFolder(writeFile("damaged.zip", c.content), target(), fileToRead), 1);
    }
    AString fileToRead;
    EXPECT_EQ(unzipAllToFolder(path("missing.zip"), target(), fileToRead), 1);
    EXPECT_EQ(unzipAllToFolder(writeFile("whole.zip", whole), path("missing"), fileToRead), 1);
    EXPECT_EQ(unzipAllToFolder(path("whole.zip"), target(), fileToRead), 0);
}

TEST_F(ZipContainer, RefusesArchivesThatExpandTooMuch) {
    std::string archive = readFile(writeArchive({{"a.ifc", std::string(400'000, ' ')}, {"b.ifc", "text"}}));
    const std::size_t smallestPlausibleSize = (400'000 + 4 + kMaxExpansion - 1) / kMaxExpansion;
    ASSERT_LT(archive.size(), smallestPlausibleSize);
    AString fileToRead;
    archive.resize(smallestPlausibleSize - 1);    // zeros after the end do no harm
    DiagnosticRecorder recorder;
    EXPECT_EQ(unzipAllToFolder(writeFile("small.zip", archive), target(), fileToRead), 1);
    EXPECT_TRUE(recorder.texts(Diagnostic::Warning).at(0).startsWith("IFC: Its contents are implausibly large"));
    archive.resize(smallestPlausibleSize);
    EXPECT_EQ(unzipAllToFolder(writeFile("large.zip", archive), target(), fileToRead), 0);
}

TEST_F(ZipContainer, KeepsTheOldArchiveWhenPackingFails) {
    const std::string model = writeFile("model.ifc", makeText(200'000));
    const std::string archive = writeFile("house.ifcZIP", "the old one");

    EXPECT_EQ(addFileToZip(archive, path("missing.ifc"), "model.ifc"), 1);
    EXPECT_EQ(addFileToZip(archive, "/proc/self/mem", "model.ifc"), 1) << "reading its first byte fails";
    EXPECT_EQ(addFileToZip(target(), model, "model.ifc"), 1) << "the target is a folder";
    {
        FullDisk disk(10'000);
        EXPECT_EQ(addFileToZip(archive, model, "model.ifc"), 1);
    }
    EXPECT_EQ(addFileToZip(path("no/such/folder.ifcZIP"), model, "model.ifc"), 1);

    EXPECT_EQ(readFile(archive), "the old one");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(path("")), {}), 3) << "something was left behind";
}

TEST_F(ZipContainer, ReplacesTheTargetOfASymbolicLink) {
    const std::string archive = writeFile("house.ifcZIP", "the old one");
    std::filesystem::permissions(archive, std::filesystem::perms::owner_all);
    std::filesystem::create_symlink("house.ifcZIP", path("link.ifcZIP"));
    EXPECT_EQ(addFileToZip(path("link.ifcZIP"), writeFile("model.ifc", "x"), "model.ifc"), 0);
    EXPECT_TRUE(std::filesystem::is_symlink(path("link.ifcZIP")));
    EXPECT_THAT(readFile(archive), testing::StartsWith("PK"));
    EXPECT_EQ(std::filesystem::status(archive).permissions(), std::filesystem::perms::owner_all);
}

TEST_F(ZipContainer, ReportsAFullDiskWhileUnpacking) {
    const std::string archive = writeArchive({{"a.ifc", makeText(200'000)}});
    FullDisk disk(100'000);
    AString fileToRead;
    EXPECT_EQ(unzipAllToFolder(archive, target(), fileToRead), 1);
}
