// Reads the placements of products. In a new project, the document's origin is at the site or the first building, which
// may be kilometres from the file's origin. So an import ignores that placement when others are relative to it, and an
// export adds it again.
#pragma once

#include "module/import/session/ImportSession.h"

class IFCImportTrfScope;

// Makes this placement the document's origin, instead of the file's. Call it before any product is read. Fails, and
// changes nothing, if the placement can't be read.
Err setDocumentOrigin(const IFCAnyHandle& placement, ImportSession& session);

// Pushes the placement of a product with all that it is relative to. A product without one is at the file's origin.
// Fails, and pushes nothing, if one of these placements can't be read.
Err processIFCObjectPlacement(const IFCAnyHandle& placement, ImportSession& session, IFCImportTrfScope& scope);
