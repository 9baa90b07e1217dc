// The units of a file: how long its lengths are in feet, how wide its angles in radians, and in what the
// user reads them.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// Sets the scales of the import, and the units that the document shows. Where an assignment says nothing, lengths are
// in metres, areas and volumes in their square and cube, angles in degrees and temperatures in kelvin.
void readUnits(const IFCAnyHandle& assignment, ImportSession& session);

// Of a value that has a unit of its own: 5 mm are 0.005 in a file in metres. Units that nothing is converted
// by change nothing.
void convertToUnitOfFile(EDMSelect& value, const IFCAnyHandle& unit, ImportSession& session);

// Kilograms, watts, pascals … per unit of the file, for "IfcMassMeasure" and the like. 1 for what has no
// unit of its own.
double getScaleOfMeasure(const ImportSession& session, const AString& measure);
