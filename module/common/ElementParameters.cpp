#include "module/common/ElementParameters.h"

#include "IFCKeptParameters.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"
#include "module/toolkit/NameMatching.h"

namespace {

using Value = std::optional<ParameterValue>;

bool isUsable(const ParameterValue& value) {
    return value.isInteger() || value.isDouble() || (value.isString() && !value.asString().empty());
}

Value findOn(const Element& element, const ADocument* document, const AString& name) {
    Value other;    // the first outside the group
    for (const ElementId id : element.listParamsWithValue()) {
        const ParamDef* def = document ? getParamDef(*document, id) : findBuiltInParamDef(id);
        if (!def || (other && def->group != PG_IFC) || !namesMatch(def->caption, name)) continue;
        const Value value = element.getParameterValue(id);
        if (!value || !isUsable(*value)) continue;
        if (def->group == PG_IFC) return value;
        other = value;
    }
    return other;
}

}  // namespace

Value getParameterByName(const Element* element, const ElementType* type, const AString& name) {
    const Element* first = element ? element : type;
    if (!first) return {};
    const ADocument* document = first->getDocument();
    if (element) {
        if (const Value value = findOn(*element, document, name)) return value;
    }
    return type ? findOn(*type, document, name) : Value();
}

std::optional<AString> getStringParameterByName(const Element* element, const ElementType* type, const AString& name) {
    const Value value = getParameterByName(element, type, name);
    if (!value || !value->isString()) return {};
    return value->asString();
}

std::optional<int> getIntegerParameterByName(const Element* element, const ElementType* type, const AString& name) {
    const Value value = getParameterByName(element, type, name);
    if (!value || !value->isInteger() ) return {};
    return value->asInteger();
}

std::optional<bool> getYesNoParameterByName(const Element* element, const ElementType* type, const AString& name) {
    const std::optional<int> value = getIntegerParameterByName(element, type, name);
    return value && *value != kUnknownYesNo ? std::optional(*value != 0) : std::nullopt;
}

std::optional<double> getDoubleParameterByName(const Element* element, const ElementType* type, const AString& name) {
    const Value value = getParameterByName(element, type, name);
    if (!value || !value->isDouble()) return {};
    return value->asDouble();
}

std::optional<double> getScaledDoubleParameterByName(double linearScale, const Element* element,
                                                     const ElementType* type, const AString& name) {
    const std::optional<double> feet = getDoubleParameterByName(element, type, name);
    if (!feet) return {};
    return *feet * linearScale;
}

// --- overrides -------------------------------------------------------------------------------------------------------

IFCLabel getStringParameterOverride(const Element& element, const AString& name, const IFCLabel& otherwise) {
    const std::optional<AString> text = getStringParameterByName(&element, nullptr, name);
    return text ? IFCLabel(*text) : otherwise;
}

IFCLabel getNameOverride(const Element& element, const IFCLabel& otherwise) {
    return getStringParameterOverride(element, IFCKept::NameOverride, otherwise);
}

IFCLabel getObjectTypeOverride(const Element& element, const IFCLabel& otherwise) {
    return getStringParameterOverride(element, IFCKept::ObjectType, otherwise);
}

IFCLabel getDescriptionOverride(const Element& element, const IFCLabel& otherwise) {
    return getStringParameterOverride(element, IFCKept::Description, otherwise);
}
