// Points, directions and vectors of a file, where the transforms on the import's stack put them in the document.
//
// What isn't finite, lies beyond any building or has the wrong number of coordinates is refused, with a warning.
#pragma once

#include "IFCAnyHandle.h"
#include "host/document/interop/ItfInfo.h"

// In feet. A point of two coordinates lies on the ground of its frame.
Err processIFCCartesianPoint(const IFCAnyHandle& point, const ItfImportInfo& info, XYZ& out);
// All or, when it fails, none.
Err readCartesianPoints(const std::vector<IFCAnyHandle>& points, const ItfImportInfo& info, std::vector<XYZ>& out);

// Of length 1.
Err processIFCDirection(const IFCAnyHandle& direction, const ItfImportInfo& info, XYZ& out);

// In feet, and as long as the transforms make it.
Err processIFCVector(const IFCAnyHandle& vector, const ItfImportInfo& info, XYZ& out);
// The same for a direction and a length that the file keeps apart.
Err processIFCVector(const IFCAnyHandle& direction, double length, const ItfImportInfo& info, XYZ& out);

// The same for what is no entity: a radius along an axis of the local frame. In a frame that is scaled unevenly a
// circle's two radii come out differently.
inline XYZ toFeet(const ItfImportInfo& info, const XYZ& inFileUnits) {
    return info.transformVectorIfNecessary2(inFileUnits) * info.getImportExportInfo().getLinearScale();
}

// What the axes of the local frame become: turned, and perhaps mirrored or stretched by a mapped item.
inline Trf getLocalAxes(const ItfImportInfo& info) {
    return {info.transformVectorIfNecessary2({1, 0, 0}),
            info.transformVectorIfNecessary2({0, 1, 0}),
            info.transformVectorIfNecessary2({0, 0, 1}),
            {}};
}
// The same, at the origin of that frame: from feet there to feet in the document.
inline Trf getLocalFrame(const ItfImportInfo& info) {
    Trf frame = getLocalAxes(info);
    frame.origin = info.transformPointIfNecessary({});
    return frame;
}
// About which what runs counter-clockwise there still does. Mirrored frames turn it away from their z axis.
inline XYZ getLocalNormal(const ItfImportInfo& info) {
    const Trf axes = getLocalAxes(info);
    return vecCross(axes.x, axes.y);
}
