#include "host/elements/spaces/SpaceIndex.h"

#include "host/document/display/GGroup.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/spaces/RoomElem.h"

SpaceIndex::~SpaceIndex() = default;

SpaceIndex& SpaceIndex::getFor(const ADocument& document) {
    // Nobody sees a difference in a document that remembers what it was asked.
    auto& keeper = const_cast<ADocument&>(document);
    if (!AppInfo::getAppInfoFW(keeper, kInfoType)) AppInfo::addAppInfo(keeper, kInfoType, std::make_unique<SpaceIndex>(document));
    return static_cast<SpaceIndex&>(*AppInfo::getAppInfoFW(keeper, kInfoType));
}

const std::vector<SpaceIndex::PlacedWall>& SpaceIndex::getWalls() {
    if (std::exchange(wallsMoment_, document_.getMoment()) == document_.getMoment()) return walls_;
    walls_.clear();
    for (const VWall* wall : document_.getElements<VWall>()) {
        Outline line = wall->getCurve_()->getBBox();
        wall->getZSpan(line.min.z, line.max.z);
        walls_.push_back({wall, line});
    }
    return walls_;
}

const std::vector<SpaceIndex::PlacedRoom>& SpaceIndex::getRooms() {
    if (std::exchange(roomsMoment_, document_.getMoment()) == document_.getMoment()) return rooms_;
    rooms_.clear();
    for (const RoomElem* room : document_.getElements<RoomElem>()) {
        Outline space;
        if (!room->isArea() && room->getGeometry() && room->getGeometry()->computeBBoxes(space) == 0) rooms_.push_back({room, space});
    }
    return rooms_;
}
