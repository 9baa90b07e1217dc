// Points, directions, placements and lines from the numbers of the host, as an export makes them by the million.
//
//   IFCAnyHandle placement = createAxisFromVecs(file, &origin, &zAxis, &xAxis);
//
// Numbers are written without what arithmetic has left in their last digits. The origin, the points of a plane and the
// directions of the axes are one entity each in the whole model; one that was rolled back or deleted is created again.
// Many refer to them, so don't change them, nor give them to an owner that deletes.
//
// Lengths are in the file's unit. Everything here needs a transaction.
#pragma once

#include "IFCFileOwner.h"
#include "host/geometry/curves/Surface.h"

// --- points and directions -------------------------------------------------------------------------------------------
// Coordinates are rounded to tenths of a nanometre, whatever the unit: lengths are measured between them again. What
// computing leaves in them is more than that in the last digits of a file in millimetres.
void setUnitOfCoordinates(double unitsPerFoot);
// Of two or three numbers.
IFCAnyHandle createSnappedCartesianPoint(IFCFileOwner& file, std::vector<double> coordinates);
IFCAnyHandle createSnappedDirection(IFCFileOwner& file, std::vector<double> ratios);

IFCAnyHandle createCartesianPoint2D(IFCFileOwner& file, const UV& point);
IFCAnyHandle createCartesianPoint3D(IFCFileOwner& file, const XYZ& point);
IFCAnyHandle createDirection3D(IFCFileOwner& file, const XYZ& direction);
std::vector<IFCAnyHandle> createCartesianPoints2D(IFCFileOwner& file, const std::vector<UV>& points);

// The shared ones, which only a transaction makes: exporters ask for them before they begin, and when they are done.
// With a replacement, that one is shared from now on. A dimension other than 2 and 3, or an axis that
// it doesn't have, gives an empty handle and a warning. Axes are counted from 0.
IFCAnyHandle getOrSetGlobalOriginHandle(IFCFileOwner& file, int dimension, const IFCAnyHandle& replacement = {});
IFCAnyHandle getOrSetGlobal3DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement = {});
IFCAnyHandle getOrSetGlobal2DDirectionHandle(IFCFileOwner& file, int axis, bool positive,
                                             const IFCAnyHandle& replacement = {});

// What an entity holds; missing numbers are 0.
XYZ getCartesianPointXYZ(const IFCAnyHandle& point);
XYZ getDirectionXYZ(const IFCAnyHandle& direction);

// --- placements and curves -------------------------------------------------------------------------------------------
// Without an origin it lies at the shared one. Axes come in pairs: one alone is left out, with a warning, and so are
// two that make no frame.
IFCAnyHandle createAxisFromVecs(IFCFileOwner& file, const XYZ* origin = nullptr, const XYZ* zAxis = nullptr,
                                const XYZ* xAxis = nullptr);

// An empty handle for fewer than two points. Closed, it ends with its first point.
enum class PolylineEnds { Open, Closed };
IFCAnyHandle createPolyline2D(IFCFileOwner& file, const std::vector<UV>& points, PolylineEnds ends);

// A shape, seen somewhere else: turned, moved, mirrored, or stretched all ways alike. In the file's unit.
IFCAnyHandle createMappedItem(IFCFileOwner& file, const IFCAnyHandle& representationMap, const Trf& place);
IFCAnyHandle createMappedItemWithOffset(IFCFileOwner& file, const IFCAnyHandle& representationMap, const XYZ& origin);
void addItemsToShapeRepresentation(const IFCAnyHandle& representation, const std::set<IFCAnyHandle>& items);
