// Furniture, machines, pipes, and walls that are no plain walls: whatever the host has no element for.
#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/InPlaceElementCreator.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductMaterial.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/CategoryChoice.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"

static bool hasAssignedProducts(const IFCAnyHandle& product) {
    IFCHandleSet relations;
    product.getIfExist("ReferencedBy", relations);
    return !relations.empty();
}

Err processIFCProductInternal(const IFCAnyHandle& product, ImporterIFC& importer, ProductImportOptions& options) {
    if (Err err = importDecomposedParts(product, importer, options)) return err;
    if (consistsOfParts(product)) return addGroup(product, importer, options);
    if (!getRepresentation(product).hasValue()) {
        // It may stand for what is assigned to it, and that has been imported.
        if (hasAssignedProducts(product)) return 0;
        return refuseWithoutValue(product, kSomeArgument);
    }
    InPlaceProduct made;
    if (Err err = readProductShape(product, importer, options, made.shape)) return err;
    setMaterialWhereNone(made.shape, getProductMaterial(product, importer));
    cutOpenings(product, importer, options, made.shape);
    if (Err err = processIFCPropertyDefinitions(importer, product, made.properties)) return err;
    made.name = product.getString("Name");
    made.globalId = product.getString("GlobalId");
    made.category = getCategoryIdForEntity(product, importer).category;
    made.level = options.level;
    keepExportClass(product, made.category, *importer.getDocument(), made.properties);
    importer.getElemCreatorSet().addCreator(product.stepId(), std::make_unique<InPlaceElementCreator>(std::move(made)));
    options.setContentFound();
    return 0;
}
