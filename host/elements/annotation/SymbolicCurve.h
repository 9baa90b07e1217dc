// Curves that are only symbols in drawings, such as the swing of a door.
#pragma once

#include "host/document/model/ADocument.h"

class CurveElem;
class GCurve;

// Draws a curve in a plan view or on a sketch plane. Returns null if the id is that of another element, or if the curve
// leaves the plane or is too short.
CurveElem* newSymbolicCurve(ADocument& document, ElementId viewOrSketchPlane, const GCurve& curve);
