#include "app/exporter/StoreyPieces.h"

#include <algorithm>
#include <map>

#include "host/document/model/Element.h"

std::vector<StoreyPiece> findStoreyPieces(ExporterIFC& session, const Element& element,
                                          const std::set<ElementId>& preferredLevels, double bottom, double top) {
    std::map<double, ElementId> levelsByElevation;
    const auto storeys = session.getBuildingStoreysForAPI();
    const auto storeyOfElement = storeys.find(element.getAssocLevelId());
    for (const auto& [level, storey] : storeys) {
        if (storey->building != (storeyOfElement == storeys.end() ? ElementId() : storeyOfElement->second->building))
            continue;
        if (const auto [floor, isNew] = levelsByElevation.emplace(storey->elevation, level);
            !isNew && preferredLevels.contains(level))
            floor->second = level;
    }
    constexpr double kMinHeight = 0.1 / 0.3048;    // shorter parts are embedded in a floor, and aren't split off
    // A raw floor and its finish count as one storey: the lower one, unless only the upper one is preferred.
    for (auto floor = levelsByElevation.begin();
         floor != levelsByElevation.end() && std::next(floor) != levelsByElevation.end();) {
        const auto next = std::next(floor);
        if (next->first - floor->first > kMinHeight) floor = next;
        else if (preferredLevels.contains(next->second) && !preferredLevels.contains(floor->second))
            floor = levelsByElevation.erase(floor);
        else levelsByElevation.erase(next);
    }
    std::vector<StoreyPiece> pieces;
    for (auto floor = levelsByElevation.begin(); floor != levelsByElevation.end(); ++floor) {
        const auto next = std::next(floor);
        const double topOfPiece = next == levelsByElevation.end() ? top : std::min(top, next->first);
        if (topOfPiece - bottom <= kMinHeight) continue;
        pieces.push_back({floor->second, {bottom, topOfPiece}});
        bottom = topOfPiece;
    }
    if (!pieces.empty()) pieces.back().heights.setEnd(top);
    return pieces;
}
