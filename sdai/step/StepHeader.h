// The header of a STEP file: its instances, and the schema that the data follow.
#pragma once

#include <memory>
#include <string>

#include "sdai/files/FileFaults.h"
#include "sdai/step/StepWindow.h"
#include "sdai/store/Model.h"

namespace sdai {

struct StepHeader {
    std::unique_ptr<Model> model;    // "ifc_HeaderModel"
    std::string schema;              // as the file names it; empty when it doesn't
    std::uint64_t dataBegin = 0;     // behind "DATA;"
    Findings findings;               // in terms of headerSchema()
};

// False when the file doesn't begin like a STEP file or has no data section.
bool readStepHeader(const SourceFile& file, StepHeader& header);

}    // namespace sdai
