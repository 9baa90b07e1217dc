// Reads points, directions and vectors into document coordinates, with the transforms on the import's stack.
//
// Each entity must have two or three numbers. Reading also fails if the result isn't finite, or is too large for any
// building.
#pragma once

#include "IFCAnyHandle.h"
#include "host/document/interop/ItfInfo.h"

// Reads a point, in feet. A 2D point lies in the xy plane of its coordinate system.
Err processIFCCartesianPoint(const IFCAnyHandle& point, const ItfImportInfo& info, XYZ& out);
// Reads all points or, on failure, none.
Err readCartesianPoints(const std::vector<IFCAnyHandle>& points, const ItfImportInfo& info, std::vector<XYZ>& out);

// Returns a unit vector.
Err processIFCDirection(const IFCAnyHandle& direction, const ItfImportInfo& info, XYZ& out);

// Reads a vector, in feet, with the scaling of the transforms.
Err processIFCVector(const IFCAnyHandle& vector, const ItfImportInfo& info, XYZ& out);
// Converts a vector of the file, given by its direction and length, to feet in the document.
Err processIFCVector(const IFCAnyHandle& direction, double length, const ItfImportInfo& info, XYZ& out);

// Converts a vector of the file, such as a radius along a local axis, to feet in the document. If the axes are scaled
// differently, a circle gets two different radii.
inline XYZ toFeet(const ItfImportInfo& info, const XYZ& inFileUnits) {
    return info.transformVectorIfNecessary2(inFileUnits) * info.getImportExportInfo().getLinearScale();
}

// The axes of the local coordinate system, which a mapped item may have mirrored or stretched.
inline Trf getLocalAxes(const ItfImportInfo& info) {
    return {info.transformVectorIfNecessary2({1, 0, 0}),
            info.transformVectorIfNecessary2({0, 1, 0}),
            info.transformVectorIfNecessary2({0, 0, 1}),
            {}};
}
// Returns the transform from the local coordinate system to the document, both in feet.
inline Trf getLocalFrame(const ItfImportInfo& info) {
    Trf frame = getLocalAxes(info);
    frame.origin = info.transformPointIfNecessary({});
    return frame;
}
// Returns the normal about which an outline that is counter-clockwise in the local coordinate system remains so. If
// that system is mirrored, the normal is opposite to its z axis.
inline XYZ getLocalNormal(const ItfImportInfo& info) {
    const Trf axes = getLocalAxes(info);
    return vecCross(axes.x, axes.y);
}
