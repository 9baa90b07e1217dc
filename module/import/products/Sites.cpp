// Imports the terrain of a site and, if the site also has a body, the body as a generic product.
#include <algorithm>
#include <ranges>

#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AssemblyElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/SiteSurfaceElementCreator.h"
#include "module/import/creation/families/FamilyKey.h"
#include "module/import/products/ProductImporters.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"

static std::vector<FamilyKey::Point> listCorners(const IFCImportSiteData& piece) {
    std::vector<FamilyKey::Point> corners;
    const auto add = [&](const std::vector<XYZ>& points) {
        for (const XYZ& point : points) corners.push_back(FamilyKey::snap(point));
    };
    for (const CurveLoop& loop : piece.loops) add(loop.tessellate());
    for (const std::vector<XYZ>& boundary : piece.boundaries) add(boundary);
    add(piece.points);
    std::ranges::sort(corners, std::greater());
    return corners;
}

// Reads the pieces of the terrain, and sorts them by position, because their order in the file may change. If the site
// has no body, the first piece gets the site's properties.
static Err readPieces(const IFCAnyHandle& shape, ImportSession& session, IFCImportSiteDataArr& ground) {
    const std::size_t countBefore = ground.pieces.size();
    if (Err err = processIFCRepresentation(shape, session, {.record = &ground})) return err;
    std::ranges::sort(ground.pieces | std::views::drop(countBefore), std::greater(), listCorners);
    return 0;
}

// Reads the faces or, without any, the outline and surveyed points. If the site has a body, the outline only repeats
// it.
static Err readGround(const IFCAnyHandle& site, ImportSession& session, bool hasBody, IFCImportSiteDataArr& ground) {
    IFCImportTrfScope scope(session);
    if (Err err = processIFCObjectPlacement(getObjectPlacement(site), session, scope)) return err;
    const IFCAnyHandle faces = getFacetationRepresentation(site);
    if (faces.hasValue()) return readPieces(faces, session, ground);
    Err result = kNotImported;
    for (const IFCAnyHandle& shape :
         {hasBody ? IFCAnyHandle() : getFootPrintRepresentation(site), getSurveyPointsRepresentation(site)})
        if (shape.hasValue() && readPieces(shape, session, ground) == 0) result = 0;
    return result;
}

Err processIFCSite(const ObjectInFile& site, ImportSession& session, const ProductImportOptions& options) {
    // Without a body, getBodyRepresentation may return the faces of the terrain.
    const IFCAnyHandle body = getBodyRepresentation(site);
    const bool hasBody = body.hasValue() && !(body == getFacetationRepresentation(site)) &&
                         processIFCProductInternal(site, session, options) == 0;
    IFCImportSiteDataArr ground;
    const ImportWarnings warningsBefore = session.getWarnings();
    const Err err = readGround(site, session, hasBody, ground);
    if (!hasBody && (err || ground.pieces.empty())) {
        session.getWarnings() = warningsBefore;    // the site may still be imported as a generic product
        return err ? err : kNotImported;
    }
    IFCPropertyMap properties;
    ElementCreatorId id = newCreatorId;
    AString globalId;
    // If there is a body, its element has the properties and the GlobalId.
    if (!hasBody) {
        if (Err failure = processIFCPropertyDefinitions(session, site, properties)) return failure;
        id = site.stepId();
        globalId = session.getGlobalId(site);
    }
    for (const IFCImportSiteData& piece : ground.pieces) {
        const ElementCreatorId added = session.getElemCreatorSet().addCreator(
            id, std::make_unique<SiteSurfaceElementCreator>(piece, site.stepId(), std::exchange(globalId, {}),
                                                            std::exchange(properties, {})));
        if (auto* const group =
                session.getElemCreatorSet().getCreatorAs<SpatialGroupElementCreator>(options.spatialGroup))
            group->addPart(added);
        id = newCreatorId;
    }
    return 0;
}
