// Reads the dashes and dots of lines.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/document/display/Styles.h"

class ImportSession;

// Line patterns and hatches finer than this, in feet, are refused. They would take forever to draw, and are invisible.
inline constexpr double kFinestPattern = 1e-5;

// Returns the scale from the model to paper, such as 0.02 for 1:50, for the representation that is being read. If that
// gives no scale, or 1:1, returns 1 / kDefaultScaleDenominator.
double getPaperScale(const ImportSession& session);

// Returns the document's line pattern for a curve font in the file, or kSolidLinePattern for continuous lines. Each
// font is converted once. Fails, and leaves `pattern` unchanged, if the font can't be read.
Err processIFCCurveFontOrScaledCurveFontSelect(const IFCAnyHandle& font, ImportSession& session, ElementId& pattern);

// Returns the dashes and dots of a font, each followed by a gap, or none for a continuous line. Lengths of the file are
// multiplied by `scale`. Fails, and leaves `segments` unchanged, if the font can't be read or is finer than
// kFinestPattern.
Err processIFCCurveStyleFontSelect(const IFCAnyHandle& font, ImportSession& session, double scale,
                                   std::vector<LineSeg>& segments);
