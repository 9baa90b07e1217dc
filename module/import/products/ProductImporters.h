// The importers for the kinds of products. A new one is declared below and needs a row in ProductImporters.cpp.
#pragma once

#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/ProductImport.h"

using ImportFunction = Err (*)(const ObjectInFile& product, ImportSession& session,
                               const ProductImportOptions& options);

struct ProductImporter {
    IFCEntityType type;    // with its subtypes
    ImportFunction read;
    // False if a refused product isn't imported at all: a room needs an outline, and a grid has no body.
    bool hasGenericFallback = true;
};

// Returns null if the product has no importer of its own.
const ProductImporter* findProductImporter(const IFCAnyHandle& product);

// --- the importers ---
// Doors and windows in openings become instances of families that equal products can share. Walls, floors, roofs and
// rooms become the corresponding elements of the document. Each axis of a grid becomes a grid line.
Err processIFCWall(const ObjectInFile& wall, ImportSession& session, const ProductImportOptions& options);
Err processIFCSite(const ObjectInFile& site, ImportSession& session, const ProductImportOptions& options);
Err processIFCGrid(const ObjectInFile& grid, ImportSession& session, const ProductImportOptions& options);
Err processIFCSpace(const ObjectInFile& space, ImportSession& session, const ProductImportOptions& options);
Err ignoreVirtualElementWithoutShape(const ObjectInFile& element, ImportSession& session,
                                     const ProductImportOptions& options);
Err processIFCDoor(const ObjectInFile& door, ImportSession& session, const ProductImportOptions& options);
Err processIFCWindow(const ObjectInFile& window, ImportSession& session, const ProductImportOptions& options);
Err processIFCAnnotation(const ObjectInFile& annotation, ImportSession& session, const ProductImportOptions& options);
Err processIFCSlab(const ObjectInFile& slab, ImportSession& session, const ProductImportOptions& options);
Err processIFCCurtainWall(const ObjectInFile& wall, ImportSession& session, const ProductImportOptions& options);

// Imports products that have no importer of their own, or were refused by it.
Err processIFCProductInternal(const ObjectInFile& product, ImportSession& session, const ProductImportOptions& options);

// --- parts ---
// Imports each part of a product as an element of its own. Importers call this for products that can have parts. If the
// product has no body, its openings cut the parts, and are returned in `productOpenings`.
Err importDecomposedParts(const ObjectInFile& product, ImportSession& session, const ProductImportOptions& options,
                          AssemblyOpenings* productOpenings = nullptr);
// Returns true if the product has parts but no body, like most stairs, roofs and assemblies.
bool consistsOfParts(const IFCAnyHandle& product);
// Adds a group for a product with parts but no body. Call this after importDecomposedParts, which returns `openings`.
Err addGroup(const ObjectInFile& assembly, ImportSession& session, const ProductImportOptions& options,
             const AssemblyOpenings& openings);
