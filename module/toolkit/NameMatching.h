// Names as users type them: "Name Override", "name_override" and "NAMEOVERRIDE" are the same.
#pragma once

#include "host/base/AString.h"

// Whatever their case, blanks and underscores.
bool namesMatch(const AString& a, const AString& b);

// Whatever their apostrophes too: "Doors' Width" is "DoorsWidth".
bool namesMatchIgnoringApostrophes(const AString& a, const AString& b);
