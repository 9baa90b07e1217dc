// Numbers that are written for people and other programs.
#pragma once

// There and back again, 15 degrees are 14.99999999999994. What is computed of many numbers has fewer digits that count.
double withoutNoise(double value, int digits = 12);
