// Writes one element after the other, each in a transaction of its own: one that fails leaves nothing.
//
//   Output output(document, session);
//   for (const Element* element : elements) writeElement(output, *element);
//   finishElements(output);
#pragma once

#include "app/exporter/Output.h"

// Levels are storeys already, and groups come last.
bool canWrite(const Element& element);
// What stands in the building. Everything else may have nothing to show.
bool hasToBeSeen(const Element& element);

// False when nothing of it could be written.
bool writeElement(Output& output, const Element& element);
// The wholes of what was written, the joints of walls, and the properties of all.
void finishElements(Output& output);
