// Writes models as STEP files, ISO 10303-21: one line an instance, in the order of their ids, with nothing that
// depends on the machine or the number of threads but the time stamp, where the header has none.
//
//   if (!writeStepFile(*model, header, "house.ifc", {.threads = 8}, log)) return kBadFile;
#pragma once

#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/store/Model.h"

namespace sdai {

struct StepWriteOptions {
    int threads = 1;
};

// The header may be null, and what it leaves open is filled in. False when the file can't be written whole: the log
// says why, and a file of that name stays as it was. Throws std::bad_alloc.
bool writeStepFile(const Model& data, Model* header, const std::string& file, const StepWriteOptions& options,
                   FileLog& log);

}    // namespace sdai
