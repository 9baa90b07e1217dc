// Decides which elements of a document are exported.
#pragma once

#include "host/document/model/Element.h"

struct Exporter;

template <class... Kinds>
bool isAnyOf(const Element& element) {
    return (... || elementCast<const Kinds>(&element));
}

// Returns true if the export table excludes the category, doesn't list it, or gives it the class of openings, which
// aren't exported on their own. A debug switch exports such elements anyway.
bool isExcludedByTable(const Exporter& exporter, const Element& element);
