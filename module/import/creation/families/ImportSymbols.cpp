#include "module/import/creation/families/ImportSymbols.h"

#include "host/document/model/Names.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/components/NewFamily.h"

Err copyImportSymbolIntoFamily(Family& family, std::unique_ptr<GRep> graphics, const FamElemVisibility& visibility,
                               ImportInstance*& made) {
    ADocument& document = *family.getDocument();
    made = createImportSymbolAndInstance(document, family.getName(), family.getCategoryId(), std::move(graphics));
    for (const ElementId id : {made->getTypeId(), made->getId()})
        if (Err err = registerElementWithFamily(document, family.getId(), id, visibility)) return err;
    return 0;
}

static Err createFamilyForIFC(ADocument& document, const ImportSymbolOptions& options, ZUDFamilyOutput& made) {
    const AString name = makeNameUnique<Family>(document, options.name);
    if (!options.inPlace) {
        const Family& family = createEmptyFamilyOfCategoryInDocument(document, options.category, name);
        made.family = family.getId(), made.symbol = family.collectExistingMasterIds().front();
        return 0;
    }
    Family& family = document.add(std::make_unique<Family>(name, options.category));
    family.setTraits({.isInPlace = true});
    if (Err err = finishFamilyImplForIFC(document, family.getId(), {})) return err;
    made.family = family.getId(), made.symbol = family.getOwnerSymbolId();
    made.instance = document.getElementAs<FamilySymbol>(made.symbol)->getOwnerInstanceId();
    return 0;
}

Err createImportSymbolWithFamily(ADocument& document, const ImportSymbolOptions& options,
                                 std::unique_ptr<GRep> graphics, ZUDFamilyOutput& made) {
    Transaction transaction(document, "Make a family of a shape");
    ZUDFamilyOutput ids = made;
    if (!ids.family.isValid())
        if (Err err = createFamilyForIFC(document, options, ids)) return err;
    auto* family = document.getElementAs<Family>(ids.family);
    if (!family) return kBadInput;
    ImportInstance* instance = nullptr;
    if (Err err = copyImportSymbolIntoFamily(*family, std::move(graphics), FamElemVisibility(true), instance))
        return err;
    instance->setName(options.name);
    ids.importSymbol = instance->getTypeId(), ids.importInstance = instance->getId();
    transaction.commit();
    made = ids;
    return 0;
}
