// The readers behind processIFCCurve, one for each kind of curve. They append to the loop and leave its end state to
// it.
#pragma once

#include "module/import/shapes/curves/Curves.h"

// Files round: a hundredth of a degree is 3 mm at the end of an arc of 20 m. What lies this near is meant to meet.
inline constexpr double kWidestGap = 0.03;    // feet, a centimetre

using IFCCurveReader = Err(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session);

IFCCurveReader readUntrimmedCurve;    // a line, circle or ellipse
IFCCurveReader processIFCPolyline;
IFCCurveReader readOpenPolyline;    // its caller tells of one without length, if anybody needs to know
IFCCurveReader processIFCTrimmedCurve;
IFCCurveReader processIFCCompositeCurve;
IFCCurveReader readOffsetCurve;
