#include "app/exporter/ImportedProperties.h"

#include "ExporterIFCUtils.h"
#include "IFCLabel.h"
#include "IFCValue.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"

namespace {

// From feet and radians back to the units of the file.
double toFileUnit(double value, UnitType unit, double scale) {
    switch (unit) {
    case UnitType::Length: return value * scale;
    case UnitType::Area: return value * scale * scale;
    case UnitType::Volume: return value * scale * scale * scale;
    case UnitType::Angle: return value * 180 / kPi;
    default: return value;
    }
}

IFCValue createValue(const ParamDef& def, const ParameterValue& value, double scale) {
    IFCValue written;
    if (def.propertyType.compareNoCase("IfcLogical") == 0) {
        EDMSelect logical(value.asInteger() ? IFCLogical::True : IFCLogical::False);
        logical.setSimpleType(def.propertyType);
        return IFCValue(logical);
    }
    const auto type = [&](const char* otherwise) { return def.propertyType.empty() ? AString(otherwise) : def.propertyType; };
    if (value.isString()) written.createSimpleSelectType(type("IfcText"), value.asString());
    else if (value.isDouble()) written.createSimpleSelectType(type("IfcReal"), toFileUnit(value.asDouble(), def.unit, scale));
    else if (def.type == ParamType::YesNo) written.createSimpleSelectType(type("IfcBoolean"), EDMBoolean(value.asInteger() != 0));
    else if (value.isInteger()) written.createSimpleSelectType(type("IfcInteger"), value.asInteger());
    return written;
}

}  // namespace

void ImportedProperties::add(const Element& element, const IFCAnyHandle& object) {
    const ADocument& document = *element.getDocument();
    struct Found { AString key; crs::Set<IFCAnyHandle> properties; };
    std::map<AString, Found> found;
    for (const ElementId id : element.publicListParams()) {
        const ParamDef* const def = getParamDef(document, id);
        const auto value = def && !def->propertySet.empty() ? element.getParameterValue(id) : std::nullopt;
        if (!value) continue;
        const IFCValue written = createValue(*def, *value, session_.getLinearScale());
        if (!written.hasValue()) continue;
        const AString text = value->isString() ? value->asString() : value->isDouble() ? AString::format("%.17g", value->asDouble()) : AString::format("%d", value->asInteger());
        const AString key = AString::format("%s\n%s\n%s", def->caption, def->propertyType, text);
        IFCAnyHandle& property = properties_[key];
        if (!property.hasValue()) property = session_.getFileOwner().createPropertySingleValue(def->caption, {}, written, {});
        Found& set = found[def->propertySet];
        set.key += key + AString("\n\n");
        set.properties.insert(property);
    }
    for (auto& [name, set] : found) {
        Set& shared = sets_[name + AString("\n") + set.key];
        shared.name = name;
        shared.properties = std::move(set.properties);
        shared.objects.insert(object);
    }
}

void ImportedProperties::write() {
    IFCFileOwner& file = session_.getFileOwner();
    const IFCAnyHandle history = session_.getOwnerHistoryHndForAPI();
    for (const auto& [key, set] : sets_)
        file.createRelDefinesByProperties(ExporterIFCUtils::createGUID(), history,
                                          file.createPropertySet(ExporterIFCUtils::createGUID(), history, set.name, {}, set.properties), set.objects);
}
