// Writes elements in transactions, so that a failure leaves no incomplete product in the file.
//
//   Output output(document, session);
//   for (const Element* element : elements) writeElement(output, *element);
//   finishElements(output);
#pragma once

#include "app/exporter/Output.h"

// Returns false for reference planes, and for levels, grids and groups, which are written separately.
bool canWriteAsElement(const Element& element);
// Returns true for elements that should have geometry, such as walls and components.
bool shouldHaveGeometry(const Element& element);

// Returns false if the element, or a part of an in-place component, couldn't be written.
bool writeElement(Output& output, const Element& element);
// Writes what must wait until all elements are written, such as assemblies, the joints of walls, and the properties of
// storeys.
void finishElements(Output& output);
