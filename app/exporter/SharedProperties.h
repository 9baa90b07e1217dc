#pragma once

class EDMSelect;
class IFCFileOwner;

// Returns true for values that are measured on one object, such as lengths and areas. Equal ones aren't merged: a user
// who corrects the slope of one beam doesn't want to change all others with the same slope.
bool isMeasured(const EDMSelect& value);

// Merges most of the equal properties and property sets in the file. Elements are written one by one, and often have
// the same properties. Measured values stay separate.
void shareEqualProperties(const IFCFileOwner& file);
