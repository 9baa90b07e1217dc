// Writes lists completely or not at all.
#pragma once

#include "IFCAggregate.h"
#include "sdai/sdai.h"

// Fills a list that was just created as an attribute's new value. If that throws, restores the old value and rethrows.
// With half of the elements, such as half of an outline, the result would look correct but be wrong.
template <class Fill>
void fillOrUndo(const IFCAggregate& created, const Fill& fill) {
    try {
        fill();
    } catch (...) {
        edmiUndoCreateAggr(created.getSdaiAggr());
        throw;
    }
}
