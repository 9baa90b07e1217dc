#include "host/elements/components/BodyOpenings.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/elements/components/Family.h"
#include "host/elements/shells/Openings.h"

BodyOpenings::~BodyOpenings() = default;

// Whether two voids of an opening cut the same hole. An opening through several solids has a void for each, all at the
// same place.
static bool isSameHole(const HostCut& a, const HostCut& b) {
    const BBox boxOfA = a.getExtent(), boxOfB = b.getExtent();
    return a.loop.has_value() == b.loop.has_value() && vecAlmostEqual(boxOfA.min, boxOfB.min, kVertexTolerance) &&
           vecAlmostEqual(boxOfA.max, boxOfB.max, kVertexTolerance) &&
           vecAlmostEqual(a.direction * a.depth, b.direction * b.depth, kVertexTolerance);
}

std::vector<HostCut> BodyOpenings::getCuts(int i) const {
    const Opening& opening = openings_[static_cast<std::size_t>(i)];
    std::vector<HostCut> cuts;
    if (const GRep* const shape = opening.shape.get()) {
        forEachNode(*shape, [&](const GNode& node, const Trf&) {
            if (const auto* solid = dynamic_cast<const Geometry*>(&node))
                cuts.push_back({.isThrough = false, .solid = std::make_shared<Geometry>(*solid)});
        });
        return cuts;
    }
    for (const ElementId id : opening.voids) {
        const Element* const element = getDocument()->getElement(id);
        for (HostCut& cut : element ? getCutsOfVoid(*element) : std::vector<HostCut>())
            if (std::ranges::none_of(cuts, [&](const HostCut& known) { return isSameHole(known, cut); }))
                cuts.push_back(std::move(cut));
    }
    return cuts;
}

int BodyOpenings::findByGlobalId(const AString& id) const {
    const auto found = std::ranges::find(openings_, id, &Opening::globalIdInAssembly);
    return id.empty() || found == openings_.end() ? -1 : static_cast<int>(found - openings_.begin());
}

std::set<ElementId> BodyOpenings::getVoidIds() const {
    std::set<ElementId> ids;
    for (const Opening& opening : openings_) ids.insert(opening.voids.begin(), opening.voids.end());
    return ids;
}

const BodyOpenings* findBodyOpenings(const Family& family) {
    for (const ElementId id : family.getContents())
        if (const auto* openings = family.getDocument()->getElementAs<BodyOpenings>(id)) return openings;
    return nullptr;
}
