#include "module/common/Ratings.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"
#include "module/common/ElementParameters.h"
#include "module/toolkit/NameMatching.h"

static bool isOfType(const ParameterValue& value, IFCPropertyType type) {
    if (type == IFCPropertyType::Label) return value.isString() && !value.asString().empty();
    return type == IFCPropertyType::Boolean ? value.isInteger() && value.asInteger() != kUnknownYesNo : value.isDouble();
}

// Each product asks for all of its parameters, so the names are made into texts once. Null when there is no such row.
static const RatingRow* findRow(const AString& name) {
    static const std::vector<AString> kNames = [] {
        std::vector<AString> names;
        for (const RatingRow& row : kRatings) names.emplace_back(row.name);
        return names;
    }();
    const auto found = std::ranges::find_if(kNames, [&](const AString& known) { return namesMatch(name, known); });
    return found == kNames.end() ? nullptr : &kRatings[found - kNames.begin()];
}

std::vector<Rating> listRatings(const Element& element) {
    std::vector<Rating> ratings;
    for (const ElementId id : element.listParamsWithValue()) {
        const ParamDef* const def = getParamDef(*element.getDocument(), id);
        if (!def || id.isBuiltIn() || !def->propertySet.empty()) continue;
        const RatingRow* const row = findRow(def->caption);
        if (!row || std::ranges::find(ratings, row, &Rating::row) != ratings.end()) continue;
        const auto value = element.getParameterValue(id);
        if (!value || !isOfType(*value, row->type)) continue;
        setHeard(id);
        ratings.push_back({row, *value});
    }
    return ratings;
}
