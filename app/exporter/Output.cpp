#include "app/exporter/Output.h"

void Output::writeTypeAndProperties(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                                    const IFCTypeInfo& shapes) {
    const auto component = groupComponents.find(element.getId());    // the component that has the group's type
    const Element& elementWithType = component == groupComponents.end() ? element : *component->second;
    const bool hasType = typeObjects.add(elementWithType, kind, product, shapes);
    parameterSets.add({&element, hasType ? nullptr : document.getElement(elementWithType.getTypeId())}, product);
}
