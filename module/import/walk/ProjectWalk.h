// The walk over a file, from its project down: units, true north, then sites, buildings and storeys with all that stands
// in them. The contents of a spatial element come before the element itself.
#pragma once

#include "module/import/products/ProductImport.h"

// kUnsupported when the file holds nothing that could be imported.
Err processIFCProject(const IFCAnyHandle& project, ImportSession& session);

// The parts that the relationships (IfcRelAggregates) name. A part that fails is reported and left out.
Err processIFCDecomposition(const crs::Set<IFCAnyHandle>& relationships, ImportSession& session, ProductImportOptions& options);
