// The readers behind processIFCCurve, one for each kind of curve. They append to the loop and leave its end state to
// it.
#pragma once

#include "module/import/geometry/Curves.h"

using IFCCurveReader = Err(const IFCAnyHandle& curve, CurveLoop& loop, ImporterIFC& importer);

IFCCurveReader processIFCUntrimmedCurve;    // a line, circle or ellipse
IFCCurveReader processIFCPolyline;
IFCCurveReader processIFCTrimmedCurve;
IFCCurveReader processIFCCompositeCurve;
IFCCurveReader processIFCOffsetCurve;
