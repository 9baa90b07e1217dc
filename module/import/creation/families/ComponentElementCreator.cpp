#include "module/import/creation/families/ComponentElementCreator.h"

#include "module/import/creation/ElementCreatorSet.h"

ComponentElementCreator::~ComponentElementCreator() = default;

Err ComponentElementCreator::fill(ElementCreatorSet& set, Family& family, FamilySymbol&) {
    return addShapeToFamily(family, std::move(data_.shape), set.getSession());
}
