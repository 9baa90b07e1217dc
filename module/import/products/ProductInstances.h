// Creates instances of families that products of equal shape share.
#pragma once

#include "module/import/creation/families/FamilyKey.h"
#include "module/import/creation/families/InstanceElementCreator.h"
#include "module/import/session/Relations.h"

class ImportSession;
struct ProductImportOptions;

// Returns the product's category: a structural one for load-bearing columns, and for members and plates outside curtain
// walls. A category that users have chosen stays.
ElementId chooseCategory(const ObjectInFile& product, const IFCPropertyMap& properties,
                         const ProductImportOptions& options);

// Adds an instance of the family. `placement` puts the product's shape into the model, and may only rotate and move it.
InstanceElementCreator& addInstance(const ObjectInFile& product, const SharedFamily& family, const Trf& placement,
                                    IFCPropertyMap properties, ImportSession& session,
                                    const ProductImportOptions& options);
