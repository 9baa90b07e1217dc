#include "app/exporter/Output.h"

void Output::describe(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                      const IFCTypeInfo& shapes) {
    const auto component = groupComponents.find(element.getId());    // the component that has the group's type
    const Element& elementWithType = component == groupComponents.end() ? element : *component->second;
    const bool hasType = types.add(elementWithType, kind, product, shapes);
    properties.add({&element, hasType ? nullptr : document.getElement(elementWithType.getTypeId())}, product);
}
