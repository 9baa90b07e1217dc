// Which elements of a document an export wants at all.
#pragma once

#include "ElementFilterOptions.h"

class Element;
class ExportSession;

bool shouldElementBeExported(const Element& element, const ElementFilterOptionsIFCAPI& options);
// By what the session has been told.
bool shouldElementBeExported(const ExportSession& session, const Element& element);
