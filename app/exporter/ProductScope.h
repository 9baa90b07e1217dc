// The state while one element is written: its transaction, placement and products.
#pragma once

#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "IFCTransaction.h"
#include "IFCTypeInfo.h"

class VWall;

struct ProductScope {
    // `symbolTrf` places an element that shows a shared shape.
    ProductScope(ExporterIFC& session, const Element& element, const Trf* symbolTrf = nullptr);
    ~ProductScope();

    void place(const Element& element, const IFCPlacementOptions& options);
    void placeWall(const VWall& wall, ElementId level);

    IFCTransaction transaction;
    ExporterIFC& session;
    OwnerReturn<IFCAPIProductWrapper> wrapper;
    OwnerReturn<IFCAPIPlacementSetter> setter;
    IFCTypeInfo shapes;    // shared with other elements
};
