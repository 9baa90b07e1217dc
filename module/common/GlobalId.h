// The ids by which other programs know the entities of a building again: 128 bits as 22 characters.
//
//   AString id = getIFCGUID(wall);        // the same in every export
//   AString other = generateIFCGuid();    // a new one
//
// No id is given out twice during an export. What an element keeps as its own is the exception: it always gets that.
#pragma once

#include <cstdint>

#include "host/base/AString.h"
#include "host/document/model/DocumentHistory.h"

class Element;

// A new id. An InvalidOperationException when the system has no random numbers to give. With the debug switch
// "IFCExportWithNullGuid" it is always 0000000000000000000000, so that files can be compared.
AString generateIFCGuid();

// The id that belongs to something with that number, and to the property set with that index on it. The set with the
// index 0 has the id of its element. Empty when it was given out already.
AString generateIFCGuid(const Guid& base, std::uint32_t number);
AString generateIFCGuid(const Guid& base, std::uint32_t number, std::uint16_t index);

// The one that the element has brought from an import or, failing that, one derived from its history; a new one when
// neither can be had.
AString getIFCGUID(const Element& element);

// An export begins or ends: all ids may be given out again.
void forgetIssuedIFCGuids();
