/*
 * Finds the definitions of parameters, turns values into text and tells which project parameters a
 * category has. Ids of built-in parameters lead to a static table made from a macro list, other
 * ids to elements of the document. Bindings are found through an index that is attached to the
 * document at the first query. Each query first brings the index up to date, so code that adds a
 * binding needn't report it.
 */
#include "host/document/model/Parameters.h"

#include <algorithm>
#include <iterator>
#include <typeinfo>
#include <unordered_map>

#include "host/document/model/ADocument.h"

ParamElem::~ParamElem() = default;
ParamElemProject::~ParamElemProject() = default;
ParamBinding::~ParamBinding() = default;

ParamStorageType getStorageType(ParamType type) {
    // There is no default case, so that compilers can warn when a new ParamType is missing here.
    switch (type) {
        case ParamType::Text:
        case ParamType::URL: return ParamStorageType::String;
        case ParamType::YesNo:
        case ParamType::Integer:
        case ParamType::NoOfPoles: return ParamStorageType::Integer;
        case ParamType::Value:
        case ParamType::FixtureUnit: return ParamStorageType::Double;
        case ParamType::Material:
        case ParamType::FamilyType:
        case ParamType::LoadClassification: return ParamStorageType::ElementId;
        case ParamType::None: break;
    }
    return ParamStorageType::None;
}

// Branches on the kind of the value, not on the type of the definition, so a value that doesn't
// fit its definition still gives a text.
AString ParamDef::getDisplayText(const ADocument& document, const ParameterValue& value) const {
    switch (value.getStorageType()) {
        case ParamStorageType::Integer:
            if (type == ParamType::YesNo)
                return value.asInteger() == kUnknownYesNo ? "Unknown" : value.asInteger() ? "Yes" : "No";
            return AString::format("%d", value.asInteger());
        case ParamStorageType::Double: {
            const AUnits& units = document.getAUnits();
            // Converts from the stored unit to the one the document displays. %g keeps six
            // significant digits and drops trailing zeros: 2.50 becomes "2.5", and 1234567 becomes
            // "1.23457e+06".
            const AString number =
                AString::format("%g", AUnits::getDisplayUnits(value.asDouble(), units.getFormatOptions(unit).unit));
            // Only a plain number asks for the symbol of its file. Any other unit has been
            // converted above, and the symbol of the file might no longer fit the number.
            const AString symbol = unit == UnitType::Number ? units.getSymbolOfMeasure(propertyType) : AString();
            return symbol.empty() ? number : number + " " + symbol;
        }
        case ParamStorageType::ElementId: {
            const Element* element = document.getElement(value.asElementId());
            return element ? element->getName() : AString();
        }
        // Besides texts, this covers None, for which asString() returns an empty text.
        default: return value.asString();
    }
}

const ParamDef* findBuiltInParamDef(ElementId parameter) {
    // Filled at the first call and not changed afterwards, so the returned pointers stay valid.
    static const std::unordered_map<ElementId, ParamDef> defs{
#define X(constant, id, name, type, unit, group) {constant, {name, ParamType::type, UnitType::unit, group}},
        BUILT_IN_PARAMETERS(X)
#undef X
    };
    const auto def = defs.find(parameter);
    return def == defs.end() ? nullptr : &def->second;
}

// For a project parameter, the result points into the element. It shows later changes of the
// definition and must not be kept longer than the element.
const ParamDef* getParamDef(const ADocument& document, ElementId parameter) {
    if (parameter.isBuiltIn()) return findBuiltInParamDef(parameter);
    const ParamElem* found = document.getElementAs<ParamElemProject>(parameter);    // the class of most parameters
    if (!found) found = document.getElementAs<ParamElem>(parameter);
    return found ? &found->getParamDef() : nullptr;
}

namespace {

struct GroupRow {
    ElementId id;
    const char* name;
};
constexpr GroupRow kGroups[] = {
#define X(constant, id, name) {constant, name},
    BUILT_IN_PARAMETER_GROUPS(X)
#undef X
};

}    // namespace

AString getParameterGroupName(ElementId group) {
    const auto row =
        std::find_if(std::begin(kGroups), std::end(kGroups), [group](const GroupRow& r) { return r.id == group; });
    return row == std::end(kGroups) ? AString() : AString(row->name);
}

// The match is exact, including case: "Dimensions" is found, "dimensions" is not.
ElementId getGroupIdByName(const AString& name) {
    const std::string utf8 = name.toUtf8();
    const auto row =
        std::find_if(std::begin(kGroups), std::end(kGroups), [&](const GroupRow& r) { return utf8 == r.name; });
    return row == std::end(kGroups) ? ElementId() : row->id;
}

// --- project parameters ----------------------------------------------------------------------------------

ParamElem::ParamElem(ParamDef def) : def_(std::move(def)) {}

void ParamElem::acquireParamDef(ParamDef def) {
    change();
    def_ = std::move(def);
}

ParamBinding::ParamBinding(ElementId parameter, ElementId category, Kind kind)
    : parameter_(parameter), category_(category), kind_(kind) {}

void ParamBinding::listParents(std::vector<ElementId>& parents) const {
    parents.insert(parents.end(), {parameter_, category_});
}

namespace {

// An index of bindings by category. Deleted bindings stay in it, but are ignored.
class BindingIndex final : public AppInfo {
public:
    static constexpr int kInfoType = -1;    // any number that no other AppInfo has

    static const std::vector<ElementId>& find(const ADocument& document, ElementId category, bool forTypes) {
        auto* index = static_cast<BindingIndex*>(AppInfo::getAppInfoFW(const_cast<ADocument&>(document), kInfoType));
        if (!index) {
            auto created = std::make_unique<BindingIndex>();
            // The raw pointer is taken before the move below, which leaves `created` empty.
            index = created.get();
            AppInfo::addAppInfo(const_cast<ADocument&>(document), kInfoType, std::move(created));
        }
        index->update(document);
        // The operator adds an empty list for a pair that has no bindings, so there is always
        // something to refer to. A later query may add to the list, so don't hold the reference
        // across one.
        return index->bindingsByCategory_[{category, forTypes}];
    }

private:
    void update(const ADocument& document) {
        const std::vector<ElementId>& all = document.getIdsWithDeleted<ParamBinding>();
        // Takes only the ids after those already seen: if numSeen_ is 3 and there are now 5 ids,
        // the ones at 3 and 4. This relies on the list growing only at its end.
        notIndexed_.insert(notIndexed_.end(), all.begin() + static_cast<std::ptrdiff_t>(numSeen_), all.end());
        numSeen_ = all.size();
        // Keeps the ids of deleted bindings, because a roll-back may restore them.
        std::erase_if(notIndexed_, [&](ElementId id) {
            const auto* binding = document.getElementAs<ParamBinding>(id);
            if (binding)
                bindingsByCategory_[{binding->getBoundCategoryId(), binding->getKind() == ParamBinding::Types}]
                    .push_back(id);
            // Indexed ids leave the waiting list. An id without an element stays and is tried
            // again at the next query.
            return binding != nullptr;
        });
    }

    // The length of the document's list of binding ids at the last update.
    std::size_t numSeen_ = 0;
    std::vector<ElementId> notIndexed_;
    // The key is the category and whether the binding is for types. A binding has no setters for
    // either, so its entry needn't move.
    std::map<std::pair<ElementId, bool>, std::vector<ElementId>> bindingsByCategory_;
};

}    // namespace

std::vector<ElementId> getBoundParameters(const ADocument& document, ElementId category, bool forTypes) {
    std::vector<ElementId> ids;
    // Looks up each element again, because the index may hold ids of bindings deleted since. A
    // parameter with two bindings to the category is listed twice.
    for (ElementId id : BindingIndex::find(document, category, forTypes))
        if (const auto* binding = document.getElementAs<ParamBinding>(id)) ids.push_back(binding->getParameterId());
    return ids;
}

bool isParameterBound(const ADocument& document, ElementId parameter, ElementId category, bool forTypes) {
    // This also turns away the invalid id, -1.
    if (parameter.asInt() <= 0) return false;    // built-in parameters have no bindings
    const std::vector<ElementId> bound = getBoundParameters(document, category, forTypes);
    return std::find(bound.begin(), bound.end(), parameter) != bound.end();
}
