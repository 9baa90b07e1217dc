// Reads the property sets of an object into a map, and those of its type before them, so that the object's own win.
#pragma once

#include "module/import/creation/PropertyMap.h"

class ImportSession;

// Fails for no object. A set or property that can't be read is left out.
Err processIFCPropertyDefinitions(ImportSession& session, const IFCAnyHandle& object, IFCPropertyMap& properties);
