// Reads curves into document coordinates, with the transforms on the import's stack.
//
//   CurveLoop outline;
//   if (Err err = processIFCCurve(curve, outline, session)) return err;
//   if (outline.isOpen()) ...
//
// Each supported kind of curve has a row in Curves.cpp.
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Reads the curve into an empty loop. If the loop is marked as closed, as CurveLoop() is, the curve is read as an
// outline: a polyline gets its missing closing side, and is refused unless it encloses a single area without holes.
// With CurveLoop(true), no closing side is added. In both cases, isOpen() is false afterwards if the curve ends where
// it starts. The ids of the curves count from 0.
//
// A line without trims is infinite. A trimmed curve runs from its first trim to its second. Returns a code of
// host/base/Err.h. After a failure the loop is unusable.
Err processIFCCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session);

// An outline and its holes.
using CurveLoops = std::vector<CurveLoop>;

// Appends the areas that the curve encloses. A polygon has holes if it reaches them through a slit, and several areas
// if it touches itself. The outline of a curve that isn't closed may be open, so the caller must check isOpen().
Err appendClosedCurveLoop(const IFCAnyHandle& curve, ImportSession& session, std::vector<CurveLoops>& areas);

// Like processIFCCurve, but refuses lines, circles and ellipses without trims, and offset curves.
Err processIFCBoundedCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session);

// Offsets the loop to the right, seen with the normal pointing up, and trims or extends its curves until they meet.
// Fails, and changes nothing, if it bends too tightly.
Err createOffsetCurveLoop(const CurveLoop& loop, double distance, const XYZ& normal, CurveLoop& offsetLoop);
