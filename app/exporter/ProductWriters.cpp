#include "app/exporter/ProductWriters.h"

#include <algorithm>

#include "app/exporter/DoorsAndWindows.h"
#include "host/elements/circulation/Stairs.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/Sketch.h"
#include "host/elements/spaces/RoomElem.h"

namespace {

template <class Kind>
bool is(const Element& element, const ElementClass&) {
    return dynamic_cast<const Kind*>(&element);
}

bool isAnything(const Element&, const ElementClass&) { return true; }

bool isDrawing(const Element& element, const ElementClass&) {
    return element.isElementViewSpecific() || dynamic_cast<const CurveElem*>(&element);
}

// The first row that fits an element decides how it is written.
// clang-format off
constexpr struct { bool (*fits)(const Element& element, const ElementClass& kind); ProductWriter write; } kWriters[] = {
    {&is<RoomElem>,      &writeRoom},
    {&isDrawing,         &writeDrawing},
    {&is<VWall>,         &writeWall},
    {&is<Slab>,          &writeSlab},
    {&is<Stairs_Legacy>, &writeStairs},
    {&isDoorOrWindow,    &writeDoorOrWindow},
    {&isAnything,        &writeAnyProduct},
};
// clang-format on

}    // namespace

ProductWriter findWriter(const Element& element, const ElementClass& kind) {
    return std::ranges::find_if(kWriters, [&](const auto& row) { return row.fits(element, kind); })->write;
}
