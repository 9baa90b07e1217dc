// Writes the site of the building: only one, even if several elements show the ground.
#include <cmath>

#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCMeasureValue.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "host/base/Numbers.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/ADocument.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/GlobalId.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/geometry/SurfaceModels.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/PublicCall.h"

namespace {

// Returns degrees, minutes, seconds and millionths of a second, all with the same sign. IFC2x2 has no millionths.
std::vector<int> splitAngle(double radians, bool withMillionths) {
    // 30 minutes mustn't become 29 minutes and 59.999999 seconds.
    long long remainingMillionths = std::llround(std::abs(radians) * 180 / kPi * 3600e6);
    std::vector<int> parts;
    for (const long long unit : {3600000000LL, 60000000LL, 1000000LL, 1LL}) {
        parts.push_back(static_cast<int>(radians < 0 ? -(remainingMillionths / unit) : remainingMillionths / unit));
        remainingMillionths %= unit;
    }
    if (!withMillionths) parts.pop_back();
    return parts;
}

IFCAnyHandle createSite(ExportSession& session, const Element* ground) {
    IFCFileOwner& file = session.getFileOwner();
    const ADocument& document = session.getDocument();
    const double scale = session.getLinearScale();
    const GeoLocation* const location = GeoLocation::getActiveLocation(document);
    Trf position = location ? location->getPlacementInFile() : Trf();
    double height = 0 - getReferenceHeightForRelativeElevation(document);
    if (location && location->getSiteHeight()) height = location->getSiteHeight()->height;
    position.origin *= scale;
    std::vector<int> latitude, longitude;
    // A latitude and longitude of 0 count as unknown, because that point is in the sea off Africa.
    if (const GeoSite geoSite = location ? location->getGeoSite() : GeoSite();
        geoSite.latitude != 0 || geoSite.longitude != 0) {
        latitude = splitAngle(geoSite.latitude, session.getSchema().has2x3Conventions);
        longitude = splitAngle(geoSite.longitude, session.getSchema().has2x3Conventions);
    }
    const Exporter& exporter = session.getCurrentExporter();
    const AString id = ground ? getIFCGUID(*ground) : getIFCGUID(document, kSiteElementId);
    IFCLabel name("Default"), description, objectType;
    if (ground) {
        name = getNameOverride(*ground, createElementNameLabel(exporter, -1));
        description = getDescriptionOverride(*ground, {});
        objectType = getObjectTypeOverride(*ground, exporter.familyAndTypeName);
    }
    const IFCAnyHandle placement = file.createLocalPlacement({}, file.createAxis2Placement3D(position));
    return file.createSite(id, session.getOwnerHistoryHnd(), name, description, objectType, placement, {}, {},
                           IFCElementComposition::Element, latitude, longitude,
                           IFCMeasureValue::create(roundToDigits(height * scale)), {}, {});
}

// Adds a representation to the site's shape. If the shape already has one of the same kind, adds the items to that.
void addToShape(ExportSession& session, const IFCAnyHandle& site, const IFCAnyHandle& representation) {
    const IFCAnyHandle shape = getRepresentation(site);
    if (!shape.hasValue()) {
        site.set("Representation", session.getFileOwner().createProductDefinitionShape({}, {}, {representation}));
        return;
    }
    std::vector<IFCAnyHandle> representations = getRepresentations(shape);
    for (const IFCAnyHandle& existing : representations) {
        if (getRepresentationIdentifierLabel(existing) != getRepresentationIdentifierLabel(representation) ||
            getRepresentationTypeLabel(existing) != getRepresentationTypeLabel(representation))
            continue;
        std::set<IFCAnyHandle> items = getItems(existing);
        items.merge(getItems(representation));
        existing.set("Items", items);
        IFCAnyHandle(representation).Delete();
        return;
    }
    representations.push_back(representation);
    shape.set("Representations", representations);
}

Err addGround(ExportSession& session, const IFCAnyHandle& site, const Element& ground) {
    const GRep* const graphics = session.getGraphics(ground);
    if (!graphics) return 1;
    GroundShape shape;
    if (dynamic_cast<const SiteSurface*>(&ground)) {
        shape = createFaceBasedSurfaceModelShape(session, ground, *graphics);
    } else {
        const ElementShape solidsAndMeshes = getSolidsAndMeshesFromGRep(*graphics, session.getCurrentExporter());
        shape.body = exportBodyFromGNodes(session, ground, solidsAndMeshes, {}, nullptr);
    }
    if (!shape.body.hasValue()) return 1;
    addToShape(session, site, shape.body);
    if (shape.footPrint.hasValue()) addToShape(session, site, shape.footPrint);
    return 0;
}

Err exportSite(ExportSession& session, const Element* ground, IFCAPIProductWrapper& wrapper) {
    const bool siteExists = existsInModel(session.getSiteElement());
    if (!ground && siteExists) return 0;
    IFCTransaction transaction(session.getFileOwner());
    const IFCAnyHandle site = siteExists ? session.getSiteElement() : createSite(session, ground);
    // A new site may lack a shape.
    if (Err err = ground ? addGround(session, site, *ground) : 0; err && siteExists) return err;
    transaction.commit();
    session.setSiteElement(site);
    wrapper.addSite(site);    // a site is on no storey
    return 0;
}

}    // namespace

Err ExporterIFCUtils::exportSiteSurfaceElement(ExporterIFC& exporterIFC, const Element* ground,
                                               IFCAPIProductWrapper* wrapper) {
    requireArgument(wrapper, "Wrapper");
    if (Err err = exportSite(exporterIFC.getSession(), ground, *wrapper)) return err;
    if (ground) createSitePropertySet(exporterIFC, ground, wrapper);
    return 0;
}
