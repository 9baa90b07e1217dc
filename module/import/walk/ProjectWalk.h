// The walk over a file, from its project down: units, true north, then sites, buildings and storeys with all that
// stands in them. The contents of a spatial element come before the element itself.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;

// kUnsupported when the file holds nothing that could be imported.
Err processIFCProject(const IFCAnyHandle& project, ImportSession& session);
