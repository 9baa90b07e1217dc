// Imports products for which the host has no element: furniture, machines, pipes, unusual walls and others.
#include "host/base/Err.h"
#include "host/base/Journal.h"
#include "module/common/DebugSwitches.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/InPlaceElementCreator.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/Components.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/MappedShape.h"
#include "module/import/products/ProductImporters.h"
#include "module/import/products/ProductInstances.h"
#include "module/import/products/ProductMaterial.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"

static bool hasAssignedProducts(const IFCAnyHandle& product) {
    IFCHandleSet relations;
    product.getIfExist("ReferencedBy", relations);
    return !relations.empty();
}

// Imports a product as an in-place family. Some products only have drawings. The shape of a storey gets no placement
// and no GlobalId: its level has them.
static Err importInPlace(const ObjectInFile& product, std::vector<ProductDrawing> drawings, ImportSession& session,
                         const ProductImportOptions& options) {
    InPlaceProduct inPlace{.level = options.level};
    const bool isStorey = product.isType(IFCEntityType::IfcBuildingStorey),
               isCut = hasOpenings(product, session, options.assemblyOpenings);
    const Err bodyError = processIFCBodyRepresentations(product, session, getBodyUse(product, isCut), inPlace.shape);
    if (bodyError == kImportCancelled || (bodyError && drawings.empty())) return bodyError;
    inPlace.drawings = std::move(drawings);
    setProductMaterial(inPlace.shape, getProductMaterial(product, session), session);
    cutOpenings(product, session, options.assemblyOpenings, inPlace.shape);
    if (Err err = processIFCPropertyDefinitions(session, product, inPlace.properties)) return err;
    inPlace.category = chooseCategory(product, inPlace.properties, options);
    keepOpeningIdsAndNames(inPlace.shape.getOpeningEntities(), session, inPlace.properties);
    keepExportClass(product, inPlace.category, *session.getDocument(), inPlace.properties);
    keepOwnAttributes(product, session, inPlace.properties, true);
    IFCImportTrfScope scope(session);
    if (!isStorey && !processIFCObjectPlacement(getObjectPlacement(product), session, scope))
        inPlace.placement = scope.getTrf();
    if (!isStorey) inPlace.globalId = session.getGlobalId(product);

    auto creator = std::make_unique<InPlaceElementCreator>(std::move(inPlace));
    creator->setName(product.getString("Name"));
    ElementCreatorSet& set = session.getElemCreatorSet();
    if (isStorey) set.getStoreys().setShape(product.stepId(), set.addCreator(newCreatorId, std::move(creator)));
    else set.addCreator(product.stepId(), std::move(creator));
    return 0;
}

// Returns the shapes that the product can share with others, or none if it needs a family of its own.
static std::vector<MappedShape> findSharedShapes(const IFCAnyHandle& product, ImportSession& session,
                                                 const ProductImportOptions& options) {
    if (product.isType(IFCEntityType::IfcBuildingStorey) || !options.assemblyOpenings.empty()) return {};
    return findMappedShapes(product, session, MirroredShapes::Yes);
}

Err processIFCProductInternal(const ObjectInFile& product, ImportSession& session,
                              const ProductImportOptions& options) {
    const BlockTimer timer(DebugSwitches::VerboseIFC.isSet(), "processIFCProductInternal id = %d", product.stepId());
    AssemblyOpenings openings;
    if (Err err = importDecomposedParts(product, session, options, &openings)) return err;
    if (consistsOfParts(product)) return addGroup(product, session, options, openings);
    if (!getRepresentation(product).hasValue()) {
        // Some products have no shape, and just group others that are assigned to them. The others are imported by
        // themselves.
        if (hasAssignedProducts(product)) return 0;
        return refuseWithoutValue(product, kSomeAttribute);
    }
    std::vector<ProductDrawing> drawings;
    if (Err err = processIFCProductRepresentations(product, session, drawings)) return err;
    if (const std::vector<MappedShape> shapes = findSharedShapes(product, session, options); !shapes.empty()) {
        const Err err = processIFCStructuralElement(product, shapes, drawings, session, options);
        if (!err || err == kImportCancelled || drawings.empty()) return err;
    }
    return importInPlace(product, std::move(drawings), session, options);
}
