// Checks the rules for valid IFC files, by subject. Each function adds the faults that it finds to CheckedFile::faults.
#pragma once

#include "tests/valid/CheckedFile.h"

namespace valid {

void checkAttributes(CheckedFile& file);    // types, missing values and bounds, as in the schema
void checkObjects(CheckedFile& file);       // ids, names, the spatial tree, relations
void checkShapes(CheckedFile& file);        // representations and their items

}    // namespace valid
