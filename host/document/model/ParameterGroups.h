// The headings under which users see parameters.
#pragma once

#include "host/base/ElementId.h"

// X(constant, id, name)
#define BUILT_IN_PARAMETER_GROUPS(X)                    \
    X(PG_CONSTRAINTS, -5000001, "Constraints")          \
    X(PG_GEOMETRY, -5000002, "Dimensions")              \
    X(PG_GRAPHICS, -5000003, "Graphics")                \
    X(PG_IDENTITY_DATA, -5000004, "Identity Data")      \
    X(PG_IFC, -5000005, "IFC Parameters")               \
    X(PG_MATERIALS, -5000006, "Materials and Finishes") \
    X(PG_STRUCTURAL, -5000007, "Structural")            \
    X(PG_TEXT, -5000008, "Text")

// Turns each row into an ElementId constant; the variadic part takes the name, which isn't needed
// here. Parameters.cpp expands the same list for its table of names, so a new row reaches both.
#define X(constant, id, ...) inline constexpr ElementId constant{id};
BUILT_IN_PARAMETER_GROUPS(X)
#undef X
