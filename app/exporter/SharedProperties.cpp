#include "app/exporter/SharedProperties.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>

#include "EDMSelect.h"
#include "IFCAggregate.h"
#include "IFCFileOwner.h"

namespace {

using Duplicates = std::map<IFCAnyHandle, IFCAnyHandle>;    // from each duplicate to the entity that is kept

std::vector<IFCAnyHandle> listEntities(const IFCFileOwner& file, IFCEntityType type) {
    std::vector<IFCAnyHandle> all;
    file.getEDMModel().getEntityList(type, all, IFCSubtypes::Include);
    return all;
}

AString asText(const EDMSelect& value) {
    switch (value.getPrimitiveType()) {
        case IFCDataPrimitiveType::Integer: return AString::format("%d", value.asInteger());
        case IFCDataPrimitiveType::Real: return {};    // see PropertiesByNumber
        case IFCDataPrimitiveType::Boolean: return value.asBoolean() ? "true" : "false";
        case IFCDataPrimitiveType::Logical: return AString::format("%d", static_cast<int>(value.asLogical()));
        default: return value.asString();
    }
}

// Finds properties with equal numbers. Computed numbers may differ in their last digits.
class PropertiesByNumber {
public:
    IFCAnyHandle findOrAdd(double number, const IFCAnyHandle& property) {
        if (!std::isfinite(number)) return property;
        const double tolerance = 1e-12 * std::abs(number);
        const auto candidate = properties_.lower_bound(number - tolerance);
        return candidate != properties_.end() && candidate->first <= number + tolerance
                   ? candidate->second
                   : properties_.emplace_hint(candidate, number, property)->second;
    }

private:
    std::map<double, IFCAnyHandle> properties_;
};

Duplicates findEqualProperties(const IFCFileOwner& file) {
    Duplicates duplicates;
    std::set<IFCAnyHandle> parts;    // the parts of complex properties aren't shared
    for (const IFCAnyHandle& whole : listEntities(file, IFCEntityType::IfcComplexProperty))
        whole.get("HasProperties", parts);
    std::unordered_map<AString, PropertiesByNumber> firstProperties;
    for (const IFCAnyHandle& property : listEntities(file, IFCEntityType::IfcPropertySingleValue)) {
        EDMSelect value;
        property.get("NominalValue", value);
        const bool canBeShared =
            value.getHasValue() && value.hasTypes() && !property.get("Unit").hasValue() && !isMeasured(value);
        if (!canBeShared || parts.contains(property)) continue;
        const AString key =
            AString::format("%s\n%s\n%s", property.getString("Name"), value.getSimpleType(), asText(value));
        const bool isReal = value.getPrimitiveType() == IFCDataPrimitiveType::Real;
        const IFCAnyHandle first = firstProperties[key].findOrAdd(isReal ? value.asDouble() : 0, property);
        if (first != property) duplicates[property] = first;
    }
    return duplicates;
}

// Finds sets that can be replaced by an earlier, equal one. Replaces duplicate properties in all other sets.
Duplicates replacePropertiesAndFindEqualSets(const IFCFileOwner& file, const Duplicates& equalProperties,
                                             std::set<IFCAnyHandle>& usedProperties) {
    Duplicates duplicates;
    std::set<IFCAnyHandle> setsOfTypes;    // type objects don't share sets
    for (const IFCAnyHandle& type : listEntities(file, IFCEntityType::IfcTypeObject))
        type.getIfExist("HasPropertySets", setsOfTypes);
    std::map<std::pair<AString, std::set<IFCAnyHandle>>, IFCAnyHandle> firstSets;
    for (const IFCAnyHandle& set : listEntities(file, IFCEntityType::IfcPropertySet)) {
        std::set<IFCAnyHandle> original, properties;
        set.get("HasProperties", original);
        for (const IFCAnyHandle& property : original) {
            const auto duplicate = equalProperties.find(property);
            properties.insert(duplicate == equalProperties.end() ? property : duplicate->second);
        }
        const auto first = setsOfTypes.contains(set)
                               ? firstSets.end()
                               : firstSets.try_emplace({set.getString("Name"), properties}, set).first;
        if (first != firstSets.end() && first->second != set) {
            duplicates[set] = first->second;
            continue;
        }
        if (properties != original) set.set("HasProperties", properties);
        usedProperties.merge(properties);
    }
    return duplicates;
}

}    // namespace

bool isMeasured(const EDMSelect& value) {
    constexpr const char* kMeasures[] = {"IfcLengthMeasure",     "IfcPositiveLengthMeasure",
                                         "IfcPlaneAngleMeasure", "IfcPositivePlaneAngleMeasure",
                                         "IfcAreaMeasure",       "IfcVolumeMeasure"};
    const AString type = value.getSimpleType();
    return std::ranges::any_of(kMeasures, [&](const char* measure) { return type.compareNoCase(measure) == 0; });
}

void shareEqualProperties(const IFCFileOwner& file) {
    std::set<IFCAnyHandle> usedProperties;
    for (const IFCAnyHandle& whole : listEntities(file, IFCEntityType::IfcComplexProperty))
        whole.get("HasProperties", usedProperties);
    const Duplicates duplicateSets = replacePropertiesAndFindEqualSets(file, findEqualProperties(file), usedProperties);
    struct Relation {
        IFCAnyHandle handle;
        std::set<IFCAnyHandle> objects;
        bool hasGrown = false;
    };
    std::map<IFCAnyHandle, Relation> relations;    // by property set or quantity set
    std::vector<IFCAnyHandle> superfluous;
    for (const IFCAnyHandle& relation : listEntities(file, IFCEntityType::IfcRelDefinesByProperties)) {
        const IFCAnyHandle set = relation.get("RelatingPropertyDefinition");
        const auto duplicate = duplicateSets.find(set);
        Relation& shared = relations[duplicate == duplicateSets.end() ? set : duplicate->second];
        relation.get("RelatedObjects", shared.objects);
        if (!shared.handle.hasValue()) {
            shared.handle = relation;
            continue;
        }
        shared.hasGrown = true;
        superfluous.push_back(relation);
    }
    for (const auto& [set, relation] : relations)
        if (relation.hasGrown) relation.handle.set("RelatedObjects", relation.objects);
    for (const auto& [duplicate, first] : duplicateSets) superfluous.push_back(duplicate);
    std::ranges::copy_if(listEntities(file, IFCEntityType::IfcPropertySingleValue), std::back_inserter(superfluous),
                         [&](const IFCAnyHandle& property) { return !usedProperties.contains(property); });
    for (IFCAnyHandle& entity : superfluous) entity.Delete();
}
