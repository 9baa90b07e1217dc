#include "app/exporter/ProductScope.h"

#include "app/exporter/Walls.h"

ProductScope::ProductScope(ExporterIFC& session, const Element& element, const Trf* symbolTrf)
    : transaction(session.getFileOwner()), session(session), wrapper(IFCAPIProductWrapper::create(&session, true)) {
    // Walls are written from what they were made of. The solid of one with hundreds of windows takes seconds, and nobody looks at it.
    const auto* const wall = dynamic_cast<const VWall*>(&element);
    session.pushExportState(&element, wall ? nullptr : element.getGRep());
    if (wall) placeWall(*wall, wall->getAssocLevelId());
    else place(element, symbolTrf, symbolTrf ? element.getAssocLevelId() : ElementId());
}

ProductScope::~ProductScope() {
    setter.reset();
    session.popExportState();
}

void ProductScope::place(const Element& element, const Trf* symbolTrf, ElementId level) {
    setter.reset();    // its frame ends before another begins
    setter = IFCAPIPlacementSetter::create(&session, &element, symbolTrf, nullptr, level);
}

void ProductScope::placeWall(const VWall& wall, ElementId level) {
    setter.reset();
    const Trf frame = getWallFrame(wall);
    setter = IFCAPIPlacementSetter::create(&session, &wall, nullptr, &frame, level);
}
