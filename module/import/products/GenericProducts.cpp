// Furniture, machines, pipes, and walls that are no plain walls: whatever the host has no element for.
#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/CategoryChoice.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/InPlaceFamilyCreator.h"
#include "module/import/products/Openings.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"
#include "module/import/session/ProjectWalk.h"

Err importDecomposedParts(const IFCAnyHandle& product, ImporterIFC& importer, const ProductImportOptions& options) {
    // The walk has been through what is in a building or storey.
    if (product.isType(IFCEntityType::IfcSpatialStructureElement)) return 0;
    IFCHandleSet relations;
    product.getIfExist("IsDecomposedBy", relations);
    if (relations.empty()) return 0;
    ProductImportOptions parts = optionsInside(options, options.container);
    // The slabs of a staircase are its landings.
    parts.useTypeImporter = !product.isType(IFCEntityType::IfcStair) && !product.isType(IFCEntityType::IfcRamp);
    parts.aggregate = product;
    return processIFCDecomposition(relations, importer, parts);
}

static bool hasRelations(const IFCAnyHandle& product, const char* inverse) {
    IFCHandleSet relations;
    product.getIfExist(inverse, relations);
    return !relations.empty();
}

Err processIFCProductInternal(const IFCAnyHandle& product, ImporterIFC& importer, ProductImportOptions& options) {
    if (Err err = importDecomposedParts(product, importer, options)) return err;
    if (!getRepresentation(product).hasValue()) {
        // It may stand for others, its parts or what is assigned to it, and these have been imported.
        if (hasRelations(product, "IsDecomposedBy") || hasRelations(product, "ReferencedBy")) return 0;
        return giveExpectedValueWarning(product, kSomeArgument), kNotImported;
    }
    InPlaceProduct made;
    if (Err err = readProductShape(product, importer, options, made.shape)) return err;
    cutOpenings(product, importer, options, made.shape);
    if (Err err = processIFCPropertyDefinitions(importer, product, made.properties)) return err;
    made.name = product.getString("Name");
    made.globalId = product.getString("GlobalId");
    made.category = getCategoryIdForEntity(product, importer).category;
    made.level = options.level;
    keepExportClass(product, made.category, *importer.getDocument(), made.properties);
    importer.getElemCreatorSet().addCreator(product.stepId(), std::make_unique<InPlaceFamilyCreator>(std::move(made)));
    options.setContentFound();
    return 0;
}
