// Reads an ifcXML document: the `uos` form of ISO 10303-28, as IFC2x, IFC2x2 and IFC2x3 use it.
//
// The document is read as a stream, so that memory grows with the model alone. Faults in what it says are logged with
// their line and cost what they concern; a document that isn't well formed gives no model.
#pragma once

#include <memory>
#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/files/ReadData.h"

namespace sdai {

// Returns 0 or a Refusal, and then no models. A document of another schema gives kNoSuchSchema, and does so at its
// start, so that callers may try their schemas in turn. Throws std::bad_alloc.
int readXmlFile(const std::string& file, std::string modelName, std::shared_ptr<const Schema> schema,
                const ReadOptions& options, FileLog& log, ReadResult& result);

}    // namespace sdai
