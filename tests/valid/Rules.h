// The rules by theme. Each function reports what it finds to the file.
#pragma once

#include "tests/valid/CheckedFile.h"

namespace valid {

void checkAttributes(CheckedFile& file);    // kinds, mandatory ones, bounds: as the schema declares them
void checkObjects(CheckedFile& file);       // ids, names, the spatial tree, relations
void checkShapes(CheckedFile& file);        // representations and what they hold

}    // namespace valid
