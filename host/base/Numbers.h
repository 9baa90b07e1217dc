// Numbers that are written for people and other programs.
#pragma once

// There and back again, 15 degrees are 14.99999999999994. What is computed of many numbers has fewer digits that count.
double withoutNoise(double value, int digits = 12);

// The same for lengths, coordinates and angles, of which a file has millions: 2.26 for 2.2599999999999993. To a billionth of their unit,
// which is a nanometre at most, and to fourteen digits.
double roundMeasure(double value);

// To fourteen decimals, for what has a length of 1.
double roundDirection(double component);
