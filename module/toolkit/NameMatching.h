// Compares names as users type them: "Name Override", "name_override" and "NAMEOVERRIDE" are equal.
#pragma once

#include "host/base/AString.h"

// Ignores case, spaces and underscores.
bool namesMatch(const AString& a, const AString& b);

// Ignores case, spaces, underscores and apostrophes: "Doors' Width" equals "DoorsWidth".
bool namesMatchIgnoringApostrophes(const AString& a, const AString& b);
