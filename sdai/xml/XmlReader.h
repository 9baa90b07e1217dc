// Reads an ifcXML document: the form of ISO 10303-28 with a `uos` element around the instances.
//
// The document is read as a stream, so memory only grows with the model. Faults are logged with their lines, and only
// what they affect is lost. If the document isn't well formed up to its end tag, there is no model.
#pragma once

#include <memory>
#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/files/ReadData.h"

namespace sdai {

// Returns 0, or a Refusal and no models. If the document has another schema, returns kNoSuchSchema without reading the
// instances, so that callers may try several schemas in turn. Throws std::bad_alloc.
int readXmlFile(const std::string& fileName, std::string modelName, std::shared_ptr<const Schema> schema,
                const ReadOptions& options, FileLog& log, ReadResult& result);

}    // namespace sdai
