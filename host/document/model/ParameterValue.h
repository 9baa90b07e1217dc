// The value of a parameter: an integer, a number, a text or an element id.
#pragma once

#include <variant>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

// From Integer on, the numbers follow the order of the alternatives in ParameterValue's variant,
// so neither may be reordered alone.
enum class ParamStorageType { None = 0, Integer = 1, Double = 2, String = 3, ElementId = 4 };

class ParameterValue {
public:
    explicit ParameterValue(int value) : value_(value) {}
    explicit ParameterValue(double value) : value_(value) {}
    explicit ParameterValue(AString value) : value_(std::move(value)) {}
    explicit ParameterValue(ElementId value) : value_(value) {}

    // index() counts from 0: an int gives 0 + 1, Integer, and an ElementId 3 + 1, ElementId.
    ParamStorageType getStorageType() const { return static_cast<ParamStorageType>(value_.index() + 1); }
    bool isInteger() const { return getStorageType() == ParamStorageType::Integer; }
    bool isDouble() const { return getStorageType() == ParamStorageType::Double; }
    bool isString() const { return getStorageType() == ParamStorageType::String; }

    // Return 0, an empty text or -1 if the value is of another kind.
    int asInteger() const { return get<int>(); }
    double asDouble() const { return get<double>(); }
    AString asString() const { return get<AString>(); }
    ElementId asElementId() const { return get<ElementId>(); }

    // Compares the kind first, so the integer 1 and the number 1.0 are different values.
    friend bool operator==(const ParameterValue&, const ParameterValue&) = default;

private:
    // Never converts between kinds: asDouble() on the integer 3 returns 0, not 3. Callers that
    // must tell a real 0 from a mismatch have to check the kind first.
    template <class T>
    T get() const {
        const T* value = std::get_if<T>(&value_);
        return value ? *value : T();
    }

    std::variant<int, double, AString, ElementId> value_;
};

using ParamStorage = ParameterValue;

// This and the structs below only choose a constructor. They add no data, so copying one into a
// plain ParameterValue loses nothing.
struct IntegerParameterValue : ParameterValue {
    explicit IntegerParameterValue(int value) : ParameterValue(value) {}
};
struct DoubleParameterValue : ParameterValue {
    explicit DoubleParameterValue(double value) : ParameterValue(value) {}
};
struct StringParameterValue : ParameterValue {
    explicit StringParameterValue(AString value) : ParameterValue(std::move(value)) {}
};
struct ElementIdParameterValue : ParameterValue {
    explicit ElementIdParameterValue(ElementId value) : ParameterValue(value) {}
};
