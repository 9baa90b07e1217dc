#include "IFCExportBodyParams.h"
#include "IFCKeptParameters.h"
#include "IFCMeasureValue.h"
#include "app/exporter/ElementParameters.h"
#include "app/exporter/ProductWriters.h"
#include "host/base/Resources.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/spaces/RoomElem.h"

// Replaces the measures of the body by the room's own. They may differ under a roof, or if the body is written as a
// horizontal extrusion.
static void setRoomMeasures(const RoomElem& room, double fileUnitsPerFoot, IFCExportBodyParams& measures) {
    const auto getValue = [&](ElementId parameter) {
        return room.getParameterValue(parameter).value_or(ParameterValue(0.)).asDouble();
    };
    measures.setScaledHeight(room.getHeight() * fileUnitsPerFoot);
    measures.setScaledArea(getValue(HOST_AREA_COMPUTED) * fileUnitsPerFoot * fileUnitsPerFoot);
    measures.setScaledOuterPerimeter(getValue(ROOM_PERIMETER) * fileUnitsPerFoot);
}

// Returns true for gross areas. They are marked in the file, or the next import would take them for rooms around all
// others.
static bool isGrossArea(const RoomElem& room) {
    const auto* const areaType =
        room.isArea() ? room.getDocument()->getElementAs<AreaTypeElem>(room.getAreaSpaceElemId()) : nullptr;
    return areaType && areaType->getAreaTypeCode() == 0;
}

IFCAnyHandle writeRoom(Output& output, const Element& element, const ElementClass&, ProductScope& scope) {
    const auto& room = dynamic_cast<const RoomElem&>(element);
    ExporterIFC& session = output.session;
    IFCFileOwner& file = session.getFileOwner();
    IFCExportBodyParams measures(scope.setter->getPlacement());
    const IFCAnyHandle shape = createShape(session, room, room.getGRep(), measures);
    setRoomMeasures(room, session.getLinearScale(), measures);
    ProductAttributes attributes = getAttributes(room);
    if (isGrossArea(room)) attributes.objectType = IFCLabel(IFCKept::GrossFloorArea);
    const IFCLabel number = IFCLabel::unlessEmpty(getText(room, ROOM_NUMBER));
    const IFCAnyHandle space = file.createSpace(
        attributes.globalId, session.getOwnerHistoryHndForAPI(), number, attributes.description, attributes.objectType,
        measures.getLocalPlacement(), shape, {}, IFCElementComposition::Element, false, {});
    writeOwnAttributes(space, room, session.getLinearScale());
    // An import gives the name IDS_ROOM to rooms without a LongName in their file.
    const bool isNameMadeUp = attributes.name.getString() == AString::loadString(IDS_ROOM) && isImported(room);
    if (!isNameMadeUp) space.set("LongName", attributes.name);
    session.registerSpatialElementHandle(room.getId(), space);
    // Calls the function of the base class, because that of IFCAPIProductWrapper refuses rooms without a storey.
    scope.wrapper->IFCProductWrapper::addProduct(space, scope.setter->getLevelInfo(), &measures, true);
    return space;
}
