// Line patterns that files call by their names alone: "dashed".
#pragma once

#include "host/document/display/Styles.h"

// As they are on paper, in feet. Empty for a name that isn't one of these.
std::vector<LineSeg> getDraughtingFont(const AString& name);
