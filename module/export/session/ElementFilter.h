// Which elements of a document an export wants at all.
#pragma once

#include "host/document/model/Element.h"

struct Exporter;

template <class... Kinds>
bool isAnyOf(const Element& element) {
    return (... || elementCast<const Kinds>(&element));
}

// The export table gives its category no class, or that of openings, which nobody writes by themselves. A debug switch
// lets such elements through.
bool isLeftOutByTable(const Exporter& exporter, const Element& element);
