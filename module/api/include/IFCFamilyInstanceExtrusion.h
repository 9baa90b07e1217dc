// A component written as a single extrusion, whose base is at height 0.
//
//   const auto column = ExporterIFCUtils::exportFamilyInstanceAsExtrusion(session, &instance, false, nullptr, &measures);
//   Trf place = Trf::concatTrf(instance.getTrf(), Trf::translation(column.extraOffset));
//
// With a profile `inDocumentCoordinates`, the placement is `extraOffset` alone.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCExtrusionData.h"
#include "host/base/ElementId.h"

struct IFCFamilyInstanceExtrusionExportResults {
    IFCAnyHandle extrusion;    // the "Body" representation; no value unless the component is one vertical extrusion
    ElementId materialId;
    XYZ extraOffset;                          // feet
    Arr<IFCExtrusionData> cutPairOpenings;    // cut by other bodies: always empty in this host

    const IFCAnyHandle& getExtrusionHandle() const { return extrusion; }
    ElementId getMaterialId() const { return materialId; }
    const XYZ& getExtraOffset() const { return extraOffset; }
    ArrReturn<IFCExtrusionData> getCutPairOpenings() const { return cutPairOpenings; }
    IFCFamilyInstanceExtrusionExportResults* __cloneForAPIOnly() const {
        return new IFCFamilyInstanceExtrusionExportResults(*this);
    }
};
