// The scale for drawings that have none.
#pragma once

// Texts and most patterns have a size on paper, but files contain their size in the model. Without a scale, 1:100 is
// assumed.
inline constexpr double kDefaultScaleDenominator = 100;
