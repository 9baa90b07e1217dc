// Reads STEP files, ISO 10303-21.
//
// Whatever a program may have got wrong in one, the rest of the building is read: each fault costs at most its
// instance, and the log names it. The work is shared by several threads; the result doesn't depend on how many.
//
//   ReadResult read;
//   FileLog log("Read house.ifc");
//   if (int refusal = readStepFile("house.ifc", "zqk", findSchema, {.threads = 8}, log, read)) return refusal;
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "sdai/files/FileLog.h"
#include "sdai/files/ReadData.h"
#include "sdai/store/Model.h"

namespace sdai {

// The schema that a file means by the name, or null.
using SchemaFinder = std::function<std::shared_ptr<const Schema>(std::string_view name)>;

// Returns 0 or a Refusal, and then no models: for a file that can't be read, isn't a STEP file or follows a schema
// that isn't there. Throws std::bad_alloc.
int readStepFile(const std::string& file, std::string modelName, const SchemaFinder& findSchema,
                 const ReadOptions& options, FileLog& log, ReadResult& result);

}    // namespace sdai
