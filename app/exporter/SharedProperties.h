#pragma once

class EDMSelect;
class IFCFileOwner;

// Lengths, angles, areas and volumes belong to the object that they were measured of: whoever corrects the slope of a
// beam means that beam alone, however many others are as steep.
bool isMeasured(const EDMSelect& value);

// One property, set and relation for all objects that say the same, but for what was measured. Elements are written one
// by one, each with sets of its own, and most of a building says the same.
void shareEqualProperties(const IFCFileOwner& file);
