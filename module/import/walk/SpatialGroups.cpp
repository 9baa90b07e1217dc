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

void readPropertiesOfSpatialElement(const IFCAnyHandle& spatialElement, ImportSession& session,
                                    IFCPropertyMap& properties) {
    const ObjectInFile object(spatialElement);
    (void)processIFCPropertyDefinitions(session, object, properties);    // fails only if `spatialElement` has no value
    keepDescription(object, properties);
    keepOwnAttributes(object, session, properties);
}

static bool hasContentsOrShape(const IFCAnyHandle& spatialElement) {
    IFCHandleSet relations;
    for (const char* attribute : {"IsDecomposedBy", "ContainsElements"})
        spatialElement.getIfExist(attribute, relations);
    return !relations.empty() || getRepresentation(spatialElement).hasValue();
}

ElementCreatorId addSpatialGroup(const IFCAnyHandle& spatialElement, ImportSession& session,
                                 const ProductImportOptions& outerOptions) {
    const bool isSite = spatialElement.isType(IFCEntityType::IfcSite),
               isInBuilding = outerOptions.container.isType(IFCEntityType::IfcBuilding);
    auto creator = std::make_unique<SpatialGroupElementCreator>(session.getGlobalId(spatialElement));
    const AString name = spatialElement.getString("Name");
    creator->setName(name);
    const IFCAnyHandle address = spatialElement.get(isSite ? "SiteAddress" : "BuildingAddress");
    if (address.hasValue()) creator->setAddress(readPostalAddress(address));
    IFCPropertyMap& properties = creator->getProperties();
    readPropertiesOfSpatialElement(spatialElement, session, properties);
    if (isSite) keepPosition(spatialElement, properties);
    // Each group takes memory, and a damaged file may have millions of empty sites.
    if (name.empty() && !address.hasValue() && properties.getValues().empty() && !hasContentsOrShape(spatialElement))
        return invalidCreatorId;
    properties.setText(IFCKept::ExportAs, isSite ? "IfcSite" : "IfcBuilding");
    if (isInBuilding && outerOptions.spatialGroup == invalidCreatorId)
        properties.setText(IFCKept::Container, "IfcBuilding");    // the project's own building
    const ElementCreatorId group = session.getElemCreatorSet().addCreator(newCreatorId, std::move(creator));
    addToSpatialGroup(outerOptions.spatialGroup, group, session);
    return group;
}

void addToSpatialGroup(ElementCreatorId group, ElementCreatorId part, ImportSession& session) {
    if (auto* const creator = session.getElemCreatorSet().getCreatorAs<SpatialGroupElementCreator>(group))
        creator->addPart(part);
}
