#include "module/common/Ratings.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"
#include "module/toolkit/NameMatching.h"

static bool isOfType(const ParameterValue& value, IFCPropertyType type) {
    if (type == IFCPropertyType::Label) return value.isString() && !value.asString().empty();
    return type == IFCPropertyType::Boolean ? value.isInteger() && value.asInteger() != kUnknownYesNo : value.isDouble();
}

std::vector<Rating> listRatings(const Element& element) {
    std::vector<Rating> ratings;
    for (const ElementId id : element.listParamsWithValue()) {
        const ParamDef* const def = getParamDef(*element.getDocument(), id);
        if (!def || id.isBuiltIn() || !def->propertySet.empty()) continue;
        const auto row = std::ranges::find_if(kRatings, [&](const RatingRow& r) { return namesMatch(def->caption, r.name); });
        if (row == std::end(kRatings) || std::ranges::find(ratings, row, &Rating::row) != ratings.end()) continue;
        if (const auto value = element.getParameterValue(id); value && isOfType(*value, row->type)) ratings.push_back({row, *value});
    }
    return ratings;
}
