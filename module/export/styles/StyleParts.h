// Parts that several kinds of style share.
#pragma once

#include <vector>

#include "IFCFileOwner.h"
#include "host/document/display/Styles.h"

// Creates an IfcColourRgb, whose components are from 0 to 1.
IFCAnyHandle createColour(IFCFileOwner& file, PackedColor color);

// Creates an IfcCurveStyleFont from alternating dashes and gaps. Returns an empty handle for a continuous line, which
// has no gaps.
IFCAnyHandle createDashedCurveFont(IFCFileOwner& file, const IFCLabel& name, const std::vector<double>& lengths,
                                   double scale);
