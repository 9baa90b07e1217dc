// Rounding of numbers for users and files.
#pragma once

// Removes rounding errors: 15 degrees, converted to radians and back, are 14.99999999999994. Results of long
// calculations have fewer significant `digits`.
double roundToDigits(double value, int digits = 12);

// Rounds to this many decimals, and to fourteen digits in total: 2.2599999999999993 becomes 2.26. Fast, because files
// have millions of numbers.
double roundTo(int decimals, double value);

// Rounds a length or an angle.
inline double roundMeasure(double value) { return roundTo(9, value); }
