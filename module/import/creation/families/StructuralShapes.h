// What columns, beams, members and plates look like, and which family has that shape. A shape that many of them show is
// read for the first of them only; shapes that are equal lead to one family.
#pragma once

#include <map>
#include <optional>

#include "host/geometry/curves/Trf.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/creation/families/FamilyKey.h"

struct StructuralShape {
    ElementCreatorId family = invalidCreatorId;
    Trf trf;                         // from the family to the shape as the file has it
    std::optional<double> height;    // of a column that may be stretched: families don't tell such columns apart by it
};

class StructuralShapes {
public:
    const StructuralShape* find(const FamilyKey& key) const {
        const auto found = shapes_.find(key);
        return found == shapes_.end() ? nullptr : &found->second;
    }
    void add(const FamilyKey& key, const StructuralShape& shape) { shapes_[key] = shape; }

private:
    std::map<FamilyKey, StructuralShape> shapes_;
};
