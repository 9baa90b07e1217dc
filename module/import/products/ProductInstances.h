// Doors, windows and structural members become instances of families that products of one shape share.
#pragma once

#include "module/import/creation/families/InstanceElementCreator.h"

class ImportSession;
struct ProductImportOptions;

struct SharedFamily {
    ElementCreatorId creator;
    ElementId category;
};

// Columns that bear something, members and plates are parts of the structure, unless they belong to a curtain wall.
ElementId chooseCategory(const IFCAnyHandle& product, const IFCPropertyMap& properties, ImportSession& session, const ProductImportOptions& options);

// Places the family by a transform that only turns and moves. What else an instance needs can be set afterwards.
InstanceElementCreator& addInstance(const IFCAnyHandle& product, const SharedFamily& family, const Trf& trf, IFCPropertyMap properties,
                                    ImportSession& session, const ProductImportOptions& options);
