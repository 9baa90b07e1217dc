// A folder of its own for each test, in which the program runs.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

// The tests lie beside the program.
inline const fs::path kPrograms = fs::read_symlink("/proc/self/exe").parent_path();

class ProgramFolder : public ::testing::Test {
protected:
    ProgramFolder() {
        char pattern[] = "/tmp/quorbin-test-XXXXXX";
        folder = mkdtemp(pattern);
    }
    ~ProgramFolder() override { fs::remove_all(folder); }

    struct Outcome { int exitCode; std::string output; };
    Outcome runCommand(const std::string& command) const {
        FILE* pipe = popen(("cd " + folder.string() + " && " + command + " 2>&1").c_str(), "r");
        Outcome outcome{0, ""};
        for (int c; (c = std::getc(pipe)) != EOF;) outcome.output += static_cast<char>(c);
        outcome.exitCode = WEXITSTATUS(pclose(pipe));
        return outcome;
    }
    Outcome run(const std::string& arguments) const { return runCommand((kPrograms / "quorbin").string() + ' ' + arguments); }

    fs::path folder;
};
