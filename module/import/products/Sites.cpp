// The ground around the building. Where the site lies, the project walk has read; a site with a body goes the way of all
// other products.
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/SiteSurfaceElementCreator.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"

// Faces tell all there is; otherwise there are outlines and surveyed points.
static Err readGround(const IFCAnyHandle& site, ImportSession& session, IFCImportSiteDataArr& ground) {
    IFCImportTrfScope scope(session);
    if (Err err = readObjectPlacement(getObjectPlacement(site), session, scope)) return err;
    const IFCAnyHandle faces = getFacetationRepresentation(site);
    if (faces.hasValue()) return readRepresentation(faces, session, {.record = &ground});
    Err result = kNotImported;
    for (const IFCAnyHandle& shape : {getFootPrintRepresentation(site), getSurveyPointsRepresentation(site)})
        if (shape.hasValue() && readRepresentation(shape, session, {.record = &ground}) == 0) result = 0;
    return result;
}

Err importSite(const IFCAnyHandle& site, ImportSession& session, ProductImportOptions& options) {
    // A body shows more than a footprint does. Without one, the faces of the ground would be taken for it.
    const IFCAnyHandle body = getBodyRepresentation(site);
    if (body.hasValue() && !(body == getFacetationRepresentation(site))) return kNotImported;
    IFCImportSiteDataArr ground;
    if (Err err = readGround(site, session, ground)) return err;
    IFCPropertyMap properties;
    if (Err err = readObjectProperties(session, site, properties)) return err;
    ElementCreatorId id = site.stepId();
    AString globalId = site.getString("GlobalId");
    for (const auto& piece : ground.getAll()) {
        session.getCreators().addCreator(id, std::make_unique<SiteSurfaceElementCreator>(*piece, std::exchange(globalId, {}), std::exchange(properties, {})));
        id = newCreatorId;
        options.setContentFound();
    }
    return ground.getAll().empty() ? kNotImported : 0;
}
