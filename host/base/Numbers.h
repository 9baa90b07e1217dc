// Numbers that are written for people and other programs.
#pragma once

// There and back again, 15 degrees are 14.99999999999994. What is computed of many numbers has fewer digits that count.
double withoutNoise(double value, int digits = 12);

// The same, but quickly, for a file has millions of them: 2.26 for 2.2599999999999993. To so many decimals, and
// fourteen digits in all.
double roundTo(int decimals, double value);

// Of lengths and angles.
inline double roundMeasure(double value) { return roundTo(9, value); }
