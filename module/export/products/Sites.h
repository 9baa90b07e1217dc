// The site that the building stands on: one in a file, however many elements show the ground.
#pragma once

#include "host/base/ItfGenericError.h"
#include "module/export/session/ExportSession.h"

class Element;
class IFCProductWrapper;

// Without an element, the site has no shape yet; a later call changes nothing. With one, the element's shape becomes the site's, or
// a part of it: surfaces of the ground as a "Facetation", anything else as a "Body". It must be called while nothing else is placed.
Err exportSite(ExportSession& session, const Element* ground, IFCProductWrapper& wrapper);
