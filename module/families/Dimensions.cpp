#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

Err KIVDataAPI::createNewLinearDimension(ADocument*, ElementId, const XYZ&, const XYZ&, const XYZ&, ElementId, const Arr<GeomRef>&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewAngularDimension(ADocument*, ElementId, ElementId, const GArc&, const GeomRef&, const GeomRef&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewArcLengthDimension(ADocument*, ElementId, ElementId, const GArc&, const GeomRef&, const GeomRef&, const GeomRef&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewRadialDimension(ADocument*, ElementId, ElementId, const XYZ&, const GeomRef&, const XYZ&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewAlignment(ADocument*, ElementId, const GeomRef&, const GeomRef&, ElementId*) { return notBuilt(); }
