// Dashes and dots of a file.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/document/display/Styles.h"

class ImportSession;

// In feet. Whoever draws lines or dashes closer together is busy forever, and nobody sees them.
inline constexpr double kFinestPattern = 1e-5;

// How much smaller things of the model are on the paper that line patterns are for, at the scale of the representation
// that is being read.
double getPaperScale(const ImportSession& session);

// The document's pattern for a font, scaled or not. Continuous lines have kSolidLinePattern. Each font is converted
// once. Fails, and leaves the pattern as it was, for a font that can't be read.
Err processIFCCurveFontOrScaledCurveFontSelect(const IFCAnyHandle& font, ImportSession& session, ElementId& pattern);

// The dashes alone, each followed by a gap; none for a continuous line. The scale is that of the pattern to
// what the file says.
Err processIFCCurveStyleFontSelect(const IFCAnyHandle& font, ImportSession& session, double scale,
                                   std::vector<LineSeg>& segments);
