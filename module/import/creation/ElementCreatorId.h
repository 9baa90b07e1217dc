// How the creators of an import refer to each other.
#pragma once

// The number of the entity in the file, or one of these. Synthetic ones count down from -1000.
using ElementCreatorId = int;
inline constexpr ElementCreatorId invalidCreatorId = -1;
inline constexpr ElementCreatorId defaultLevelCreatorId = -2;
inline constexpr ElementCreatorId newCreatorId = -3;    // asks addCreator for a synthetic one
