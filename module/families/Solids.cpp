#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

Err KIVDataAPI::createExtrusion(ADocument*, ElementId, bool, const Arr<CurveLoop>&, double, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createBlend(ADocument*, ElementId, bool, const CurveLoop&, const CurveLoop&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createRevolve(ADocument*, ElementId, bool, const Arr<CurveLoop>&, const GLine&, const ZUDRevolveEndParams&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createSweep(ADocument*, ElementId, bool, const ZUDProfileCreateData&, const CurveLoop&, const ZUDSegmentedSweepParameters*, ElementId*, int, PositionAlongCurve) { return notBuilt(); }
Err KIVDataAPI::createSweep(ADocument*, bool, const ZUDProfileCreateData&, const Arr<GeomRef>&, const ZUDSegmentedSweepParameters*, ElementId*, int, PositionAlongCurve) { return notBuilt(); }
Err KIVDataAPI::createSweptBlend(ADocument*, ElementId, bool, const ZUDProfileCreateData&, const ZUDProfileCreateData&, const GCurve&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createSweptBlend(ADocument*, bool, const ZUDProfileCreateData&, const ZUDProfileCreateData&, const GeomRef&, ElementId*) { return notBuilt(); }
