// Filling a list that was just created in the place of another.
#pragma once

#include "IFCAggregate.h"
#include "sdai/sdai.h"

// An attribute gets the new list whole or keeps the one that it had. Half of the walls of a storey, or half of an
// outline, would look as if it were right.
template <class Fill>
void fillOrUndo(const IFCAggregate& created, const Fill& fill) {
    try {
        fill();
    } catch (...) {
        edmiUndoCreateAggr(created.getSdaiAggr());
        throw;
    }
}
