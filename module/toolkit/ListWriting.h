// Fills a list that was just created to replace another.
#pragma once

#include "IFCAggregate.h"
#include "sdai/sdai.h"

// Fills the list. If that throws, restores the attribute's old value and rethrows. With half of the elements, such
// as half of an outline, the result would look correct but be wrong.
template <class Fill>
void fillOrUndo(const IFCAggregate& created, const Fill& fill) {
    try {
        fill();
    } catch (...) {
        edmiUndoCreateAggr(created.getSdaiAggr());
        throw;
    }
}
