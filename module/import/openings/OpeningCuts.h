// Takes openings out of the body of a product, all at once: the more holes a solid has, the longer the next one takes.
//
//   std::vector<OpeningCut> cuts{{opening, &hole, number}, …};
//   cutBody(body, cuts, session);
//   for (const OpeningCut& cut : cuts)
//       if (cut.hasFailed) warn(cut.entity);
#pragma once

#include <span>

#include "module/import/shapes/ProductShape.h"

struct OpeningCut {
    IFCAnyHandle entity;
    const ProductShape* shape;
    // Among the openings that the body keeps, or -1 for one of a whole around it that stays cut whatever happens.
    int number;
    bool hasFailed = false;
    bool isIdle = false;    // a body of faces was open there already, or is elsewhere
};

void cutBody(ProductShape& body, std::span<OpeningCut> cuts, ImportSession& session);
