#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

Err KIVDataAPI::createBRepFamily(const ZUDFamilyCreationParameters&, ZUDFamilyOutput&) { return notBuilt(); }
Err KIVDataAPI::createOpening(ADocument*, ElementId, ElementId, const CurveLoop&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewModelText(ADocument*, double, const AString&, ElementId, const XYZ&, ElementId, int, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createSymbolicCurve(ADocument*, const GCurve&, ElementId, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createNewControl(ADocument*, ElementId, ControlIconType, const XYZ&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::createSubcategory(ADocument*, ElementId, const AString&, ElementId*) { return notBuilt(); }
