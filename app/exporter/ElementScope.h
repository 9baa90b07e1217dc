// What the writers of all kinds of elements need while they write one: its transaction, its place, and what became of it.
#pragma once

#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "app/exporter/ElementWriter.h"
#include "host/elements/shells/VWall.h"

// Walls are written from what they were made of. The solid of one with hundreds of windows takes seconds, and nobody looks at it.
inline const GRep* getGraphicsToWrite(const Element& element) {
    return dynamic_cast<const VWall*>(&element) ? nullptr : element.getGRep();
}

// Arcs and ellipses go out as they run counterclockwise.
inline bool isWrittenBackwards(const VWall& wall) {
    const auto* const conic = dynamic_cast<const GConic*>(wall.getCurve());
    return conic && conic->getNorm().z < 0;
}

// Along the line as it is written, from where the body begins: files count the layers of a wall across its x axis.
inline Trf getWallFrame(const VWall& wall) {
    const bool isBackwards = isWrittenBackwards(wall);
    const CurvePoint start = wall.getTrimmedCurve()->evaluate(isBackwards, true);
    double bottom = 0, top = 0;
    wall.getZSpan(bottom, top);
    Trf frame;
    frame.origin = {start.point.x, start.point.y, bottom};
    frame.x = isBackwards ? -start.tangent : start.tangent;
    frame.y = vecCross(frame.z, frame.x);
    return frame;
}

inline Plane getGround(const VWall& wall, double height) {
    const Trf frame = getWallFrame(wall);
    return Plane(frame.x, frame.y, frame.z, {frame.origin.x, frame.origin.y, height});
}

// What lasts as long as the writing of one element.
struct ElementWriter::Scope {
    // What shows a shared shape is placed where that goes.
    Scope(ExporterIFC& session, const Element& element, const Trf* symbolTrf = nullptr)
        : transaction(session.getFileOwner()), session(session), wrapper(IFCAPIProductWrapper::create(&session, true)) {
        session.pushExportState(&element, getGraphicsToWrite(element));
        if (const auto* const wall = dynamic_cast<const VWall*>(&element)) placeWall(*wall, wall->getAssocLevelId());
        else setter = IFCAPIPlacementSetter::create(&session, &element, symbolTrf, nullptr, symbolTrf ? element.getAssocLevelId() : ElementId());
    }
    ~Scope() {
        setter.reset();
        session.popExportState();
    }

    void place(const Element& element, const Trf* symbolTrf, ElementId level) {
        setter.reset();
        setter = IFCAPIPlacementSetter::create(&session, &element, symbolTrf, nullptr, level);
    }

    void placeWall(const VWall& wall, ElementId level) {
        setter.reset();    // its frame ends before another begins
        const Trf frame = getWallFrame(wall);
        setter = IFCAPIPlacementSetter::create(&session, &wall, nullptr, &frame, level);
    }

    IFCTransaction transaction;
    ExporterIFC& session;
    OwnerReturn<IFCAPIProductWrapper> wrapper;
    OwnerReturn<IFCAPIPlacementSetter> setter;
    IFCTypeInfo shapes;    // that others have, too
};
