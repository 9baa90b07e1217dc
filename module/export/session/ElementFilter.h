// Which elements of a document an export wants at all.
#pragma once

#include "ElementFilterOptions.h"
#include "host/document/model/Element.h"

class ExportSession;
struct Exporter;

template <class... Kinds>
bool isAnyOf(const Element& element) {
    return (... || elementCast<const Kinds>(&element));
}

bool shouldElementBeExported(const Element& element, const ElementFilterOptionsIFCAPI& options);
// By what the session has been told.
bool shouldElementBeExported(const ExportSession& session, const Element& element);

// The export table gives its category no class, or that of openings, which nobody writes by themselves. A debug switch lets such elements through.
bool isLeftOutByTable(const Exporter& exporter, const Element& element);
