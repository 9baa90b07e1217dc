#include "KIVDataAPI.h"
#include "module/families/NotBuilt.h"

bool KIVDataAPI::isDuplicatedParameterName(const AString&, const ADocument*, const Family*) { (void)notBuilt(); }
Err KIVDataAPI::addParameter(ADocument*, const ZUDParameterDefinition&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::replaceParameter(ADocument*, ElementId, const ZUDParameterDefinition&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::replaceParameter(ADocument*, ElementId, const Guid&, const ParamStorage*, const ZUDExternalParameterDefinition&, ElementId*) { return notBuilt(); }
Err KIVDataAPI::addExternalParameter(ADocument*, const Guid&, const ParamStorage*, const ZUDExternalParameterDefinition&, ElementId*, bool) { return notBuilt(); }
Err KIVDataAPI::addExternallyBoundParameterToFamily(ADocument*, const ZUDParameterDefinition&, const ParamStorage&, ElementId, ElementId, ElementId*) { return notBuilt(); }
Err KIVDataAPI::demoAddParameterToFamily(ADocument*, ElementId, const ZUDParameterDefinition&, ElementId*) { return notBuilt(); }
ElementId KIVDataAPI::findElectricalLoadClassificationId(ADocument*, const AString&) { (void)notBuilt(); }
