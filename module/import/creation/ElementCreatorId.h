#pragma once

// The number of the entity in the file, a synthetic id counting down from -1000, or one of the constants below.
using ElementCreatorId = int;
inline constexpr ElementCreatorId invalidCreatorId = -1;
inline constexpr ElementCreatorId defaultLevelCreatorId = -2;
inline constexpr ElementCreatorId newCreatorId = -3;    // makes addCreator choose a synthetic id
