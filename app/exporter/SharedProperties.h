#pragma once

class EDMSelect;
class IFCFileOwner;

// Returns true for values that are measured on one object, such as lengths and areas: a user who corrects the slope of
// a beam doesn't want to change all others with the same slope.
bool isMeasured(const EDMSelect& value);

// Merges equal properties and sets of different objects, except measured values. Elements are written one by one, and
// most have the same properties as others.
void shareEqualProperties(const IFCFileOwner& file);
