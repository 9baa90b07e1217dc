#include "module/export/products/DrawnHoles.h"

#include "module/export/products/Elevations.h"
#include "module/export/products/Slabs.h"

std::vector<WrittenCut> readDrawnHoles(const HostObj& host) {
    std::vector<CurveLoop> loops;
    HostCut way;
    ElevationParts elevation;
    SlabExtrusion slab;
    if (const auto* wall = dynamic_cast<const VWall*>(&host)) {
        if (readElevation(*wall, elevation)) return {};    // then it isn't written as an extrusion, and its body has them
        loops = std::move(elevation.holes);
        way.direction = wall->getElevationPlane().getNorm();
    } else if (getSlabExtrusionData(host, slab) == 0) {
        for (std::vector<CurveLoop>& part : slab.parts) loops.insert(loops.end(), std::make_move_iterator(part.begin() + 1), std::make_move_iterator(part.end()));
        way = {.direction = slab.direction, .isThrough = false, .depth = slab.length};
    }
    std::vector<WrittenCut> drawn;
    const auto add = [&](CurveLoop& loop, bool endsHost) {
        drawn.push_back({.endsHost = endsHost, .hole = way});
        drawn.back().hole.loop = std::move(loop);
    };
    for (CurveLoop& loop : loops) add(loop, false);
    for (CurveLoop& loop : elevation.notches) add(loop, true);
    return drawn;
}
