// What stands in a room of its file, and what goes along with another product: lamps with their ceiling, a shopfront
// with its wall, a corbel with its column. Elements learn it once all of them are there. Doors and windows that cut
// their hole themselves know their wall from the beginning.
#pragma once

#include <vector>

#include "IFCAnyHandle.h"
#include "module/import/creation/ElementCreatorId.h"

class ElementCreatorSet;

class ProductPlaces {
public:
    // By their numbers in the file.
    void addToRoom(ElementCreatorId product, ElementCreatorId room) { inRooms_.emplace_back(product, room); }
    // Of what has a body itself.
    void addToWhole(ElementCreatorId part, ElementCreatorId whole) { inWholes_.emplace_back(part, whole); }
    // The opening that the product fills there; without a value it stands on the host.
    void addToHost(ElementCreatorId product, ElementCreatorId host, const IFCAnyHandle& opening) {
        hosted_.push_back({product, host, opening});
    }

    // Rooms that end at walls follow them from now on.
    void settle(const ElementCreatorSet& set) const;

private:
    void keepRoomsInFile(const ElementCreatorSet& set) const;
    void keepWholesInFile(const ElementCreatorSet& set) const;
    void putIntoHosts(const ElementCreatorSet& set) const;

    std::vector<std::pair<ElementCreatorId, ElementCreatorId>> inRooms_, inWholes_;
    struct Hosted {
        ElementCreatorId product, host;
        IFCAnyHandle opening;
    };
    std::vector<Hosted> hosted_;
};
