// Subtracts openings from the body of a product, all at once: the more holes a solid has, the slower the next cut.
//
//   std::vector<OpeningCut> cuts{{opening, &hole, storedIndex}, …};
//   cutBody(body, cuts, session);
//   for (const OpeningCut& cut : cuts)
//       if (cut.hasFailed) warn(cut.entity);
#pragma once

#include <span>

#include "module/import/shapes/ProductShape.h"

struct OpeningCut {
    IFCAnyHandle entity;
    const ProductShape* shape;
    // The index of this opening among those that are stored with the body. -1 if it is cut permanently, for example
    // because it belongs to an assembly, and no door or window fills it.
    int storedIndex;
    bool hasFailed = false;
    // True if the opening removes nothing, because the body has a gap there or is elsewhere. Only set for stored
    // openings in bodies without extruded solids.
    bool hasNoEffect = false;
};

// Subtracts the openings, and sets hasFailed and hasNoEffect.
void cutBody(ProductShape& body, std::span<OpeningCut> cuts, ImportSession& session);
