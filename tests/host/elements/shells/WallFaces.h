// Functions that find faces of a wall.
#pragma once

#include "host/elements/shells/VWall.h"

// 0 is the left side, 1 the right one.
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
