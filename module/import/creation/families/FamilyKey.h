// The key of a shared family: all that its products must have in common.
//
//   FamilyKey key{.name = "beam"};
//   key.add(representation.stepId());
//   key.add(scales);
//   if (const SharedFamily* family = set.findFamily(key)) …
#pragma once

#include <array>
#include <cmath>
#include <concepts>
#include <optional>
#include <vector>

#include "host/base/AString.h"
#include "host/base/ElementId.h"
#include "host/geometry/curves/GCurve.h"
#include "host/geometry/curves/Trf.h"
#include "module/import/creation/ElementCreatorId.h"

struct FamilyKey {
    AString name;
    std::vector<long> numbers;

    void add(std::integral auto number) { numbers.push_back(static_cast<long>(number)); }
    void add(ElementId id) { add(id.asInt()); }
    // Rounds a length in feet or a factor, because files contain rounded values. The offset keeps multiples of 1/64
    // inch away from the limits between steps, where they would fall to either side.
    static long snap(double value) { return std::lround(value * 1e5 + 1. / 48); }
    void add(double value) { add(snap(value)); }
    using Point = std::array<long, 3>;
    static Point snap(const XYZ& point) { return {snap(point.x), snap(point.y), snap(point.z)}; }
    void add(const Point& point) { numbers.insert(numbers.end(), point.begin(), point.end()); }
    void add(const XYZ& point) { add(snap(point)); }
    void add(const FamilyKey& part) { numbers.insert(numbers.end(), part.numbers.begin(), part.numbers.end()); }
    void add(const GCurve& curve) { addAll(curve.evaluateTessPnts()); }
    void add(const std::unique_ptr<GCurve>& curve) { add(*curve); }
    // The length comes first, to tell lists apart.
    template <class List>
    void addAll(const List& list) {
        add(std::distance(list.begin(), list.end()));
        for (const auto& each : list) add(each);
    }

    friend bool operator<(const FamilyKey& a, const FamilyKey& b) {
        const int order = a.name.compare(b.name);
        return order != 0 ? order < 0 : a.numbers < b.numbers;
    }
};

// A family that products share.
struct SharedFamily {
    ElementCreatorId creator = invalidCreatorId;    // stays invalid if the shape can't be used
    ElementId category{};
    Trf trf{};    // for columns: from the family's coordinates to those of the shape in the file
    // The height of a column that can be stretched. Columns of different heights share a family.
    std::optional<double> height{};
};
