// The header of a STEP file: its instances, and the schema of the data.
#pragma once

#include <memory>
#include <string>

#include "sdai/files/FileFaults.h"
#include "sdai/step/StepFileBuffer.h"
#include "sdai/store/Model.h"

namespace sdai {

struct StepHeader {
    std::unique_ptr<Model> model;    // named "ifc_HeaderModel"
    std::string schema;              // as named in the file; may be empty
    std::uint64_t dataBegin = 0;     // after "DATA;"
    Findings findings;               // Finding::entity is an index in headerSchema()
};

// Returns false if the file doesn't begin like a STEP file, or if no data section is found after a header of reasonable
// size.
bool readStepHeader(const SourceFile& file, StepHeader& header);

}    // namespace sdai
