// Writes a model as an ifcXML document: the `uos` form of ISO 10303-28 that IFC2x, IFC2x2 and IFC2x3 use.
//
// Instances stand one after another under their numbers and refer to one another, so that the document can be read
// as a stream and gives the same model in the same order.
#pragma once

#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/store/Model.h"

namespace sdai {

struct XmlWriteOptions {
    std::string configuration = {};    // its name stands in the document; empty: the schema's own
    int threads = 1;
};

// The header may be null, and what it leaves open is left out. Returns 0 or a Refusal: for a schema that has no ifcXML
// form, and when the file can't be written whole; a file of that name stays as it was then. The log names what the form
// can't express. Throws std::bad_alloc.
int writeXmlFile(const Model& data, Model* header, const std::string& file, const XmlWriteOptions& options,
                 FileLog& log);

}    // namespace sdai
