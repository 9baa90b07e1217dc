#pragma once

class IFCFileOwner;

// One property, set and relation for all objects that say the same. Elements are written one by one, each with sets of its own,
// and most of a building says the same.
void shareEqualProperties(const IFCFileOwner& file);
