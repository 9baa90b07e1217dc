// Reads a STEP file and writes it again.
#pragma once

#include <fstream>
#include <string>

#include "sdai/step/StepReader.h"
#include "sdai/step/StepWriter.h"
#include "tests/TempFolder.h"
#include "tests/sdai/calls/TrialSchema.h"

namespace sdai::testing {

// The results of reading and writing.
struct StepCopy {
    // Zero if the file was read. With any other status copy returns early, so header and records
    // stay empty.
    int refusal = 0;
    int errors = 0;
    int warnings = 0;
    std::string log;
    std::string header;    // the lines between HEADER; and ENDSEC;
    std::string records;
    ReadResult read;
};

class StepRoundTrip : public TempFolder {
protected:
    StepCopy copy(const std::string& text, const ReadOptions& options = {}) const {
        StepCopy result;
        const std::string in = folder / "in.ifc", out = folder / "out.ifc", logFile = folder / "log";
        // Binary mode keeps the line ends of the text as they are.
        std::ofstream(in, std::ios::binary) << text;
        const SchemaFinder find = [](std::string_view name) { return name == "TRIAL" ? trialSchema() : nullptr; };
        FileLog log("Read");
        result.refusal = readStepFile(in, "data", find, options, log, result.read);
        result.errors = log.errors();
        result.warnings = log.warnings();
        log.save(logFile.c_str());
        result.log = textOf(logFile);
        if (result.refusal) return result;
        // The counts and the text of the log were taken before this call, so they cover the
        // reading alone; what the writer adds to log doesn't reach the result.
        EXPECT_TRUE(writeStepFile(*result.read.data, result.read.header.get(), out, {.threads = options.threads}, log));
        const std::string written = textOf(out);
        result.header = between(written, "HEADER;\n", "ENDSEC;\n");
        result.records = between(written, "DATA;\n", "ENDSEC;\nEND-ISO-10303-21;\n");
        return result;
    }

    // Returns what lies between the first before and the next after: "A[bc]D" with "[" and "]"
    // gives "bc". before must occur in the text, since begin is computed from its position. If
    // after is missing, the rest of the text is returned.
    static std::string between(const std::string& text, const std::string& before, const std::string& after) {
        const std::size_t begin = text.find(before) + before.size();
        return text.substr(begin, text.find(after, begin) - begin);
    }
};

}    // namespace sdai::testing
