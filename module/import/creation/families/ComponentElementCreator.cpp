#include "module/import/creation/families/ComponentElementCreator.h"

#include "module/import/creation/ElementCreatorSet.h"

ComponentElementCreator::~ComponentElementCreator() = default;

Err ComponentElementCreator::fill(ElementCreatorSet& set, Family& family, FamilySymbol&) {
    if (Err err = addShapeToFamily(family, std::move(data_.shape), set.getSession())) return err;
    return addDrawingsToFamily(family, std::move(data_.drawings), set.getSession());
}
