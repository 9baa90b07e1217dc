// Writes models as STEP files, ISO 10303-21, with a line per instance, in the order in which they were created. The
// same model always gives the same file, except for the time stamp and the file's name if the header has none.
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

// The header may be null; missing values are filled in. Returns false if the file can't be written completely. Then the
// log says why, and an existing file stays unchanged. Throws std::bad_alloc.
bool writeStepFile(const Model& data, Model* header, const std::string& fileName, const StepWriteOptions& options,
                   FileLog& log);

}    // namespace sdai
