#include "module/import/creation/PropertyMap.h"

namespace {

template <class Map, class Value>
Err find(const Map& map, const AString& key, Value& value) {
    const auto found = map.find(key);
    if (found == map.end()) return 1;
    value = found->second;
    return 0;
}

// Keys that begin alike are neighbours, whatever their case.
template <class Map>
void eraseBeginning(Map& map, const AString& prefix) {
    const auto first = map.lower_bound(prefix);
    auto last = first;
    while (last != map.end() && last->first.left(prefix.length()).compareNoCase(prefix) == 0) ++last;
    map.erase(first, last);
}

}  // namespace

Err IFCPropertyMap::getValue(const AString& key, IFCValue& value) const { return find(values_, key, value); }
Err IFCPropertyMap::getPropertySetId(const AString& set, int& stepId) const { return find(sets_, set, stepId); }

void IFCPropertyMap::erase(const AString& key) {
    values_.erase(key);
    sets_.erase(key);
}

void IFCPropertyMap::erasePrefix(const AString& prefix) {
    eraseBeginning(values_, prefix);
    eraseBeginning(sets_, prefix);
}

bool getBoolPropertyValue(const AString& key, bool defaultValue, const IFCPropertyMap& properties) {
    IFCValue value;
    if (properties.getValue(key, value) || !value.hasValue()) return defaultValue;
    switch (const EDMSelect& select = *value.getEDMVal(); select.getPrimitiveType()) {
        case IFCDataPrimitiveType::Boolean: return select.asBoolean();
        case IFCDataPrimitiveType::Logical: return select.asLogical() == IFCLogical::True;
        default: return false;
    }
}
