// What the exporter's library does for the program, which finds these functions by name.
#pragma once

#include "QuorbinApi.h"

class ADocument;
class ItfExporter;
class ItfImporter;

extern "C" {

// Reads a model and writes it in the form that the extension of `out` names. Says on standard error how the file was
// or, when something fails, why. Returns the program's exit code.
QUORBIN_API int copyFile(const char* in, const char* out);

// Reads a model into the document of the module's import filter. Prints what came in and what didn't, or with `asList`
// a table of the imported products. Returns 0 or, also when nothing came in, 1; the document is as it was then.
QUORBIN_API int importFile(ItfImporter& importer, const char* path, bool asList);
// Likewise, but prints where the products have their centres of mass.
QUORBIN_API int listCentres(ItfImporter& importer, const char* path);

// Says on standard error when no file of that name can be written, which is better known before an import than after
// it. Returns the program's exit code.
QUORBIN_API int checkTarget(const char* path);
// Writes the document through the module's export filter. Prints how many entities of each class there are, and what
// couldn't be written. Returns the program's exit code, which is 3 when something is missing. An old file stays until
// the new one is complete.
QUORBIN_API int exportFile(ItfExporter& exporter, ADocument& document, const char* path);
// After an import. Says in one line on standard error what is missing, and returns the program's exit code: 3, or 0
// when all is there.
QUORBIN_API int tellLosses(ItfImporter& importer, const char* path);
// Before a document goes to `out` that the import filter has just read from `in`. Returns 1, having said so, when an
// old file must stay.
QUORBIN_API int checkSource(ItfImporter& importer, const char* in, const char* out);
}
