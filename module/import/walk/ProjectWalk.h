// Imports a file from its project down: units, true north, then sites, buildings and storeys with their contents. The
// contents of a spatial element are imported before its own shape.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;

// Imports the project. Returns kUnsupported if the file contains nothing that can be imported, and kImportCancelled if
// the user cancels.
Err processIFCProject(const IFCAnyHandle& project, ImportSession& session);
