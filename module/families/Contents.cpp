#include "KIVDataAPI.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "module/families/EditedFamily.h"

bool KIVDataAPI::canPerformFamilyOperation(const Family* family, FamilyOperationType operation) {
    return ::canPerformFamilyOperation(family, operation);
}

Err KIVDataAPI::addElementToFamily(ADocument* document, ElementId element, const ZUDVisibilityParams& visibility) {
    const Family* family = findEditedFamily(document);
    // A family can't contain itself.
    if (!family || getShownFamily(document->getElement(element)) == family) return kBadInput;
    if (registerElementWithFamily(*document, family->getId(), element, visibility)) return kBadInput;
    return 0;
}

namespace {

// The elements to combine, by kind.
struct ElementsToCombine {
    ElementId target;    // the first combination in the list, or -1
    std::set<ElementId> otherCombinations, solids, voids;
};

Err sortByKind(const ADocument& document, const std::vector<ElementId>& elements, ElementsToCombine& toCombine) {
    for (const ElementId id : elements) {
        const Element* element = document.getElement(id);
        if (!element) return kBadInput;
        if (dynamic_cast<const GeomCombination*>(element)) {
            if (!toCombine.target.isValid()) toCombine.target = id;
            else if (id != toCombine.target) toCombine.otherCombinations.insert(id);
        } else if (const auto* form = dynamic_cast<const GenSweep*>(element)) {
            (form->isCutting() ? toCombine.voids : toCombine.solids).insert(id);
        }
    }
    return toCombine.target.isValid() || !toCombine.solids.empty() ? 0 : kBadInput;
}

// Moves the solids of another combination to the given ones. A solid that both have keeps the voids given for it in
// `solids`.
GeomCombination::VoidsBySolid moveSolidsFrom(ADocument& document, GeomCombination::VoidsBySolid solids,
                                             ElementId otherId) {
    auto& other = *document.getElementAs<GeomCombination>(otherId);
    solids.insert(other.getVoidsBySolid().begin(), other.getVoidsBySolid().end());
    other.setVoidsBySolid({});
    return solids;
}

}    // namespace

static Err combineGenSweepsOfFamily(ADocument& document, ElementId family, const std::vector<ElementId>& elements,
                                    ElementId& combination) {
    ElementsToCombine toCombine;
    if (Err err = sortByKind(document, elements, toCombine)) return err;
    Transaction transaction(document, "Combine forms");
    auto* target = document.getElementAs<GeomCombination>(toCombine.target);
    if (!target) {
        target = &document.add(std::make_unique<GeomCombination>());
        if (registerElementWithFamily(document, family, target->getId())) return kFamilyUnchanged;
    }
    GeomCombination::VoidsBySolid solids = target->getVoidsBySolid();
    for (const ElementId other : toCombine.otherCombinations) {
        solids = moveSolidsFrom(document, std::move(solids), other);
        if (Err err = document.deleteElementAndChildren(other)) return err;
    }
    for (const ElementId solid : toCombine.solids) solids.try_emplace(solid);
    for (auto& [solid, voids] : solids) voids.insert(toCombine.voids.begin(), toCombine.voids.end());
    target->setVoidsBySolid(std::move(solids));
    transaction.commit();
    combination = target->getId();
    return 0;
}

Err KIVDataAPI::combineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination) {
    const Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    ElementId made;
    if (Err err = combineGenSweepsOfFamily(*document, family->getId(), elements, made)) return err;
    if (combination) *combination = made;
    return 0;
}

Err KIVDataAPI::uncombineFamilyElements(ADocument* document, const Arr<ElementId>& elements, ElementId* combination) {
    if (!findEditedFamily(document)) return kBadInput;
    for (const ElementId id : elements) {
        const auto* solid = document->getElementAs<GenSweep>(id);
        if (!solid) return kBadInput;
        if (combination && solid->getCombinationId().isValid()) *combination = solid->getCombinationId();
    }
    ::uncombineFamilyElements(*document, elements);
    return 0;
}
