// An optional number in the file's unit, for measures that an entity may lack.
//
//   writeDoor(IFCMeasureValue::create(2.1), IFCMeasureValue());    // the width is unknown
#pragma once

#include "EDMValues.h"

class IFCMeasureValue {
public:
    IFCMeasureValue() = default;
    explicit IFCMeasureValue(const EDMReal& value) : value_(value) {}
    static IFCMeasureValue create() { return {}; }
    static IFCMeasureValue create(double value) { return IFCMeasureValue(EDMReal(value)); }

    bool hasValue() const { return value_.hasValue(); }
    const EDMReal& getValue() const { return value_; }
    EDMReal& getValueForWrite() { return value_; }
    void setValue(const EDMReal& value) { value_ = value; }

    IFCMeasureValue* __cloneForAPIOnly() const { return new IFCMeasureValue(*this); }

private:
    EDMReal value_;
};
