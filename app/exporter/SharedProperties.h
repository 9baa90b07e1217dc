#pragma once

class IFCFileOwner;

// One property, set and relation for all objects that say the same. Elements are written one by one, each with sets of its own,
// and most of a building says the same.
void shareEqualProperties(const IFCFileOwner& file);
// A type of a file may have come in as several, of different sizes. Its set of a name says what holds for all.
void keepCommonSetsOfTypes(const IFCFileOwner& file);
