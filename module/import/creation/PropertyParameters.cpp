#include "module/import/creation/PropertyParameters.h"

#include <cmath>

#include "host/base/Exceptions.h"
#include "host/base/Numbers.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"
#include "module/common/HostParameterNames.h"
#include "module/common/HostProperties.h"
#include "module/import/creation/PropertyMap.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/UnitReader.h"

namespace {

using ScaleGetter = double (ImportSession::*)() const;

// The measures for which the host has units. Others are stored as plain numbers: masses, for example, in SI units, as
// in exported files.
constexpr struct MeasureRow {
    const char* type;
    UnitType unit;
    ScaleGetter getScale;
} kMeasures[] = {
    {"IfcLengthMeasure", UnitType::Length, &ImportSession::getLengthScale},
    {"IfcPositiveLengthMeasure", UnitType::Length, &ImportSession::getLengthScale},
    {"IfcAreaMeasure", UnitType::Area, &ImportSession::getAreaScale},
    {"IfcVolumeMeasure", UnitType::Volume, &ImportSession::getVolumeScale},
    {"IfcPlaneAngleMeasure", UnitType::Angle, &ImportSession::getAngleScale},
    {"IfcPositivePlaneAngleMeasure", UnitType::Angle, &ImportSession::getAngleScale},
    {"IfcThermodynamicTemperatureMeasure", UnitType::Temperature, nullptr},
    {"IfcThermalTransmittanceMeasure", UnitType::HeatTransferCoefficient, nullptr},
};

const MeasureRow* findMeasure(const AString& type) {
    static const auto kRowsByType = [] {
        std::map<AString, const MeasureRow*, AStringLessNoCase> rows;
        for (const MeasureRow& row : kMeasures) rows.emplace(row.type, &row);
        return rows;
    }();
    const auto found = kRowsByType.find(type);
    return found == kRowsByType.end() ? nullptr : found->second;
}

// Returns the value's type, or an empty text if it has none or several.
AString typeOf(const EDMSelect& value) {
    try {
        return value.hasTypes() ? value.getSimpleType() : AString();
    } catch (const InvalidOperationException&) {
        return {};
    }
}

// Converts the value, and sets the kind of parameter that can hold it. Returns nothing for entities, lists and infinite
// numbers.
std::optional<ParameterValue> convertMeasureToParamValue(const ImportSession& session, const EDMSelect& value,
                                                         ParamDef& def) {
    def.propertyType = typeOf(value);
    switch (value.getPrimitiveType()) {
        case IFCDataPrimitiveType::Integer: def.type = ParamType::Integer; return ParameterValue(value.asInteger());
        case IFCDataPrimitiveType::Boolean: def.type = ParamType::YesNo; return ParameterValue(int(value.asBoolean()));
        case IFCDataPrimitiveType::Logical:
            def.type = ParamType::YesNo;
            return ParameterValue(
                value.asLogical() == IFCLogical::Unknown ? kUnknownYesNo : int(value.asLogical() == IFCLogical::True));
        case IFCDataPrimitiveType::String:
        case IFCDataPrimitiveType::Binary:
        case IFCDataPrimitiveType::Enumeration: def.type = ParamType::Text; return ParameterValue(value.asString());
        case IFCDataPrimitiveType::Real: break;
        default: return std::nullopt;
    }
    def.type = ParamType::Value;
    double number = value.asDouble();
    const MeasureRow* const row = findMeasure(def.propertyType);
    if (row) def.unit = row->unit;
    if (row && row->getScale) number *= (session.*row->getScale)();
    else if (def.unit == UnitType::Temperature) number = AUnits::fromDisplayUnits(number, session.getTemperatureUnit());
    else if (const double scale = getScaleOfMeasure(session, def.propertyType); scale != 1)
        number = roundToDigits(number * scale);
    if (!std::isfinite(number)) return std::nullopt;
    return ParameterValue(number);
}

ParamDef createParamDefFromKey(const AString& key) {
    const std::size_t colon = key.find(u':');
    if (colon == AString::npos || colon == 0) return {.caption = key, .group = PG_IFC};
    return {.caption = key.mid(colon + 1), .group = PG_IFC, .propertySet = restoreColons(key.left(colon))};
}

}    // namespace

void PropertyParameters::setParametersFromPropertyMap(Element& element, const IFCPropertyMap& properties) {
    if (properties.getValues().empty()) return;
    if (!parameters_) parameters_.emplace(*session_.getDocument());
    const Owner owner{element.getCategoryId(), elementCast<const ElementType>(&element) != nullptr};
    const auto store = [&](const AString& key, const IFCValue& property, const HostParameterName* name) {
        if (write(element, owner, key, name, *property.getEDMVal()))
            session_.getWarnings().addOrAppendUserWarning(loadAndFormatResourceString(IDS_IFC_PROPERTY_LOST),
                                                          AString::format(" \"%s\"", restoreColons(key)));
    };
    std::vector<std::pair<const IFCPropertyMap::Values::value_type*, const HostParameterName*>> renamed;
    for (const auto& entry : properties.getValues()) {
        if (!entry.second.hasValue()) continue;
        if (const HostParameterName* const name = findHostParameterName(entry.first))
            renamed.emplace_back(&entry, name);
        else store(entry.first, entry.second, nullptr);
    }
    // Properties that have another name in the host come last, because they may refer to one that is stored under that
    // name.
    for (const auto& [entry, name] : renamed) store(entry->first, entry->second, name);
}

ElementId PropertyParameters::findOrSetParameterByHostName(Element& element, const Owner& owner,
                                                           const HostParameterName& name, ParamDef& property,
                                                           const ParameterValue& value) const {
    const bool lacksUnit = name.unit == UnitType::Temperature && property.unit == UnitType::Number && value.isDouble();
    const ParameterValue expected =
        lacksUnit ? ParameterValue(AUnits::fromDisplayUnits(value.asDouble(), session_.getTemperatureUnit())) : value;
    const ADocument& document = *session_.getDocument();
    const ElementId userParameter = parameters_->findUserParameter(name.parameter);
    const ParamDef* const userDef = getParamDef(document, userParameter);
    const bool isSameKind =
        userDef && userDef->unit == name.unit && userDef->getStorageType() == expected.getStorageType();
    if (isSameKind && parameters_->isBound(userParameter, owner.category, owner.isType))
        (void)element.addParam(userParameter, expected);    // fails if the element has it already

    ElementId found;
    element.findParamWithValue([&](ElementId id) {
        const ParamDef* const def = getParamDef(document, id);
        if (!def || def->unit != name.unit || def->caption != name.parameter) return false;
        const auto present = element.getParameterValue(id);
        const bool isSame = present->isDouble() && expected.isDouble()
                                ? std::abs(present->asDouble() - expected.asDouble()) < 1e-6
                                : present == expected;
        if (isSame) found = id;
        return isSame;
    });
    if (found.isValid()) property.unit = name.unit;
    return found;
}

Err PropertyParameters::write(Element& element, const Owner& owner, const AString& key, const HostParameterName* name,
                              const EDMSelect& property) {
    ParamDef def = createParamDefFromKey(key);
    std::optional<ParameterValue> value = convertMeasureToParamValue(session_, property, def);
    if (!value) return kUnsupported;
    // If users have defined a suitable parameter of this name, it gets the value, unless it already has another one.
    const ElementId userParameter = parameters_->findUserParameter(def.caption);
    const ParamDef* const userDef = getParamDef(*session_.getDocument(), userParameter);
    const bool hasUnit = def.type == ParamType::Value;    // lengths and plain numbers differ only in their unit
    const bool isSameKind = userDef && userDef->type == def.type && (!hasUnit || userDef->unit == def.unit);
    const bool isBound = isSameKind && parameters_->isBound(userParameter, owner.category, owner.isType);
    const bool isValueSet =
        isBound && (element.addParam(userParameter, *value) == 0 || element.getParameterValue(userParameter) == value);
    if (isValueSet && def.propertySet.empty()) return 0;
    // If another parameter holds the value, the property's own parameter only refers to that one. Exports need it to
    // write the property in its set.
    ElementId equivalent = isValueSet ? userParameter : findOrSetEquivalentParameter(element, def, *value);
    if (!equivalent.isValid() && name) equivalent = findOrSetParameterByHostName(element, owner, *name, def, *value);
    if (equivalent.isValid()) {
        def.type = ParamType::FamilyType;    // there is no ParamType for references to parameters
        value.emplace(equivalent);
    }
    const ElementId parameter = parameters_->getOrCreate(def, owner.category, owner.isType);
    return element.addParam(parameter, *value) ? element.setParameterValue(parameter, *value) : 0;
}
