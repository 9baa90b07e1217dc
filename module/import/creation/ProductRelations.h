// Records the rooms, assemblies and hosts of products: lamps hosted by a ceiling, a shopfront by a wall, a corbel by a
// column. These relations are set once all elements exist. Doors and windows that cut their own opening get their host
// when created.
#pragma once

#include <vector>

#include "IFCAnyHandle.h"
#include "module/import/creation/ElementCreatorId.h"

class ElementCreatorSet;

class ProductRelations {
public:
    // All ids are numbers in the file.
    void addToRoom(ElementCreatorId product, ElementCreatorId room) { productsInRooms_.emplace_back(product, room); }
    // Adds a part to an assembly that has a body of its own.
    void addToAssembly(ElementCreatorId part, ElementCreatorId assembly) {
        partsInAssemblies_.emplace_back(part, assembly);
    }
    // `opening` is the one that the product fills. Without a value, the product is on the host's surface.
    void addToHost(ElementCreatorId product, ElementCreatorId host, const IFCAnyHandle& opening) {
        hostedProducts_.push_back({product, host, opening});
    }

    // Sets all relations. From then on, the outlines of rooms depend on the walls around them.
    void apply(const ElementCreatorSet& set) const;

private:
    void rememberRoomsInFile(const ElementCreatorSet& set) const;
    void rememberAssembliesInFile(const ElementCreatorSet& set) const;
    void attachToHosts(const ElementCreatorSet& set) const;

    std::vector<std::pair<ElementCreatorId, ElementCreatorId>> productsInRooms_, partsInAssemblies_;
    struct HostedProduct {
        ElementCreatorId product, host;
        IFCAnyHandle opening;
    };
    std::vector<HostedProduct> hostedProducts_;
};
