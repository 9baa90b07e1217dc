// Writes a model as an ifcXML document: the form of ISO 10303-28 with a `uos` element around the instances.
//
// Instances are written one after another and refer to each other by number, so that the document can be read as a
// stream, and gives the same model in the same order.
#pragma once

#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/store/Model.h"

namespace sdai {

struct XmlWriteOptions {
    std::string configuration = {};    // written into the document; if empty, the schema's own, such as "i-ifc2x3"
    int threads = 1;
};

// The header may be null. Its unset values are left out, but the file's name and the time are filled in. Returns a
// Refusal, and leaves an existing file unchanged, if the schema has no ifcXML form or the file can't be written
// completely. Otherwise returns 0. The log lists what ifcXML can't express. Throws std::bad_alloc.
int writeXmlFile(const Model& data, Model* header, const std::string& fileName, const XmlWriteOptions& options,
                 FileLog& log);

}    // namespace sdai
