// Holes of a file: each is an entity with a body of its own, which names the element that it is cut from.
#pragma once

#include "module/import/products/ProductShape.h"

// "RECESS" is the word of the file for what doesn't go through.
bool isRecessOpening(const IFCAnyHandle& opening);
// The doors and windows in it.
Arr<IFCAnyHandle> getFillings(const IFCAnyHandle& opening);

// The openings of a wall, floor or roof whose creator is there already. What can't be read is left out, and the user told.
void importOpenings(const IFCAnyHandle& host, ImporterIFC& importer, const ProductImportOptions& options);

// Some files have holes beside their walls. They cut nothing, and the user is told.
bool doesOpeningMeet(const ProductShape& opening, const Outline& host);
void warnOpeningMisses(int opening, ImporterIFC& importer);

// Takes the openings of any other product out of its body.
void cutOpenings(const IFCAnyHandle& product, ImporterIFC& importer, const ProductImportOptions& options, ProductShape& shape);
