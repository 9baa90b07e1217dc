// Makes small ifcXML documents, and shows models as the records of a STEP file.
#pragma once

#include <memory>
#include <string>

#include "sdai/schema/Schema.h"
#include "sdai/step/StepFormatter.h"
#include "sdai/store/Model.h"
#include "tests/SourceTree.h"
#include "tests/TempFolder.h"

namespace sdai::testing {

inline std::shared_ptr<const Schema> ifcSchema(const char* file = "IFC2X3_TC1.exp") {
    SchemaDiagnostics diagnostics;
    return loadSchema(inSourceTree("EDM/") + file, diagnostics);
}

inline std::string xmlOf(const std::string& instances,
                         const std::string& schemaNamespace = "http://www.iai-tech.org/ifcXML/IFC2x3/FINAL") {
    return "<?xml version=\"1.0\"?>\n"
           "<ex:iso_10303_28 xmlns:ex=\"urn:iso.org:standard:10303:part(28):version(2):xmlschema:common\""
           " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\" version=\"2.0\">\n"
           "<uos id=\"uos_1\" description=\"\" configuration=\"i-ifc2x3\" edo=\"\" xmlns=\"" +
           schemaNamespace + "\">\n" + instances + "</uos></ex:iso_10303_28>\n";
}

inline std::string recordsOf(const Model& model) {
    std::string records;
    StepFormatter formatter(model.schema(), records);
    for (const Model::Page& page : model.pages()) {
        for (std::uint32_t i = 0; i != page.count; ++i) {
            formatter.appendRecord(page.instances[i]);
            records += '\n';
        }
    }
    return records;
}

}    // namespace sdai::testing
