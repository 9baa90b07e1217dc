#include "host/document/model/ElementNames.h"

#include <algorithm>

// --- UsedNames -------------------------------------------------------------------------------------------

bool UsedNames::has(const AString& name) const {
    const auto found = elements_.find(name.toLower());
    return found != elements_.end() && std::ranges::any_of(found->second, [&](ElementId id) {
               const Element* element = document_.getElement(id);
               return element && element->getName().compareNoCase(name) == 0 && document_.isListed(*element);
           });
}

AString UsedNames::makeUnique(const AString& name) {
    if (!has(name)) return name;
    const auto withNumber = [&](int number) { return AString::format("%s %d", name, number); };
    int& next = nextInSeries_.try_emplace(name.toLower(), 2).first->second;
    if (next > 2 && !has(withNumber(next - 1))) next = 2;    // elements of the series were deleted or renamed
    while (has(withNumber(next))) ++next;
    return withNumber(next);
}

void UsedNames::add(const Element& element) { elements_[element.getName().toLower()].insert(element.getId()); }

// --- ElementNames ----------------------------------------------------------------------------------------

ElementNames::~ElementNames() = default;

ElementNames& ElementNames::getFor(const ADocument& document) {
    auto& mutableDocument = const_cast<ADocument&>(document);    // an index doesn't change the document
    if (!getAppInfoFW(mutableDocument, kInfoType))
        addAppInfo(mutableDocument, kInfoType, std::make_unique<ElementNames>(document));
    return static_cast<ElementNames&>(*getAppInfoFW(mutableDocument, kInfoType));
}

void ElementNames::recordName(const Element& element) {
    if (!element.getDocument()) return;
    if (auto* index = static_cast<ElementNames*>(getAppInfoFW(*element.getDocument(), kInfoType)))
        index->changed_.push_back(element.getId());
}

UsedNames& ElementNames::getNames(std::type_index kind, IsKind isKind) {
    (void)document_.getChangeCount();    // makes graphics that use names depend on every element
    const auto [entry, isNew] = classes_.try_emplace(kind, IndexedClass{UsedNames(document_), changed_.size()});
    auto& [names, numSeen] = entry->second;
    const auto add = [&](const Element* element) {
        if (element && isKind(*element)) names.add(*element);
    };
    if (isNew) std::ranges::for_each(document_.getElements<Element>(), add);
    for (; numSeen < changed_.size(); ++numSeen) add(document_.getElement(changed_[numSeen]));
    return names;
}
