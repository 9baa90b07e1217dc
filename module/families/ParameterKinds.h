// Creates parameters from callers' definitions.
#pragma once

#include "KIVDataRecords.h"
#include "host/elements/components/Family.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition);

// The initial value of a parameter, or nothing if its type has no values.
std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition);

// Returns -1 if the type has no values.
ElementId createFamilyParameter(Family& family, const ZUDParameterDefinition& definition);
