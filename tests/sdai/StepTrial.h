// A small schema with everything that a STEP file can hold, and a way to see what becomes of a file.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "sdai/StepReader.h"
#include "sdai/StepWriter.h"

namespace sdai::testing {

inline constexpr const char* kTrialSchema = R"(
SCHEMA TRIAL;
TYPE Label = STRING; END_TYPE;
TYPE Length = REAL; END_TYPE;
TYPE Count = INTEGER; END_TYPE;
TYPE Whole = LIST [1:?] OF INTEGER; END_TYPE;
TYPE Kind = ENUMERATION OF (SOLID, SEE_THROUGH); END_TYPE;
TYPE Measure = SELECT (Label, Length, Count, Whole, Kind); END_TYPE;
TYPE Thing = SELECT (Point, Measure); END_TYPE;
ENTITY Point; Coordinates : LIST [1:3] OF Length; END_ENTITY;
ENTITY Line; Points : LIST [2:?] OF Point; END_ENTITY;
ENTITY Pair; Ends : ARRAY [1:2] OF Point; END_ENTITY;
ENTITY Root ABSTRACT SUPERTYPE; Name : OPTIONAL Label; END_ENTITY;
ENTITY Wall SUBTYPE OF (Root); Place : Point; Load : BOOLEAN; Sort : OPTIONAL Kind; END_ENTITY;
ENTITY Unit; Size : Count; END_ENTITY;
ENTITY Metre SUBTYPE OF (Unit); Prefix : LOGICAL; DERIVE SELF\Unit.Size : Count := 1; END_ENTITY;
ENTITY Value; Given : Thing; Amount : OPTIONAL NUMBER; Bits : OPTIONAL BINARY; END_ENTITY;
ENTITY Grid; Rows : LIST OF LIST OF INTEGER; END_ENTITY;
END_SCHEMA;)";

inline std::shared_ptr<const Schema> trialSchema() {
    static const std::shared_ptr<const Schema> schema = [] {
        SchemaDiagnostics diagnostics;
        std::shared_ptr<const Schema> parsed = parseSchema(kTrialSchema, diagnostics);
        EXPECT_EQ(diagnostics.text, "");
        return parsed;
    }();
    return schema;
}

inline std::string stepFileOf(const std::string& records) {
    return "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
           "FILE_SCHEMA(('TRIAL'));\nENDSEC;\nDATA;\n" + records + "ENDSEC;\nEND-ISO-10303-21;\n";
}

// What a file has become after it was read and written again.
struct StepCopy {
    int refusal = 0;
    int errors = 0;
    int warnings = 0;
    std::string log;
    std::string header;     // the lines of the section
    std::string records;
    StepReadResult read;
};

class StepTrial : public ::testing::Test {
protected:
    StepTrial() {
        char pattern[] = "/tmp/step-test-XXXXXX";
        folder = ::mkdtemp(pattern);
    }
    ~StepTrial() override { std::filesystem::remove_all(folder); }

    StepCopy copy(const std::string& text, const StepReadOptions& options = {}) const {
        StepCopy result;
        const std::string in = folder / "in.ifc", out = folder / "out.ifc", logFile = folder / "log";
        std::ofstream(in, std::ios::binary) << text;
        const SchemaFinder find = [](std::string_view name) { return name == "TRIAL" ? trialSchema() : nullptr; };
        FileLog log("Read");
        result.refusal = readStepFile(in, "data", find, options, log, result.read);
        result.errors = log.errors();
        result.warnings = log.warnings();
        log.save(logFile.c_str());
        result.log = textOf(logFile);
        if (result.refusal) return result;
        EXPECT_TRUE(writeStepFile(*result.read.data, result.read.header.get(), out, {.threads = options.threads}, log));
        const std::string written = textOf(out);
        result.header = between(written, "HEADER;\n", "ENDSEC;\n");
        result.records = between(written, "DATA;\n", "ENDSEC;\nEND-ISO-10303-21;\n");
        return result;
    }

    static std::string textOf(const std::filesystem::path& file) {
        std::ostringstream text;
        text << std::ifstream(file, std::ios::binary).rdbuf();
        return text.str();
    }

    static std::string between(const std::string& text, const std::string& before, const std::string& behind) {
        const std::size_t begin = text.find(before) + before.size();
        return text.substr(begin, text.find(behind, begin) - begin);
    }

    std::filesystem::path folder;
};

}  // namespace sdai::testing
