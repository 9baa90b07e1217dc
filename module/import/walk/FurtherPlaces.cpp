/*
 * Builds creators for sites and buildings that become groups of their own, and puts them into the
 * place around them. A place's name, address and properties are gathered in its creator first;
 * then the creator is handed to the session's set, which returns the id needed to link it to its
 * parent. Reading the properties and linking a part are separate functions, so that other code can
 * use them alone.
 */
#include "module/import/walk/FurtherPlaces.h"

#include "IFCKeptParameters.h"
#include "module/import/creation/AggregateElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductImport.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/walk/PostalAddress.h"

// The position of the project's own site is stored in the document's location.
static void keepPosition(const IFCAnyHandle& site, IFCPropertyMap& properties) {
    // These angles are lists of whole numbers, kept as one text with spaces between: 48, 8 and 30
    // become "48 8 30". An empty list gives an empty text.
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

void readPropertiesOfPlace(const IFCAnyHandle& place, ImportSession& session, IFCPropertyMap& properties) {
    const ObjectInFile read(place);
    (void)processIFCPropertyDefinitions(session, read, properties);    // fails only if `place` has no value
    keepDescription(read, properties);
    keepOwnAttributes(read, session, properties);
}

ElementCreatorId addFurtherPlace(const IFCAnyHandle& place, ImportSession& session,
                                 const ProductImportOptions& around) {
    // Whatever isn't a site is treated as a building from here on, including the attribute that
    // its address is read from.
    const bool isSite = place.isType(IFCEntityType::IfcSite),
               isInBuilding = around.container.isType(IFCEntityType::IfcBuilding);
    auto creator = std::make_unique<PlaceElementCreator>(session.getGlobalId(place));
    creator->setName(place.getString("Name"));
    if (const IFCAnyHandle address = place.get(isSite ? "SiteAddress" : "BuildingAddress"); address.hasValue())
        creator->setAddress(readPostalAddress(address));
    // Refers to a member of the creator, so the properties are completed before the creator is
    // moved into the set.
    IFCPropertyMap& properties = creator->getProperties();
    readPropertiesOfPlace(place, session, properties);
    if (isSite) keepPosition(place, properties);
    properties.setText(IFCKept::ExportAs, isSite ? "IfcSite" : "IfcBuilding");
    // With a parent creator the link made below shows where the place belongs; without one, this
    // property is what records the building.
    if (isInBuilding && around.place == invalidCreatorId)
        properties.setText(IFCKept::Container, "IfcBuilding");    // the project's own building
    const ElementCreatorId group = session.getElemCreatorSet().addCreator(newCreatorId, std::move(creator));
    addToPlace(around.place, group, session);
    return group;
}

// Does nothing if the id doesn't lead to a PlaceElementCreator, so callers can pass the
// surrounding place without checking it first.
void addToPlace(ElementCreatorId place, ElementCreatorId part, ImportSession& session) {
    if (auto* const group = session.getElemCreatorSet().getCreatorAs<PlaceElementCreator>(place)) group->addPart(part);
}
