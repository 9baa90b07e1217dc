// Shapes in families that users can't edit: what an import can't build from solids of its own, and what others bring
// along ready-made.
#pragma once

#include "KIVDataRecords.h"

class Family;
class ImportInstance;

// Fails for graphics that the document doesn't take.
Err copyImportSymbolIntoFamily(Family& family, std::unique_ptr<GRep> graphics, const FamElemVisibility& visibility,
                               ImportInstance*& made);

struct ImportSymbolOptions {
    AString name;    // of the symbol, and of a new family unless another has it
    ElementId category;
    bool inPlace = false;    // a new family gets its one instance at once
};

// In the family that `made` names, or else in a new one. Fills in the others, and nothing when it fails.
Err createImportSymbolWithFamily(ADocument& document, const ImportSymbolOptions& options,
                                 std::unique_ptr<GRep> graphics, ZUDFamilyOutput& made);
