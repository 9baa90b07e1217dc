#include "app/exporter/Output.h"

void Output::describe(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                      const IFCTypeInfo& shapes) {
    const auto frame = groupGeometry.find(element.getId());    // the component that has the group's type
    const Element& typed = frame == groupGeometry.end() ? element : *frame->second;
    const bool hasType = types.add(typed, kind, product, shapes);
    properties.add({&element, hasType ? nullptr : document.getElement(typed.getTypeId())}, product);
}
