// An optional simple value together with the name of its IFC type, for properties and other selects.
//
//   property.set("NominalValue", IFCValue::createAsLengthMeasure(2.5));
//
// Values aren't scaled or checked: lengths are in the file's unit. An InvalidOperationException is thrown if the
// current schema lacks the type.
#pragma once

#include <memory>

#include "EDMSelect.h"

class QUORBIN_API IFCValue {
public:
    // clang-format off
    static IFCValue createAsLabel(const AString& text)        { return createOfType("IfcLabel", text); }
    static IFCValue createAsIdentifier(const AString& text)   { return createOfType("IfcIdentifier", text); }
    static IFCValue createAsBoolean(bool v)                   { return createOfType("IfcBoolean", EDMBoolean(v)); }
    static IFCValue createAsInteger(int v)                    { return createOfType("IfcInteger", v); }
    static IFCValue createAsReal(double v)                    { return createOfType("IfcReal", v); }
    static IFCValue createAsLengthMeasure(double v)           { return createOfType("IfcLengthMeasure", v); }
    static IFCValue createAsAreaMeasure(double v)             { return createOfType("IfcAreaMeasure", v); }
    static IFCValue createAsVolumeMeasure(double v)           { return createOfType("IfcVolumeMeasure", v); }
    static IFCValue createAsPositiveLengthMeasure(double v)   { return createOfType("IfcPositiveLengthMeasure", v); }
    static IFCValue createAsPlaneAngleMeasure(double v)       { return createOfType("IfcPlaneAngleMeasure", v); }
    static IFCValue createAsPositiveRatioMeasure(double v)    { return createOfType("IfcPositiveRatioMeasure", v); }
    static IFCValue createAsRatioMeasure(double v)            { return createOfType("IfcRatioMeasure", v); }
    static IFCValue createAsNormalisedRatioMeasure(double v)  { return createOfType("IfcNormalisedRatioMeasure", v); }
    static IFCValue createAsParameterValue(double v)          { return createOfType("IfcParameterValue", v); }
    static IFCValue createAsSpecularExponent(double v)        { return createOfType("IfcSpecularExponent", v); }
    // clang-format on

    IFCValue() = default;
    explicit IFCValue(const EDMSelect& value) : select_(value) {}
    IFCValue(const IFCValue& other) = default;
    // Assigning an empty value changes nothing, so callers can assign over a default. unset() clears the value.
    IFCValue& operator=(const IFCValue& other) {
        if (other.select_) select_ = other.select_;
        return *this;
    }

    bool hasValue() const { return select_.has_value(); }
    void unset() { select_.reset(); }

    // Null if there is no value.
    const EDMSelect* getEDMVal() const { return select_ ? &*select_ : nullptr; }
    void setEDMVal(const EDMSelect& value) { select_ = value; }
    // Takes ownership of the value. Null unsets it.
    void setEDMVal(EDMSelect* value) {
        if (value && value == getEDMVal()) return;
        const std::unique_ptr<EDMSelect> owned(value);
        select_ = owned ? std::optional(*owned) : std::nullopt;
    }

    // These set the value and its type, or several nested types, the outermost first. T is AString, int, double or
    // EDMBoolean. If the schema lacks a type, they throw, but keep the value without a type.
    template <class T>
    void createSimpleSelectType(const AString& type, const T& value) {
        select_ = EDMSelect(value);
        select_->setSimpleType(type);
    }
    template <class T>
    void createSelectType(const Arr<AString>& types, const T& value) {
        select_ = EDMSelect(value);
        select_->setTypeList(types);
    }

    IFCValue* __cloneForAPIOnly() const { return new IFCValue(*this); }

private:
    template <class T>
    static IFCValue createOfType(const char* type, const T& value) {
        IFCValue result;
        result.createSimpleSelectType(type, value);
        return result;
    }

    std::optional<EDMSelect> select_;
};
