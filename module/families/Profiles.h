// Checks whether a profile can be swept along a path.
#pragma once

#include "KIVDataRecords.h"

// The profiles of a swept blend are single loops without holes.
enum class ProfileUse { Sweep, SweptBlend };

// Returns whether the profile suits this use. Its loops must be closed and parallel to the xy plane. They are given
// directly, or by a family's symbol.
bool validateForAPI(const ADocument& document, const IFCProfileCreateData& profile, ProfileUse use);
