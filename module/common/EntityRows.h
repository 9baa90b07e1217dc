// Tables with a row for each kind of entity:
//
//   constexpr struct { IFCEntityType type; ElementId category; } kCategories[] = { … };
//   if (const auto* row = findRow(kCategories, entity)) return row->category;
#pragma once

#include "IFCAnyHandle.h"

// Returns the first row with the type of the entity or one of its supertypes, or null.
template <class Row, std::size_t kCount>
const Row* findRow(const Row (&rows)[kCount], const IFCAnyHandle& entity) {
    for (const Row& row : rows)
        if (entity.isType(row.type)) return &row;
    return nullptr;
}
