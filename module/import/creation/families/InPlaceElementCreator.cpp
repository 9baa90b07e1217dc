#include "module/import/creation/families/InPlaceElementCreator.h"

#include "host/document/model/Transaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportSymbol.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"

InPlaceElementCreator::~InPlaceElementCreator() = default;

// The first is called "Chair 2", for the body is the chair itself.
Err InPlaceElementCreator::addDrawings(Family& family, ImportSession& session) {
    ADocument& document = *family.getDocument();
    int number = 1;
    for (ProductDrawing& drawing : product_.drawings) {
        const ElementId subcategory = getSubcategoryIdForImport(session, family.getCategoryId(), drawing.purpose);
        auto graphics = std::make_unique<GRep>();
        graphics->attachSubNodes(drawing.graphics.detachSubNodesInOrder());
        ImportInstance* const shown =
            createImportInstance(document, AString::format("%s %d", family.getName(), ++number), subcategory, std::move(graphics));
        shown->setName(drawing.identifier);
        for (const ElementId id : {shown->getTypeId(), shown->getId()})
            if (Err err = registerElementWithFamily(document, family.getId(), id)) return err;
    }
    return 0;
}

Err InPlaceElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) {
    // Before the transaction: the level stays when the family doesn't.
    const ElementId level = set.getStoreyForCreator(document, product_.level);
    Transaction transaction(document, "Build a family in place");
    const AString familyName = set.takeFamilyName(product_.name, id);
    Family& family = document.add(std::make_unique<Family>(familyName, product_.category));
    family.setTraits({.isInPlace = true});
    if (!product_.shape.isEmpty())
        if (Err err = addShapeToFamily(family, std::move(product_.shape), set.getSession())) return err;
    if (Err err = addDrawings(family, set.getSession())) return err;
    if (Err err = finishFamilyImplForIFC(document, family.getId(), level)) return err;
    const auto& symbol = *document.getElementAs<FamilySymbol>(family.getOwnerSymbolId());
    if (!product_.name.empty()) document.getElement(symbol.getOwnerInstanceId())->setName(product_.name);
    transaction.commit();
    setElementId(symbol.getOwnerInstanceId());
    return 0;
}
