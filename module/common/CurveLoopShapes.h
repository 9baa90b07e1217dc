// What an export asks of outlines: whether one is a rectangle or a circle, how long it is, and how far it reaches.
//
//   IFCAnyHandle position;
//   IFCMeasureValue radius;
//   if (getCircleFromCurveLoop(file, session.getLinearScale(), plane, loops, &position, &radius))
//       return file.createCircleProfileDef(IFCProfileType::Area, {}, position, radius);
//
// Of several loops the first is the outer one. Lengths are in feet, but for what goes into entities.
#pragma once

#include <array>
#include <span>

#include "IFCAnyHandle.h"
#include "IFCMeasureValue.h"
#include "host/geometry/curves/CurveLoop.h"

class IFCFileOwner;
class Stairs_Legacy;

// --- kinds of outline ------------------------------------------------------------------------------------------------
// Seen against the normal. An open loop, and a full circle alone, have no wrong direction: they count as right.
bool isCurveLoopCCW(const CurveLoop& loop, const XYZ& normal);

// Whether an IfcCompositeCurve keeps what a polyline would lose: lines, arcs and ellipses, but not lines alone.
bool curveLoopsHaveOnlyLinesAndArcs(const CurveLoop& loop);
bool curveLoopsHaveOnlyLinesAndArcs(std::span<const GCurve* const> curves);    // a null one answers false
// Older schemas want more of an extrusion: it has to leave its plane straight.
bool isStraightExtrusion(const Plane& plane, const XYZ& direction);

// A single loop of lines with four right angles; a side may have several pieces. Hands out the lines
// that end in corners.
bool isRectangularCurveLoop(std::span<const CurveLoop> loops, std::array<int, 4>& corners);
// Its sides along the axes of the plane. Without one it is the loop's own, whose x axis follows the first line. Fails
// for anything but a rectangle along these axes.
Err getRectangularCurveLoopSize(const CurveLoop& loop, double& width, double& height, const Plane* plane = nullptr);

// A single loop of arcs that make one full circle, parallel to the plane. The position is an IfcAxis2Placement2D in the
// plane and needs a transaction, the radius is in the file's unit; each may be null.
bool getCircleFromCurveLoop(IFCFileOwner& file, double linearScale, const Plane& plane,
                            std::span<const CurveLoop> loops, IFCAnyHandle* position, IFCMeasureValue* radius);

// --- measures --------------------------------------------------------------------------------------------------------
// Around the outer loop, and around all holes together. Fails, and hands out nothing, when one of them is open.
Err getCurveLoopsPerimeters(std::span<const CurveLoop> loops, double& inner, double& outer);

// Around graphics of elements and solids; other nodes don't count. Fails when nothing has an extent.
Err getGNodesBoundingBox(std::span<const GNode* const> nodes, BBox& box);

// Those that were drawn; runs that agree with the drawing have as many.
int countLegacyStairsRiserCurves(const Stairs_Legacy& stairs);
