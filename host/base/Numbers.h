// Rounding of numbers for users and files.
#pragma once

// Rounds to about this many significant digits, to remove rounding errors: 15 degrees, converted to radians and back,
// are 14.999999999999998. Use fewer digits for the results of long calculations. Very large and very small values are
// returned unchanged.
double roundToDigits(double value, int digits = 12);

// Rounds to this many decimals, or to fewer if the number would have more than fourteen digits: 2.2599999999999993
// becomes 2.26. Fast, because files have millions of numbers.
double roundToDecimals(int decimals, double value);

// Rounds a length or an angle to at most nine decimals.
inline double roundMeasure(double value) { return roundToDecimals(9, value); }
