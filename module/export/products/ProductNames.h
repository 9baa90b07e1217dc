// What products and their parts are called in the file: see also ExporterIFCUtils::getProductNames.
#pragma once

#include "IFCValueRecords.h"

class Element;
struct Exporter;

// Parts that nobody has named are numbered, from 1 on. The exporter is that of the whole.
IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& whole, int part);
// That of its file or, for copies and what was drawn here, its number.
IFCLabel getTagOf(const Element& element);
