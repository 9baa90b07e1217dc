#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

Err KIVDataAPI::addConnectorElemToFamily(ADocument*, const ZUDConnectorElemParams&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::linkConnectors(ADocument*, ElementId, ElementId) { return notBuilt(); }
