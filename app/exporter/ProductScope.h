// What lasts as long as the writing of one element: its transaction, its place, and what became of it.
#pragma once

#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "IFCTypeInfo.h"

class VWall;

struct ProductScope {
    // What shows a shared shape is placed where that goes.
    ProductScope(ExporterIFC& session, const Element& element, const Trf* symbolTrf = nullptr);
    ~ProductScope();

    void place(const Element& element, const IFCPlacementOptions& options);
    void placeWall(const VWall& wall, ElementId level);

    IFCTransaction transaction;
    ExporterIFC& session;
    OwnerReturn<IFCAPIProductWrapper> wrapper;
    OwnerReturn<IFCAPIPlacementSetter> setter;
    IFCTypeInfo shapes;    // that others have, too
};
