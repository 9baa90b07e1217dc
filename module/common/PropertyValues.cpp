#include "module/common/PropertyValues.h"

#include <cmath>

#include "ExporterIFC.h"
#include "IFCFileOwner.h"
#include "IFCLabel.h"
#include "IFCValue.h"
#include "host/base/Diagnostics.h"
#include "host/base/Numbers.h"
#include "host/document/model/Parameters.h"
#include "module/common/ElementParameters.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/PublicCall.h"

namespace {

IFCAnyHandle createSingleValue(IFCFileOwner& file, const AString& name, const IFCValue& value) {
    return file.createPropertySingleValue(name, IFCLabel(), value, IFCAnyHandle());
}

}  // namespace

// --- from a value ----------------------------------------------------------------------------------------------------

IFCAnyHandle createLabelProperty(IFCFileOwner& file, const AString& name, const AString& text) {
    return createSingleValue(file, name, IFCValue::createAsLabel(text));
}

IFCAnyHandle createIdentifierProperty(IFCFileOwner& file, const AString& name, const AString& text) {
    return createSingleValue(file, name, IFCValue::createAsIdentifier(text));
}

IFCAnyHandle createRealProperty(IFCFileOwner& file, const AString& name, double value) {
    return createSingleValue(file, name, IFCValue::createAsReal(value));
}

IFCAnyHandle createAreaMeasureProperty(IFCFileOwner& file, const AString& name, double value) {
    return createSingleValue(file, name, IFCValue::createAsAreaMeasure(withoutNoise(value)));
}

IFCAnyHandle createVolumeMeasureProperty(IFCFileOwner& file, const AString& name, double value) {
    return createSingleValue(file, name, IFCValue::createAsVolumeMeasure(withoutNoise(value)));
}

IFCAnyHandle createPlaneAngleMeasureProperty(IFCFileOwner& file, const AString& name, double value) {
    return createSingleValue(file, name, IFCValue::createAsPlaneAngleMeasure(roundMeasure(value)));
}

IFCAnyHandle createPositiveLengthMeasureProperty(IFCFileOwner& file, const AString& name, double value) {
    if (value > kTolerance) return createSingleValue(file, name, IFCValue::createAsPositiveLengthMeasure(roundMeasure(value)));
    dbgWarn("IFC: Non-positive value passed to createPositiveLengthMeasureProperty.");
    return createSingleValue(file, name, IFCValue::createAsLengthMeasure(roundMeasure(value)));
}

// --- shared ----------------------------------------------------------------------------------------------------------

using PropertyCache = EntityCache<AString, AStringLessNoCase>;

IFCAnyHandle createBooleanPropertyWithCache(IFCFileOwner& file, const AString& name, int value) {
    static PropertyCache properties[2];
    const bool isTrue = value != 0;
    return properties[isTrue].findOrCreate(
        file, name, [&] { return createSingleValue(file, name, IFCValue::createAsBoolean(isTrue)); });
}

IFCAnyHandle createIntegerPropertyWithCache(IFCFileOwner& file, const AString& name, int value) {
    static PropertyCache zeros;
    const auto createNew = [&] { return createSingleValue(file, name, IFCValue::createAsInteger(value)); };
    return value == 0 ? zeros.findOrCreate(file, name, createNew) : createNew();
}

IFCAnyHandle createLengthMeasurePropertyWithCache(IFCFileOwner& file, const AString& name, double value) {
    static PropertyCache properties[2];
    for (const int shared : {0, 1}) {
        if (!(std::abs(value - shared) <= kTolerance)) continue;    // no number is neither
        return properties[shared].findOrCreate(
            file, name, [&] { return createSingleValue(file, name, IFCValue::createAsLengthMeasure(shared)); });
    }
    return createSingleValue(file, name, IFCValue::createAsLengthMeasure(roundMeasure(value)));
}

// --- from parameters -------------------------------------------------------------------------------------------------

IFCAnyHandle createTextPropertyFromElement(CreateTextProperty& create, IFCFileOwner& file, const AString& name, const Element* element,
                                           const ElementType* type, const AString& parameter, ElementId namesake, ElementId ofType) {
    std::optional<AString> text = getStringParameterByName(element, type, parameter);
    if (!text && parameter != name) text = getStringParameterByName(element, type, name);
    if (const ParamDef* const ofHost = text ? nullptr : findBuiltInParamDef(namesake)) text = getStringParameterByName(element, type, ofHost->caption);
    if (!text && type && ofType.isValid()) {
        const std::optional<ParameterValue> own = type->getParameterValue(ofType);
        text = own ? own->asString() : AString();
    }
    return text ? create(file, name, *text) : IFCAnyHandle();
}

// --- for external exporters ------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createStringProperty(const AString& name, const AString& value) {
    requireTransaction(isTransactionStarted());
    return createLabelProperty(*this, name, value);
}

IFCAnyHandle IFCFileOwner::createIntegerProperty(const ExporterIFC* exporterIFC, const AString& name, int value) {
    requireTransaction(isTransactionStarted());
    return exporterIFC ? createIntegerPropertyWithCache(*this, name, value)
                       : createSingleValue(*this, name, IFCValue::createAsInteger(value));
}
