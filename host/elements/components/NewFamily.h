// Creates families with the reference elements of their category.
#pragma once

#include "host/elements/components/Family.h"

class VWall;

// Creates a family with one symbol, and a level at height 0. The level has a plan, whose sketch plane is among the
// family's contents. The family's getDummyRefIds are
//
//   columns:           the level at the base and the one at the top
//   doors and windows: the level, and a wall along the x axis with its middle at the origin
//   others:            the level
Family& createEmptyFamilyOfCategoryInDocument(ADocument& document, ElementId category, const AString& name);

// Returns the wall that a door or window is drawn in, or null if the family has none.
VWall* findHostWallInFamily(const Family& family);
