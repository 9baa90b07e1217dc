// Where products stand. A site, or the building on it, may lie kilometres from the origin of its file; the document
// begins there, so every chain of placements leaves out that placement, and an export puts it back.
#pragma once

#include "module/import/session/ImportSession.h"

class IFCImportTrfScope;

// To be called before any product is read. Without it the document begins where the file does. Fails, and changes
// nothing, for a placement that can't be read.
Err setIFCSitePlacement(const IFCAnyHandle& placement, ImportSession& session);

// Pushes the placement of a product and all that it is relative to. A product without one stands at the origin of the
// file. Fails for other placements than local ones and for chains without end; some of it may be on the scope then.
Err processIFCObjectPlacement(const IFCAnyHandle& placement, ImportSession& session, IFCImportTrfScope& scope);
