#include "module/import/creation/families/InPlaceElementCreator.h"

#include "host/document/model/Transaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"

InPlaceElementCreator::~InPlaceElementCreator() = default;

Err InPlaceElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) {
    // Before the transaction: the level stays when the family doesn't.
    const ElementId level = set.getStoreyForCreator(document, product_.level);
    Transaction transaction(document, "Build a family in place");
    const AString familyName = set.takeFamilyName(product_.name, id);
    Family& family = document.add(std::make_unique<Family>(familyName, product_.category));
    family.setTraits({.isInPlace = true});
    if (!product_.shape.isEmpty())
        if (Err err = addShapeToFamily(family, std::move(product_.shape), set.getSession())) return err;
    if (Err err = addDrawingsToFamily(family, std::move(product_.drawings), set.getSession())) return err;
    if (Err err = finishFamilyImplForIFC(document, family.getId(), level)) return err;
    const auto& symbol = *document.getElementAs<FamilySymbol>(family.getOwnerSymbolId());
    if (!product_.name.empty()) document.getElement(symbol.getOwnerInstanceId())->setName(product_.name);
    transaction.commit();
    setElementId(symbol.getOwnerInstanceId());
    return 0;
}
