#include "module/import/creation/families/InPlaceElementCreator.h"

#include "host/components/FamilyInstance.h"
#include "host/model/Transaction.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"

InPlaceElementCreator::InPlaceElementCreator(InPlaceProduct product)
    : ElementCreator(std::move(product.globalId), std::move(product.properties)),
      name_(std::move(product.name)),
      category_(product.category),
      level_(product.level),
      shape_(std::move(product.shape)) {}

InPlaceElementCreator::~InPlaceElementCreator() = default;

Err InPlaceElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) {
    // Before the transaction: the level stays when the family doesn't.
    const ElementId level = set.getStoreyForCreator(document, level_);
    Transaction transaction(document, "Build a family in place");
    const AString familyName = takeFamilyName(name_, id, set.getImporter());
    Family& family = document.add(std::make_unique<Family>(familyName, category_));
    family.setTraits({.isInPlace = true});
    if (Err err = addShapeToFamily(family, std::move(shape_), set.getImporter())) return err;
    if (Err err = finishFamilyImplForIFC(document, family.getId(), level)) return err;
    const auto& symbol = *document.getElementAs<FamilySymbol>(family.getOwnerSymbolId());
    if (!name_.empty()) document.getElement(symbol.getOwnerInstanceId())->setName(name_);
    transaction.commit();
    setElementId(symbol.getOwnerInstanceId());
    return 0;
}
