#include "module/import/openings/CutAway.h"

#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/components/NewFamily.h"

static bool isCut(const Element& part) {
    if (const auto* host = dynamic_cast<const HostObj*>(&part)) return !host->getCutterIds().empty();
    if (const auto* solid = dynamic_cast<const GenSweep*>(&part)) return solid->isCutting();
    // These were cut when they were read.
    const Geometry* shape = dynamic_cast<const ImportInstance*>(&part) ? part.getGeometry() : nullptr;
    return shape && shape->isEmpty();
}

bool isCutAway(const Element& element) {
    const Element* drawn = &element;
    bool mayBe = isCut(element);
    if (const auto* instance = dynamic_cast<const FamilyInstance*>(&element)) {
        const FamilySymbol* symbol = instance->getComputedSymbol();
        const Family* family = symbol ? symbol->getSymbolFamily() : nullptr;
        if (!family || findHostWallInFamily(*family)) return false;    // the holes of a door's family are in its wall
        drawn = symbol;
        mayBe = std::ranges::any_of(family->getContents(), [&](ElementId id) { return isCut(*element.getDocument()->getElement(id)); });
    }
    Outline box;
    return mayBe && (!drawn->getGRep() || drawn->getGRep()->getBBox(box));
}
