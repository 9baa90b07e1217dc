// The readers behind processIFCCurve. They fill an empty loop, and needn't set whether it is open.
#pragma once

#include "module/import/shapes/curves/Curves.h"

// The widest gap between ends that are meant to meet. Files contain rounded angles: a hundredth of a degree is 3 mm at
// the end of an arc with a radius of 20 m.
inline constexpr double kWidestGap = 0.03;    // feet, about a centimetre

using IFCCurveReader = Err(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session);

IFCCurveReader readUntrimmedCurve;    // a line, circle or ellipse
IFCCurveReader processIFCPolyline;
IFCCurveReader readOpenPolyline;    // gives no warning if the polyline has no length
IFCCurveReader processIFCTrimmedCurve;
IFCCurveReader processIFCCompositeCurve;
IFCCurveReader readOffsetCurve;
