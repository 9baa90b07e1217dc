// Whether something can be carried along a path.
#pragma once

#include "KIVDataRecords.h"

// A swept blend goes from one loop to another: neither may have holes.
enum class ProfileUse { Sweep, SweptBlend };

// Closed loops in planes along xy, or the profile of a family.
bool validateForAPI(const ADocument& document, const IFCProfileCreateData& profile, ProfileUse use);
