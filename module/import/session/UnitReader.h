// Reads the units of a file, and sets those in which users see values.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// Sets the scales of the import and, in a new project, the display units of the document. The defaults are metres,
// degrees, kelvin, and the square and cube of the length unit.
void readUnits(const IFCAnyHandle& assignment, ImportSession& session);

// Converts a value with a unit of its own: 5 mm become 0.005 in a file in metres. A price in another currency than the
// document's becomes a text. Ignores unknown units.
void convertToUnitOfFile(EDMSelect& value, const IFCAnyHandle& unit, ImportSession& session);

// Returns the SI units per file unit for measures that the host doesn't convert, such as "IfcMassMeasure", and 1 for
// others.
double getScaleOfMeasure(const ImportSession& session, const AString& measure);
