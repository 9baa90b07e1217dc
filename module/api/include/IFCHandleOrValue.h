// The value of a select that accepts both entities and simple values, such as the trimming point of a curve. It holds
// one of the two, or nothing.
//
//   Arr<IFCHandleOrValue> trims;
//   curve.get("Trim1", trims);
//   if (trims[0].getHandle().hasValue()) use(trims[0].getHandle());
//   else use(trims[0].getValue().getEDMVal()->asDouble());
#pragma once

#include "IFCAnyHandle.h"
#include "IFCValue.h"

class IFCHandleOrValue {
public:
    IFCHandleOrValue() = default;
    explicit IFCHandleOrValue(const IFCAnyHandle& handle) : handle_(handle) {}
    explicit IFCHandleOrValue(const IFCValue& value) : value_(value) {}
    explicit IFCHandleOrValue(const EDMSelect& member) {
        if (member.getPrimitiveType() == IFCDataPrimitiveType::Instance) handle_ = member.asInstance();
        else value_.setEDMVal(member);
    }

    IFCHandleOrValue(const IFCHandleOrValue&) = default;
    IFCHandleOrValue& operator=(const IFCHandleOrValue& other) {
        const IFCAnyHandle handle = other.handle_;
        setValue(other.value_);
        handle_ = handle;
        return *this;
    }

    bool hasValue() const { return handle_.hasValue() || (value_.hasValue() && value_.getEDMVal()->getHasValue()); }
    const IFCAnyHandle& getHandle() const { return handle_; }
    const IFCValue& getValue() const { return value_; }

    // Each replaces the previous content.
    void setHandle(const IFCAnyHandle& handle) {
        handle_ = handle;
        value_.unset();
    }
    void setValue(const IFCValue& value) {
        if (value.hasValue()) value_ = value;
        else value_.unset();
        handle_.unset();
    }

private:
    IFCAnyHandle handle_;
    IFCValue value_;
};
