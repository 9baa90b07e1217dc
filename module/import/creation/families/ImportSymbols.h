// Adds shapes to families as import symbols, which users can't edit.
#pragma once

#include "KIVDataRecords.h"

class Family;
class ImportInstance;

// Adds the graphics to the family as a new import symbol, and sets `made` to the instance that shows them.
Err copyImportSymbolIntoFamily(Family& family, std::unique_ptr<GRep> graphics, const FamElemVisibility& visibility,
                               ImportInstance*& made);

struct ImportSymbolOptions {
    AString name;    // of the instance in the family, and of a new family unless the name is taken
    ElementId category;
    bool inPlace = false;    // whether a new family is built in place, which also creates its only instance
};

// Adds the graphics as an import symbol to the family in `made`, or to a new one if that id is -1. Sets the ids of what
// it creates in `made`, or none on failure.
Err createImportSymbolWithFamily(ADocument& document, const ImportSymbolOptions& options,
                                 std::unique_ptr<GRep> graphics, ZUDFamilyOutput& made);
