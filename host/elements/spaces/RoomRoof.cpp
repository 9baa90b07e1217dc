#include "host/elements/spaces/RoomRoof.h"

#include <algorithm>

#include "host/geometry/solids/Solids.h"

static bool isBelow(const Geometry& solid, const Plane& roof) {
    return std::ranges::all_of(solid.points(),
                               [&](const XYZ& point) { return roof.signedDistance(point) <= kVertexTolerance; });
}

void cutByRoof(Geometry& space, const Geometry& bodyInFile) {
    constexpr double kHorizontal = 0.9999, kVertical = 0.1;    // z of the normals; steeper faces are walls
    for (const Face& face : bodyInFile.faces()) {
        const XYZ normal = face.getOutwardNormal();
        if (!face.isPlanar() || normal.z > kHorizontal || normal.z < kVertical) continue;
        const Plane roof(normal, face.getPlane().getOrigin());
        // A room that can't be cut keeps its height.
        if (isBelow(bodyInFile, roof) && !isBelow(space, roof)) (void)clipByPlane(space, roof);
    }
}
