// Predefined line patterns, to which files refer by name, such as "dashed".
#pragma once

#include "host/document/display/Styles.h"

// Returns the pattern as it is on paper, in feet, or an empty list for an unknown name.
std::vector<LineSeg> getDraughtingFont(const AString& name);
