// The units of a file: how long its lengths are in feet, how wide its angles in radians, and in what the user reads them.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;

// Sets the scales of the import, and the units that the document shows. What an assignment doesn't say stays: lengths in
// metres, angles in degrees.
void readUnits(const IFCAnyHandle& assignment, ImportSession& session);

// How many of the file's own units one of these is: 0.001 for a millimetre in a file in metres. 1 for what isn't scaled.
double getSizeInFile(const IFCAnyHandle& unit, ImportSession& session);
