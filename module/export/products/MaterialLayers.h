// Writes the material layers of walls, floors, roofs and ceilings.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"

class ExportSession;
class HostObj;
class IFCProductWrapper;

// Writes the host's material layers, which are related to the element at the end of the export. In older schemas, an
// IfcWall gets none unless it is an IfcWallStandardCase. Also registers the element by level, so that doors and windows
// find it. The wrapper, which may be null, gets the names of the finishes. Fails if `element` is empty, or if it should
// get layers, but the host's type has none.
Err exportHostObjElement(ExportSession& session, const HostObj& host, const IFCAnyHandle& element, ElementId level,
                         IFCLayerSetDirection::Enum direction, IFCProductWrapper* wrapper);
