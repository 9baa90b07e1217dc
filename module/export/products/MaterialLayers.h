// The layers that walls, floors, roofs and ceilings are built of.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"

class ExportSession;
class HostObj;
class IFCProductWrapper;

// Notes the element's layers for the relation at the end of the export: one set a type, one usage an element. Files
// the element under its level, where doors and windows look for it. The wrapper, which may be null, gets the names
// of the finishes.
// Fails for a type without layers.
Err exportHostObjElement(ExportSession& session, const HostObj& host, const IFCAnyHandle& element, ElementId level,
                         IFCLayerSetDirection::Enum direction, IFCProductWrapper* wrapper);
