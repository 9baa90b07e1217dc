// The family that is being edited in a document. Most elements that KIVDataAPI creates belong to it.
#pragma once

#include "host/elements/components/Family.h"

// Returns null if there is no document, or if no family is being edited.
inline Family* findEditedFamily(const ADocument* document) {
    return document ? document->getElementAs<Family>(document->getOwnerFamilyId()) : nullptr;
}
