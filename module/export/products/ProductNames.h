// Names of products and their parts in the file: see also ExporterIFCUtils::getProductNames.
#pragma once

#include "IFCValueRecords.h"

class Element;
struct Exporter;

// Unnamed parts are numbered, from 1. The exporter is that of the whole.
IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& whole, int part);
// Returns the tag in the file or, for copies and new elements, the element's number.
IFCLabel getTagOf(const Element& element);
