// Adds elements to the family that is being edited. On failure, nothing is added.
#pragma once

#include "KIVDataAPI.h"
#include "host/document/model/Transaction.h"
#include "module/families/EditedFamily.h"

// Fails unless a family is being edited and allows the operation.
inline Err checkEditedFamily(const ADocument* document, FamilyOperationType operation) {
    const Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    return canPerformFamilyOperation(family, operation) ? 0 : kFamilyIsLocked;
}

struct FamilyAddition {
    FamilyOperationType operation;
    FamElemVisibility visibility{true};
};

// Adds an element to the edited family. `make` has the signature Err(const Element*& element) and creates it. If it
// creates none, this fails with kFamilyUnchanged.
template <class Make>
Err addToEditedFamily(ADocument* document, const FamilyAddition& addition, ElementId* made, const Make& make) {
    if (Err err = checkEditedFamily(document, addition.operation)) return err;
    Transaction transaction(*document, "Add to a family");
    const Element* element = nullptr;
    if (Err err = make(element)) return err;
    if (!element) return kFamilyUnchanged;
    if (Err err =
            registerElementWithFamily(*document, document->getOwnerFamilyId(), element->getId(), addition.visibility))
        return err;
    transaction.commit();
    if (made) *made = element->getId();
    return 0;
}
