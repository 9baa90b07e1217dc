// The program as its users see it, and its plug-ins as the host sees them.
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>

#include "app/LoadedLibrary.h"
#include "app/exporter/Exporter.h"

namespace {

namespace fs = std::filesystem;
using ::testing::AllOf;
using ::testing::HasSubstr;

// The tests lie beside the program.
const fs::path kPrograms = fs::read_symlink("/proc/self/exe").parent_path();

constexpr const char* kFile = R"(ISO-10303-21;
HEADER;
FILE_DESCRIPTION((''),'2;1');
FILE_NAME('','',(''),(''),'','','');
FILE_SCHEMA(('IFC2X3'));
ENDSEC;
DATA;
#1=IFCMATERIAL('Brick');
#7=IFCMATERIALLAYER(#1,240.,$);
#8=IFCNOTHING();
ENDSEC;
END-ISO-10303-21;
)";

class ProgramTest : public ::testing::Test {
protected:
    ProgramTest() {
        char pattern[] = "/tmp/quorbin-test-XXXXXX";
        folder = mkdtemp(pattern);
        std::ofstream(folder / "in.ifc") << kFile;
        for (const char* broken : {"broken.ifc", "broken.ifcZIP"}) std::ofstream(folder / broken) << "no model";
    }
    ~ProgramTest() override { fs::remove_all(folder); }

    struct Outcome { int exitCode; std::string output; };
    Outcome run(const std::string& arguments) const {
        const std::string command = "cd " + folder.string() + " && " + (kPrograms / "quorbin").string() + ' ' + arguments + " 2>&1";
        FILE* pipe = popen(command.c_str(), "r");
        Outcome outcome{0, ""};
        for (int c; (c = std::getc(pipe)) != EOF;) outcome.output += static_cast<char>(c);
        outcome.exitCode = WEXITSTATUS(pclose(pipe));
        return outcome;
    }

    fs::path folder;
};

TEST_F(ProgramTest, SaysWhatItDidAndWhyNot) {
    struct Case { const char* arguments; int exitCode; const char* output; };
    const Case cases[] = {
        {"--help",                     0, "quorbin copy IN OUT"},
        {"",                           0, "quorbin copy IN OUT"},
        {"copy in.ifc out.ifc",        0, "There were 1 errors and 0 warnings encountered while reading the IFC file.  "
                                          "Please look at in.ifc.log for more information.\n"},
        {"copy in.ifc out.ifcXML",     0, "in.ifc.log"},
        {"copy out.ifcXML out.ifcZIP", 0, "out.ifcXML was read without errors or warnings. Its log is out.ifcXML.log.\n"},
        {"copy out.ifcZIP again.ifc",  0, "out.ifcZIP was read without errors or warnings. Its log is out.ifcZIP.log.\n"},
        {"copy missing.ifc out.ifc",   1, "quorbin: there is no file missing.ifc\n"},
        {"copy broken.ifcZIP out.ifc", 1, "quorbin: broken.ifcZIP can't be read. Can't read \"broken.ifcZIP\": "},
        {"copy broken.ifc out.ifc",    1, "quorbin: broken.ifc can't be read. The file is not well formed. "
                                          "There may be more in broken.ifc.log.\n"},
        {"copy in.ifc out.doc",        1, "quorbin: out.doc should end in .ifc, .ifcXML or .ifcZIP"},
        {"copy in.ifc no/out.ifc",     1, "quorbin: no/out.ifc can't be written. "},
        {"copy in.ifc",                2, "quorbin --help"},
        {"burn in.ifc out.ifc",        2, "quorbin --help"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.arguments);
        const Outcome outcome = run(c.arguments);
        EXPECT_EQ(outcome.exitCode, c.exitCode);
        EXPECT_THAT(outcome.output, HasSubstr(c.output));
    }
}

bool isLoaded(const char* library) {
    void* loaded = dlopen((kPrograms / library).c_str(), RTLD_NOW | RTLD_NOLOAD);
    if (loaded) dlclose(loaded);
    return loaded;
}

// The host closes its plug-ins to update them. One thread_local or unique symbol would keep them for ever.
TEST_F(ProgramTest, LibrariesLeaveTheProcess) {
    for (int round = 0; round < 2; ++round) {
        {
            const LoadedLibrary module("libQuorbin.so");
            const LoadedLibrary exporter("libexporter.so");
            const auto copy = exporter.function<decltype(copyFile)>("copyFile");
            EXPECT_EQ(copy((folder / "in.ifc").c_str(), (folder / "out.ifc").c_str()), 0);
            EXPECT_TRUE(isLoaded("libQuorbin.so"));
        }
        EXPECT_FALSE(isLoaded("libexporter.so"));
        EXPECT_FALSE(isLoaded("libQuorbin.so"));
    }
}

}  // namespace
