// Runs the program in a temporary folder.
#pragma once

#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/LoadedLibrary.h"
#include "app/Program.h"
#include "tests/TempFolder.h"

namespace fs = std::filesystem;

// The folder that contains the test programs and quorbin.
inline const fs::path kProgramFolder = fs::read_symlink("/proc/self/exe").parent_path();
inline const std::string kQuorbin = (kProgramFolder / "quorbin").string();

class ProgramFixture : public TempFolder {
protected:
    // The exporter, which also loads the module. They stay loaded between tests, because loading them is slow with
    // sanitizers.
    static inline std::optional<LoadedLibrary> exporterLibrary;
    ProgramFixture() {
        if (!exporterLibrary) exporterLibrary.emplace("libexporter.so");
    }

    struct Outcome {
        int exitCode;
        std::string output;
    };
    Outcome runCommand(const std::string& command) const {
        FILE* pipe = popen(("cd " + folder.string() + " && " + command + " 2>&1").c_str(), "r");
        Outcome outcome{0, ""};
        for (int c; (c = std::getc(pipe)) != EOF;) outcome.output += static_cast<char>(c);
        outcome.exitCode = WEXITSTATUS(pclose(pipe));
        return outcome;
    }
    // Runs the program with these arguments, but in this process, which has loaded the libraries. If it crashes, the
    // output is in /tmp/gtest_captured_stream.*.
    Outcome run(std::string arguments) const {
        std::vector<char*> words;
        for (char* word = std::strtok(arguments.data(), " "); word; word = std::strtok(nullptr, " "))
            words.push_back(word);
        fs::current_path(folder);
        std::fflush(stdout);
        ::testing::internal::CaptureStdout();
        const int savedStderr = ::dup(STDERR_FILENO);
        ::dup2(STDOUT_FILENO, STDERR_FILENO);
        const int exitCode = runProgram(words);
        ::dup2(savedStderr, STDERR_FILENO);
        ::close(savedStderr);
        fs::current_path("/");
        return {exitCode, ::testing::internal::GetCapturedStdout()};
    }

    std::string readText(const fs::path& name) const {
        std::ifstream file(folder / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    std::map<std::string, int> countEntities(const fs::path& name) const {
        std::map<std::string, int> counts;
        std::ifstream file(folder / name);
        for (std::string line; std::getline(file, line);)
            if (const std::size_t at = line.find('='); line[0] == '#' && at != line.npos)
                ++counts[line.substr(at + 1, line.find('(') - at - 1)];
        return counts;
    }

    // Returns a STEP file with these records.
    static std::string stepFile(const std::string& records) {
        return "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\nFILE_SCHEMA(('IFC2X3'));\nENDSEC;\nDATA;\n" +
               records + "ENDSEC;\nEND-ISO-10303-21;\n";
    }
    // Returns a STEP file with these records, a project in metres, and what products need: #2 is their context, #4 the
    // position of their solids, #7 the direction upwards, and #8 their placement.
    static std::string projectFile(const std::string& records) {
        return stepFile(R"(
#1=IFCPROJECT('0000000000000000000001',$,'P',$,$,$,$,(#2),#3);
#2=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,$,#4,$);
#3=IFCUNITASSIGNMENT((#6));
#4=IFCAXIS2PLACEMENT3D(#5,$,$);
#5=IFCCARTESIANPOINT((0.,0.,0.));
#6=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);
#7=IFCDIRECTION((0.,0.,1.));
#8=IFCLOCALPLACEMENT($,#4);
)" + records);
    }
};
