#include "app/exporter/StoreyPieces.h"

#include <algorithm>
#include <map>

std::vector<StoreyPiece> findStoreyPieces(ExporterIFC& session, const std::set<ElementId>& ownLevels, double bottom, double top) {
    std::map<double, ElementId> floors;
    for (const auto& [level, storey] : session.getBuildingStoreysForAPI())
        if (const auto [floor, isNew] = floors.emplace(storey->elevation, level); !isNew && ownLevels.contains(level)) floor->second = level;
    std::vector<StoreyPiece> pieces;
    for (auto floor = floors.begin(); floor != floors.end(); ++floor) {
        const auto next = std::next(floor);
        const IFCRange piece{floor == floors.begin() ? bottom : std::max(bottom, floor->first), next == floors.end() ? top : std::min(top, next->first)};
        constexpr double kLeast = 0.01;    // nobody builds anything that low
        if (piece.getEnd() - piece.getStart() > kLeast) pieces.push_back({floor->second, piece});
    }
    return pieces;
}
