// Functions that find faces of a wall.
#pragma once

#include "host/elements/shells/VWall.h"

// Returns a face on the left side of the wall for 0, and on the right side for 1. Returns null if there is none.
inline const Face* getSideFace(const VWall& wall, int side) {
    for (const Face* face : wall.getOwnFaces())
        if (face->getHist().kind == (side == 0 ? FaceHist::Start : FaceHist::End)) return face;
    return nullptr;
}

inline std::vector<const Face*> getHorizontalFaces(const VWall& wall, bool top) {
    std::vector<const Face*> faces;
    (void)wall.getTopOrBottomFaces(top, faces);    // an empty list is a valid result
    return faces;
}
