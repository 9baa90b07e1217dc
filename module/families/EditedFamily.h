// The family that a document is editing: whatever KIVDataAPI makes belongs to it.
#pragma once

#include "host/elements/components/Family.h"

// Null without a document, and when it edits none.
inline Family* findEditedFamily(const ADocument* document) {
    return document ? document->getElementAs<Family>(document->getOwnerFamilyId()) : nullptr;
}
