// A component that was written as one extrusion. Its base lies at height 0.
//
//   const auto column = ExporterIFCUtils::exportFamilyInstanceAsExtrusion(session, &instance, false, nullptr, &measures);
//   Trf place = Trf::concatTrf(instance.getTrf(), Trf::translation(column.extraOffset));
//
// With a placement of its own it is written where it stands in the document, and `extraOffset` alone places it.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCExtrusionData.h"
#include "host/base/ElementId.h"

struct IFCFamilyInstanceExtrusionExportResults {
    IFCAnyHandle extrusion;    // its "Body"; without value for what is no such extrusion
    ElementId materialId;
    XYZ extraOffset;                          // feet
    Arr<IFCExtrusionData> cutPairOpenings;    // what other bodies cut out of it: nothing, in this host

    const IFCAnyHandle& getExtrusionHandle() const { return extrusion; }
    ElementId getMaterialId() const { return materialId; }
    const XYZ& getExtraOffset() const { return extraOffset; }
    ArrReturn<IFCExtrusionData> getCutPairOpenings() const { return cutPairOpenings; }
    IFCFamilyInstanceExtrusionExportResults* __cloneForAPIOnly() const {
        return new IFCFamilyInstanceExtrusionExportResults(*this);
    }
};
