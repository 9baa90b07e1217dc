// Reads small ifcXML documents.
#pragma once

#include <fstream>
#include <string>

#include "sdai/xml/XmlReader.h"
#include "tests/TempFolder.h"
#include "tests/sdai/xml/XmlSamples.h"

namespace sdai::testing {

struct XmlResult {
    int refusal = 0;
    int errors = 0;
    int warnings = 0;
    std::string log;
    std::string records;
    ReadResult models;
};

class XmlReading : public TempFolder {
protected:
    XmlResult read(const std::string& document, const std::shared_ptr<const Schema>& schema = ifcSchema(),
                   const ReadOptions& options = {}) const {
        XmlResult result;
        std::ofstream(folder / "in.ifcXML", std::ios::binary) << document;
        FileLog log("Read");
        result.refusal = readXmlFile(folder / "in.ifcXML", "data", schema, options, log, result.models);
        result.errors = log.errors();
        result.warnings = log.warnings();
        log.save((folder / "log").c_str());
        result.log = textOf(folder / "log");
        EXPECT_EQ(result.refusal == 0, result.models.data != nullptr);
        if (result.models.data) result.records = recordsOf(*result.models.data);
        return result;
    }
};

}    // namespace sdai::testing
