#include "module/import/walk/SpatialGroups.h"

#include "IFCKeptParameters.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AssemblyElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductImport.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/walk/PostalAddress.h"

// Stores the position of an additional site. That of the project's own site is stored in the document's location.
static void keepPosition(const IFCAnyHandle& site, IFCPropertyMap& properties) {
    for (const char* attribute : {"RefLatitude", "RefLongitude"}) {
        std::vector<int> angle;
        site.get(attribute, angle);
        AString text;
        for (const int part : angle) text += AString::format(text.empty() ? "%d" : " %d", part);
        properties.setText(AString(IFCKept::Attribute) + AString(attribute), text);
    }
    keepAttribute(site, "RefElevation", "IfcLengthMeasure", AString(IFCKept::Attribute) + AString("RefElevation"),
                  properties);
}

void readPropertiesOfSpatialElement(const IFCAnyHandle& spatial, ImportSession& session, IFCPropertyMap& properties) {
    const ObjectInFile object(spatial);
    (void)processIFCPropertyDefinitions(session, object, properties);    // fails only if `spatial` has no value
    keepDescription(object, properties);
    keepOwnAttributes(object, session, properties);
}

static bool hasContents(const IFCAnyHandle& spatial) {
    IFCHandleSet relations;
    for (const char* attribute : {"IsDecomposedBy", "ContainsElements"}) spatial.getIfExist(attribute, relations);
    return !relations.empty() || getRepresentation(spatial).hasValue();
}

ElementCreatorId addSpatialGroup(const IFCAnyHandle& spatial, ImportSession& session,
                                 const ProductImportOptions& around) {
    const bool isSite = spatial.isType(IFCEntityType::IfcSite),
               isInBuilding = around.container.isType(IFCEntityType::IfcBuilding);
    auto creator = std::make_unique<SpatialGroupElementCreator>(session.getGlobalId(spatial));
    const AString name = spatial.getString("Name");
    creator->setName(name);
    const IFCAnyHandle address = spatial.get(isSite ? "SiteAddress" : "BuildingAddress");
    if (address.hasValue()) creator->setAddress(readPostalAddress(address));
    IFCPropertyMap& properties = creator->getProperties();
    readPropertiesOfSpatialElement(spatial, session, properties);
    if (isSite) keepPosition(spatial, properties);
    // Each group takes memory, and a damaged file may have millions of empty sites.
    if (name.empty() && !address.hasValue() && properties.getValues().empty() && !hasContents(spatial))
        return invalidCreatorId;
    properties.setText(IFCKept::ExportAs, isSite ? "IfcSite" : "IfcBuilding");
    if (isInBuilding && around.spatialGroup == invalidCreatorId)
        properties.setText(IFCKept::Container, "IfcBuilding");    // the project's own building
    const ElementCreatorId group = session.getElemCreatorSet().addCreator(newCreatorId, std::move(creator));
    addToSpatialGroup(around.spatialGroup, group, session);
    return group;
}

void addToSpatialGroup(ElementCreatorId group, ElementCreatorId part, ImportSession& session) {
    if (auto* const creator = session.getElemCreatorSet().getCreatorAs<SpatialGroupElementCreator>(group))
        creator->addPart(part);
}
