#include "ExporterIFCUtils.h"
#include "IFCLabel.h"
#include "IFCValueRecords.h"
#include "app/exporter/Walls.h"

using Location = IFCConnectedWallDataLocation;

static Location::Enum getEndInFile(const ADocument& document, ElementId wall, Location::Enum end) {
    if (!isLineReversedInFile(*document.getElementAs<VWall>(wall))) return end;
    return end == Location::AtStart ? Location::AtEnd : end == Location::AtEnd ? Location::AtStart : end;
}

// Writes each connection once, although walls that meet at their ends both list it.
void relateJoinedWalls(Output& output) {
    const ADocument& document = output.document;
    std::set<std::pair<std::pair<ElementId, int>, std::pair<ElementId, int>>> writtenJoints;
    for (const VWall* wall : document.getElements<VWall>()) {
        const auto relating = output.products.find(wall->getId());
        if (relating == output.products.end()) continue;
        for (const Location::Enum end : {Location::AtStart, Location::AtEnd}) {
            for (const auto& [otherId, otherEnd] : ExporterIFCUtils::getConnectedWalls(wall, end)) {
                const auto related = output.products.find(otherId);
                const std::pair here(wall->getId(), int{end}), there(otherId, int{otherEnd});
                if (related == output.products.end() || !writtenJoints.insert(std::minmax(here, there)).second)
                    continue;
                const IFCAnyHandle &relatingWall = relating->second, &relatedWall = related->second;
                output.session.getFileOwner().createRelConnectsPathElements(
                    ExporterIFCUtils::createGUID(relatingWall, relatedWall.getString("GlobalId")),
                    output.session.getOwnerHistoryHndForAPI(), {}, {}, {}, relatingWall, relatedWall, {}, {},
                    getEndInFile(document, otherId, otherEnd), getEndInFile(document, wall->getId(), end));
            }
        }
    }
}
