// A building to which tests can add floors, roofs and ceilings.
#pragma once

#include "host/elements/shells/Slabs.h"
#include "tests/SimpleGeometry.h"
#include "tests/host/elements/shells/Building.h"

struct SlabBuilding : Building {
    FloorAttributes& floorType = document.add(std::make_unique<FloorAttributes>(0.5));
    RoofAttributes& roofType = document.add(std::make_unique<RoofAttributes>(0.5));
    CeilingAttributes& ceilingType = document.add(std::make_unique<CeilingAttributes>(0.5));

    template <class Kind>
    Kind& add(const HostObjAttr& type, std::vector<CurveLoop> loops) {
        Sketch* sketch = createSketchForCurveLoops(document, loops);
        Kind& slab = document.add(std::make_unique<Kind>(type.getId(), sketch->getId(), level.getId()));
        sketch->setUserId(slab.getId());
        return slab;
    }
    void addSlopeArrow(const Slab& slab, const XYZ& tail, const XYZ& head, double tailHeight, double headHeight) {
        auto* sketch = document.getElementAs<Sketch>(slab.getSketchId());
        CurveElem* arrow = addGCurveToSketchAsCurveElem(GLine(tail, head), *sketch);
        arrow->setUserData(std::make_unique<SlopeCurveData>(tailHeight, headHeight));
    }
};
