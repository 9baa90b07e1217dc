#include "module/common/PlacementSetter.h"

#include "host/base/Diagnostics.h"
#include "host/document/model/Phases.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/spaces/RoomElem.h"
#include "module/common/ElementStoreys.h"
#include "module/common/GeometricEntities.h"
#include "module/common/LocalPlacements.h"
#include "module/common/NamedAttributes.h"

// Axes as a placement in a file can have them: at right angles, of length 1, right-handed.
static Err straighten(Trf& frame) {
    if (vecUnit(frame.z)) return 1;
    frame.x -= frame.z * vecDot(frame.x, frame.z);
    if (vecUnit(frame.x)) return 1;
    frame.y = vecCross(frame.z, frame.x);
    return 0;
}

IFCPlacementSetter::IFCPlacementSetter(ExporterIFC& session, const Element& element, IFCAnyHandle& placement,
                                       const IFCPlacementOptions& options)
    : session_(session) {
    if (options.symbolTrf && options.frame) dbgWarn("Can handle one trf, not both.");
    ElementId own;
    if (options.frame || !options.level.isValid()) {
        const bool isPlaced = options.symbolTrf || options.frame;
        own = findStoreyOfElement(session, element, isPlaced ? StoreySearch::ByHeight : StoreySearch::ByLevel);
    }
    levelId_ = options.level.isValid() ? findStoreyOfLevel(session, options.level) : own;
    levelInfo_ = session.getBuildingStoreyForWrite(levelId_);
    const IFCLevelInfo& storey = session.getBuildingStorey(levelId_);    // an empty one without a level
    offset_ = storey.elevation;
    if (options.frame && !options.symbolTrf) baseOffset_ = session.getBuildingStorey(own).elevation;

    const Trf onStorey = Trf::translation({0, 0, -offset_});
    Trf frame, toFrame;
    if (const Trf* const given = options.symbolTrf ? options.symbolTrf : options.frame) {
        frame = Trf::concatTrf(onStorey, *given);
        if (straighten(frame)) {
            dbgWarn("IFC: Element %d has a placement without axes.", element.getId().asInt());
            frame = {};
        }
        toFrame = frame;
        if (options.symbolTrf) toFrame.origin = {};
        static_cast<void>(toFrame.invert());    // straight axes always can be
    }
    IFCFileOwner& file = session.getFileOwner();
    frame.origin *= session.getLinearScale();
    placement = file.createLocalPlacement(storey.placement, file.createAxis2Placement3D(frame));
    session.getExportInfo()->pushTransform(Trf::concatTrf(toFrame, onStorey));
}

IFCPlacementSetter::~IFCPlacementSetter() { session_.getExportInfo()->popTransform(); }

IFCLevelInfo* IFCPlacementSetter::getOffsetLevelInfoAndHnd(double offset, double scale, IFCAnyHandle& storeyPlacement,
                                                           double& offsetFromStorey) const {
    const double height = offset_ + offset;
    IFCLevelInfo* const storey = session_.getBuildingStoreyForWrite(findStoreyAtHeight(session_, height));
    if (!storey) return nullptr;
    storeyPlacement = storey->placement;
    offsetFromStorey = (height - storey->elevation) * scale;
    return storey;
}

// The room of the first phase in which the component is there and stands in one.
static ElementId findRoomOf(const FamilyInstance& instance, const AllProjectPhases& phases) {
    for (const ElementId phase : phases.getPhases()) {
        using Status = ElementOnPhaseStatus;
        const Status status = phases.getElementOnPhaseStatus(instance.getCreatedPhaseId(), instance.getDemolishedPhaseId(), phase);
        if (status == Status::Past || status == Status::Demolished || status == Status::Future) continue;
        const ElementId room = findRoomAt(*instance.getDocument(), instance.getInstanceOrigin(), phase);
        if (room.isValid()) return room;
    }
    return {};
}

ElementId IFCPlacementSetter::updateRoomRelativeCoordinates(const Element& element, IFCAnyHandle& placement) const {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    if (!instance) return {};
    const AllProjectPhases* const phases = session_.getAllProjectPhases();
    if (!phases) {
        dbgWarn("Can't find project phases -- serious problem with this file.");
        return {};
    }
    const ElementId room = findRoomOf(*instance, *phases);
    const IFCAnyHandle space = session_.getRoomHnd(room);
    if (!space.hasValue()) return {};
    const IFCAnyHandle roomPlacement = getObjectPlacement(space);
    Trf inRoom;
    if (relatePlacements(placement, roomPlacement, inRoom)) return {};
    IFCFileOwner& file = session_.getFileOwner();
    placement = file.createLocalPlacement(roomPlacement, file.createAxis2Placement3D(inRoom));
    return room;
}
