// Creates points, directions, placements, lines and mapped items from the host's numbers.
//
//   IFCAnyHandle placement = createAxisFromVecs(file, &origin, &zAxis, &xAxis);
//
// Numbers are rounded, to remove errors in the last digits. The origin, 2D points and directions along an axis are
// shared entities, which are created anew if they were rolled back or deleted. Don't change them, and don't give them
// to an IFCAnyHandleOwner, which may delete them.
//
// Lengths are in the file's unit. Creating entities needs a transaction.
#pragma once

#include "IFCFileOwner.h"
#include "host/geometry/curves/Surface.h"

// --- points and directions -------------------------------------------------------------------------------------------
// Adapts the rounding of coordinates to their unit. They are rounded to about a tenth of a nanometre, which hides
// rounding errors, and is exact enough to compute lengths from them.
void setCoordinateRounding(double unitsPerFoot);
// These functions take two or three numbers.
IFCAnyHandle createSnappedCartesianPoint(IFCFileOwner& file, std::vector<double> coordinates);
IFCAnyHandle createSnappedDirection(IFCFileOwner& file, std::vector<double> ratios);

IFCAnyHandle createCartesianPoint2D(IFCFileOwner& file, const UV& point);
IFCAnyHandle createCartesianPoint3D(IFCFileOwner& file, const XYZ& point);
IFCAnyHandle createDirection3D(IFCFileOwner& file, const XYZ& direction);
std::vector<IFCAnyHandle> createCartesianPoints2D(IFCFileOwner& file, const std::vector<UV>& points);

// Return the shared point at the origin, or the shared direction along an axis. Exporters also call these outside a
// transaction; the result is then an empty handle if there is no such entity yet. A replacement is shared from now on.
// Axes are counted from 0. For an invalid dimension or axis, the functions warn and return an empty handle.
IFCAnyHandle getOrSetGlobalOriginHandle(IFCFileOwner& file, int dimension, const IFCAnyHandle& replacement = {});
IFCAnyHandle getOrSetGlobal3DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement = {});
IFCAnyHandle getOrSetGlobal2DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement = {});

// Read the numbers of an entity. Missing ones are 0.
XYZ getCartesianPointXYZ(const IFCAnyHandle& point);
XYZ getDirectionXYZ(const IFCAnyHandle& direction);

// --- placements and curves -------------------------------------------------------------------------------------------
// Creates an IfcAxis2Placement3D. The default for the origin is 0,0,0. Axes are ignored, with a warning, if there is
// only one, or if they are parallel or have no length.
IFCAnyHandle createAxisFromVecs(IFCFileOwner& file, const XYZ* origin = nullptr, const XYZ* zAxis = nullptr,
                                const XYZ* xAxis = nullptr);

// Creates a polyline, which ends with its first point if it is closed. Returns an empty handle for fewer than two
// points.
enum class PolylineEnds { Open, Closed };
IFCAnyHandle createPolyline2D(IFCFileOwner& file, const std::vector<UV>& points, PolylineEnds ends);

// Creates a mapped item that shows a shared shape moved, rotated, mirrored or uniformly scaled. The transform is in the
// file's unit.
IFCAnyHandle createMappedItem(IFCFileOwner& file, const IFCAnyHandle& representationMap, const Trf& transform);
IFCAnyHandle createMappedItemWithOffset(IFCFileOwner& file, const IFCAnyHandle& representationMap, const XYZ& origin);
void addItemsToShapeRepresentation(const IFCAnyHandle& representation, const std::set<IFCAnyHandle>& items);
