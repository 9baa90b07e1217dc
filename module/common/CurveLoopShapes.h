// Recognises the shapes of outlines, measures outlines and graphics, and counts the riser lines of stairs.
//
//   IFCAnyHandle position;
//   IFCMeasureValue radius;
//   if (getCircleFromCurveLoop(file, session.getLinearScale(), plane, loops, &position, &radius))
//       return file.createCircleProfileDef(IFCProfileType::Area, {}, position, radius);
//
// Of several loops, the first is the outer one. Lengths are in feet, unless a function says otherwise.
#pragma once

#include <array>
#include <span>

#include "IFCAnyHandle.h"
#include "IFCMeasureValue.h"
#include "host/geometry/curves/CurveLoop.h"

class IFCFileOwner;
class Stairs_Legacy;

// --- kinds of outline ------------------------------------------------------------------------------------------------
// Returns whether the loop is counterclockwise when viewed against the normal. Returns true for open loops and single
// unbounded curves, such as full circles.
bool isCurveLoopCCW(const CurveLoop& loop, const XYZ& normal);

// Returns whether all curves are lines, arcs or ellipses, and at least one isn't a line. As an IfcPolyline, such a loop
// would lose its shape.
bool curveLoopsHaveOnlyLinesAndArcs(const CurveLoop& loop);
bool curveLoopsHaveOnlyLinesAndArcs(std::span<const GCurve* const> curves);    // false if one is null
// Returns whether the direction of an extrusion is perpendicular to the plane of its outline.
bool isExtrusionPerpendicular(const Plane& plane, const XYZ& direction);

// Returns whether this is a single loop of lines with four right angles. A side may have several lines. The corners are
// the indices of the lines that end there.
bool isRectangularCurveLoop(std::span<const CurveLoop> loops, std::array<int, 4>& corners);
// Measures the sides of a rectangle along the axes of the plane. The default is the loop's own plane, whose x axis
// follows the first line. Fails if the loop is no rectangle along these axes.
Err getRectangularCurveLoopSize(const CurveLoop& loop, double& width, double& height, const Plane* plane = nullptr);

// Returns whether this is a single full circle of arcs, parallel to the plane. The position is an IfcAxis2Placement2D
// in the plane and needs a transaction; the radius is in the file's unit. Both may be null.
bool getCircleFromCurveLoop(IFCFileOwner& file, double fileUnitsPerFoot, const Plane& plane,
                            std::span<const CurveLoop> loops, IFCAnyHandle* position, IFCMeasureValue* radius);

// --- measures --------------------------------------------------------------------------------------------------------
// Measures the outer loop, and all holes together. Fails, and leaves the results unchanged, if a loop is open or if
// there are no loops.
Err getCurveLoopsPerimeters(std::span<const CurveLoop> loops, double& inner, double& outer);

// Computes the box around all nodes that are a GRep, a solid or a mesh, and ignores others. Fails if the box is empty.
Err getGNodesBoundingBox(std::span<const GNode* const> nodes, BBox& box);

// Returns the number of riser lines in the sketch of the stairs. It differs from the number in their runs if these no
// longer match the sketch.
int countLegacyStairsRiserCurves(const Stairs_Legacy& stairs);
