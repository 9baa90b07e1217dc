// The bodies of what is cut out of elements, as openings of a file have them.
#pragma once

#include <span>
#include <vector>

#include "host/elements/shells/HostObj.h"

class ExportSession;
class IFCAnyHandle;

// Seen from there.
BBox getBoxFrom(std::span<const XYZ> points, Trf place);

// One representation of them all. Empty when one can't be made.
IFCAnyHandle createShapeOfHoles(ExportSession& session, const Element& host, std::span<const HostCut> holes);
