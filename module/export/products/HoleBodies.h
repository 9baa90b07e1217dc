// The bodies of what is cut out of elements, as openings of a file have them.
#pragma once

#include <span>
#include <vector>

#include "host/elements/shells/HostObj.h"

class ExportSession;
class IFCAnyHandleOwner;

// The hole as it will be written: an outline carried along, or a solid.
struct HoleBody {
    CurveLoop loop;
    double length = 0;
    std::vector<XYZ> corners;
};
HoleBody makeHoleBody(const Element& host, const HostCut& hole);

// Before it is carried along. Empty when there is none.
BBox getExtentOfHole(const HostCut& hole);

// Seen from there.
BBox getBoxFrom(std::span<const XYZ> points, Trf place);

// One representation of them all.
Err createShapeOfHoles(ExportSession& session, const Element& host, std::span<const HostCut> holes, std::span<const HoleBody> bodies, IFCAnyHandleOwner& shape);
