// What stands in a room of its file, and what fills a hole in a wall. Elements learn it once all of them are there.
#pragma once

#include <vector>

#include "module/import/creation/ElementCreatorId.h"

class ADocument;
class ElementCreatorSet;

class ProductPlaces {
public:
    // By their numbers in the file.
    void addToRoom(ElementCreatorId product, ElementCreatorId room) { inRooms_.emplace_back(product, room); }
    // What consists of parts, as a shopfront: they go with the wall.
    void addToHost(ElementCreatorId whole, ElementCreatorId host) { inHosts_.emplace_back(whole, host); }

    // Rooms that end at walls follow them from now on.
    void settle(const ElementCreatorSet& set, ADocument& document) const;

private:
    void keepRoomsOfFile(const ElementCreatorSet& set, const ADocument& document) const;
    void putPartsIntoHosts(const ElementCreatorSet& set, ADocument& document) const;

    std::vector<std::pair<ElementCreatorId, ElementCreatorId>> inRooms_, inHosts_;
};
