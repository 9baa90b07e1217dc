// New parameters from the definitions that callers give.
#pragma once

#include "KIVDataRecords.h"
#include "host/elements/components/Family.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition);

// What a parameter holds until somebody sets it. Nothing for a kind that holds no values.
std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition);

// -1 for a kind that holds no values.
ElementId createFamilyParameter(Family& family, const ZUDParameterDefinition& definition);
