#include "app/exporter/Output.h"

#include "host/document/model/Groups.h"
#include "host/elements/components/FamilyInstance.h"

Output::Output(ADocument& document, ExporterIFC& session) : document(document), session(session) {
    for (const FamilyInstance* instance : document.getElements<FamilyInstance>())
        if (document.getElementAs<Group>(instance->getHostId())) frames[instance->getHostId()] = instance;
}

void Output::describe(const Element& element, const ElementClass& kind, const IFCAnyHandle& product, const IFCTypeInfo& shapes) {
    const auto frame = frames.find(element.getId());    // which has the type of a group
    const Element& typed = frame == frames.end() ? element : *frame->second;
    const bool hasType = types.add(typed, kind, product, shapes);
    properties.add({&element, hasType ? nullptr : document.getElement(typed.getTypeId())}, product);
}
