// Creates parameters from the definitions that callers of KIVDataAPI pass.
#pragma once

#include "KIVDataRecords.h"
#include "host/elements/components/Family.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition);

// Returns the initial value of a parameter, or nothing if its type has no values.
std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition);

// Creates the parameter, or returns -1 if its type has no values.
ElementId createFamilyParameter(Family& family, const ZUDParameterDefinition& definition);
