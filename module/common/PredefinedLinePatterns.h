// Predefined line patterns, to which files refer by name, such as "dashed".
#pragma once

#include "host/document/display/Styles.h"

// Returns the dashes and spaces of a pattern, with their lengths on paper in feet. Empty for an unknown name.
std::vector<LineSeg> getPredefinedPatternSegments(const AString& name);
