// Checks whether a profile can be swept along a path.
#pragma once

#include "KIVDataRecords.h"

// The profiles of a swept blend are single loops without holes.
enum class ProfileUse { Sweep, SweptBlend };

// Accepts closed loops parallel to the xy plane, or a family's profile.
bool validateForAPI(const ADocument& document, const IFCProfileCreateData& profile, ProfileUse use);
