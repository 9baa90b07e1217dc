// Doors, windows and structural members become instances of families that products of one shape share.
#pragma once

#include "module/import/creation/families/FamilyKey.h"
#include "module/import/creation/families/InstanceElementCreator.h"
#include "module/import/session/Relations.h"

class ImportSession;
struct ProductImportOptions;

// Columns that bear something, members and plates are parts of the structure, unless they belong to a curtain wall.
ElementId chooseCategory(const ObjectInFile& product, const IFCPropertyMap& properties,
                         const ProductImportOptions& options);

// Puts the family where a transform, which only turns and moves, has the product's shape. What else an instance needs
// can be set afterwards.
InstanceElementCreator& addInstance(const ObjectInFile& product, const SharedFamily& family, const Trf& shape,
                                    IFCPropertyMap properties, ImportSession& session,
                                    const ProductImportOptions& options);
