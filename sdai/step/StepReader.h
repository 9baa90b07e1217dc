// Reads STEP files, ISO 10303-21.
//
// The reader tolerates the mistakes of other programs: each fault usually costs no more than the instance that contains
// it, and is reported in the log. Several threads share the work; the result doesn't depend on their number.
//
//   ReadResult read;
//   FileLog log("Read house.ifc");
//   if (int refusal = readStepFile("house.ifc", "house", findSchema, {.threads = 8}, log, read)) return refusal;
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "sdai/files/FileLog.h"
#include "sdai/files/ReadData.h"
#include "sdai/store/Model.h"

namespace sdai {

// Returns the schema for the name that a file gives, or null.
using SchemaFinder = std::function<std::shared_ptr<const Schema>(std::string_view name)>;

// Returns 0, or a Refusal and no models if the file can't be read, isn't a STEP file or has an unknown schema. Throws
// std::bad_alloc.
int readStepFile(const std::string& fileName, std::string modelName, const SchemaFinder& findSchema,
                 const ReadOptions& options, FileLog& log, ReadResult& result);

}    // namespace sdai
