// New parameters from the definitions that callers give.
#pragma once

#include "KIVDataRecords.h"
#include "host/elements/components/Family.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition);

// What a parameter holds until somebody sets it. Nothing for a kind that holds no values.
std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition);

// -1 for a kind that holds no values.
ElementId createFamilyParameter(Family& family, const ZUDParameterDefinition& definition);

// The users' own parameter of that name and kind, which elements of the category have from now on, or their types. -1 for a kind
// that holds no values.
ElementId getOrCreateProjectParameter(ADocument& document, const ParamDef& definition, ElementId category, bool forTypes);
