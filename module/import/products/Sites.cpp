// The ground around the building. Where the site lies, the project walk has read; a site with a body goes the way of all
// other products.
#include "ImporterIFC.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/SiteSurfaceElementCreator.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportResult.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"

// Faces tell all there is; otherwise there are outlines and surveyed points.
static Err readGround(const IFCAnyHandle& site, ImporterIFC& importer, IFCImportSiteDataArr& ground) {
    IFCImportTrfScope scope(importer);
    if (Err err = processIFCObjectPlacement(getObjectPlacement(site), importer, scope)) return err;
    const IFCAnyHandle faces = getFacetationRepresentation(site);
    if (faces.hasValue()) return processIFCRepresentation(faces, importer, {.record = &ground});
    Err result = kNotImported;
    for (const IFCAnyHandle& shape : {getFootPrintRepresentation(site), getSurveyPointsRepresentation(site)})
        if (shape.hasValue() && processIFCRepresentation(shape, importer, {.record = &ground}) == 0) result = 0;
    return result;
}

Err processIFCSite(const IFCAnyHandle& site, ImporterIFC& importer, ProductImportOptions& options) {
    // A body shows more than a footprint does. Without one, the faces of the ground would be taken for it.
    const IFCAnyHandle body = getBodyRepresentation(site);
    if (body.hasValue() && !(body == getFacetationRepresentation(site))) return kNotImported;
    IFCImportSiteDataArr ground;
    if (Err err = readGround(site, importer, ground)) return err;
    IFCPropertyMap properties;
    if (Err err = processIFCPropertyDefinitions(importer, site, properties)) return err;
    ElementCreatorId id = site.stepId();
    AString globalId = site.getString("GlobalId");
    for (const auto& piece : ground.getAll()) {
        importer.getElemCreatorSet().addCreator(id, std::make_unique<SiteSurfaceElementCreator>(*piece, std::exchange(globalId, {}), std::exchange(properties, {})));
        id = newCreatorId;
        options.setContentFound();
    }
    return ground.getAll().empty() ? kNotImported : 0;
}
