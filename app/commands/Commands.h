// The functions of the exporter's library, which the program finds by name. They report failures on standard error, and
// return an exit code for the program.
#pragma once

#include "QuorbinApi.h"

class ADocument;
class ItfExporter;
class ItfImporter;

extern "C" {

// Reads a model, and writes it in the format that the extension of `out` selects.
QUORBIN_API int copyFile(const char* in, const char* out);

// Imports a model. Prints what was imported and what wasn't or, with `asList`, a table of the products. If the import
// fails, or finds nothing to import, returns 1 and leaves the document unchanged.
QUORBIN_API int importFile(ItfImporter& importer, const char* path, bool asList);
// Imports a model like importFile, but prints the centres of mass of its products.
QUORBIN_API int listCentres(ItfImporter& importer, const char* path);

// Checks that a file can be written at this path. Call this before a long import.
QUORBIN_API int checkTarget(const char* path);
// Exports the document. Prints the number of entities with a GlobalId, by class, and what couldn't be written. An old
// file is replaced only once the new one is complete.
QUORBIN_API int exportFile(ItfExporter& exporter, ADocument& document, const char* path);
// Reports what an import has lost. Returns 3, or 0 if nothing is missing.
QUORBIN_API int reportLosses(ItfImporter& importer, const char* path);
// Checks that exporting a document to `out` after importing it from `in` doesn't destroy data.
QUORBIN_API int checkReplacement(ItfImporter& importer, const char* in, const char* out);
}
