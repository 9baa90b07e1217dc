// Curves that stand for something in drawings, and are no part of its shape: the swing of a door.
#pragma once

#include "host/document/model/ADocument.h"

class CurveElem;
class GCurve;

// In a plan view, or on a sketch plane. Null for any other element, for a curve that leaves the plane, and for one
// that is too short.
CurveElem* newSymbolicCurve(ADocument& document, ElementId viewOrSketchPlane, const GCurve& curve);
