// The layers that walls, floors, roofs and ceilings are built of.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"

class ExportSession;
class HostObj;
class IFCProductWrapper;

// Records the layers, if files of this schema have them for such an element. They are related at the end of the export:
// one set for each type, one usage for each element. Also registers the element by level, so that doors and windows
// find it. The wrapper, which may be null, gets the names of the finishes. Fails if the element wasn't written, or if
// its type has no layers.
Err exportHostObjElement(ExportSession& session, const HostObj& host, const IFCAnyHandle& element, ElementId level,
                         IFCLayerSetDirection::Enum direction, IFCProductWrapper* wrapper);
