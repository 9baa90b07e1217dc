// What several kinds of style consist of.
#pragma once

#include <vector>

#include "IFCFileOwner.h"
#include "host/document/display/Styles.h"

// Red, green and blue from 0 to 1, as the file has them.
IFCAnyHandle createColour(IFCFileOwner& file, PackedColor color);

// Of dashes and gaps by turns. Empty for a line without gaps, which is a continuous one.
IFCAnyHandle createDashes(IFCFileOwner& file, const IFCLabel& name, const std::vector<double>& lengths, double scale);
