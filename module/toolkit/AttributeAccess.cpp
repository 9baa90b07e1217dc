// Reads and writes attributes with a single value: `get` and `set` of IFCAnyHandle. A large file has millions of
// attributes, so most functions make only one toolkit call.
#include <string>

#include "EDMSelect.h"
#include "IFCAnyHandle.h"
#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "IFCValue.h"
#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

// Reads the attribute, and returns whether `out` was filled.
template <class T>
bool read(const IFCAnyHandle& entity, const IFCName& attribute, SdaiKind kind, T& out,
          EDMCodes accepted = kValueUnset) {
    sdaiGetAttrBN(entity.id(), attribute.text(), kind, &out);
    return checkEDMError(accepted) == sdaiOK;
}

void write(const IFCAnyHandle& entity, const IFCName& attribute, SdaiKind kind, const void* value,
           const char* operation) {
    sdaiPutAttrBN(entity.id(), attribute.text(), kind, value);
    if (checkEDMError()) dbgWarn("IFC: EDM: error in %s", operation);
}

void unset(const IFCAnyHandle& entity, const IFCName& attribute, const char* operation) {
    sdaiUnsetAttrBN(entity.id(), attribute.text());
    if (checkEDMError()) dbgWarn("IFC: EDM: error in %s", operation);
}

void write(const IFCAnyHandle& entity, const IFCName& attribute, const EDMSelect& value, const char* operation) {
    if (!value.getHasValue()) return unset(entity, attribute, operation);
    write(entity, attribute, sdaiSELECT, &value.getSelect(), operation);
}

}    // namespace

// --- reading ---------------------------------------------------------------------------------------------------------

void IFCAnyHandle::get(const IFCName& attribute, IFCAnyHandle& out) const {
    SdaiInstance instance = 0;
    if (read(*this, attribute, sdaiINSTANCE, instance)) out.setHandle(instance);
}

void IFCAnyHandle::get(const IFCName& attribute, EDMInteger& out) const {
    int value = 0;
    if (read(*this, attribute, sdaiINTEGER, value)) out = EDMInteger(value);
}

void IFCAnyHandle::get(const IFCName& attribute, EDMReal& out) const {
    double value = 0.0;
    if (read(*this, attribute, sdaiREAL, value)) out = EDMReal(value);
}

void IFCAnyHandle::getIfExist(const IFCName& attribute, EDMReal& out) const {
    double value = 0.0;
    if (read(*this, attribute, sdaiREAL, value, kValueUnsetOrNameUnknown)) out = EDMReal(value);
}

void IFCAnyHandle::get(const IFCName& attribute, EDMBoolean& out) const {
    int code = 0;
    if (read(*this, attribute, sdaiBOOLEAN, code)) out = EDMBoolean(code == 2);
}

void IFCAnyHandle::get(const IFCName& attribute, EDMString& out) const {
    EDMAllocated<char> text;
    if (read(*this, attribute, sdaiSTRING, text.data) && text.data) out = EDMString(text.data);
}

void IFCAnyHandle::getEnum(const IFCName& attribute, EDMString& out) const {
    const char* literal = nullptr;    // owned by the toolkit
    if (read(*this, attribute, sdaiENUM, literal) && literal) out = EDMString(literal);
}

void IFCAnyHandle::get(const IFCName& attribute, EDMSelect& out) const {
    EDMAllocatedRecord value;
    if (read(*this, attribute, sdaiSELECT, value.data)) out = EDMSelect(value.record);
}

void IFCAnyHandle::get(const IFCName& attribute, IFCHandleOrValue& out) const {
    EDMAllocatedRecord value;
    if (read(*this, attribute, sdaiSELECT, value.data)) out = IFCHandleOrValue(EDMSelect(value.record));
}

void IFCAnyHandle::get(const IFCName& attribute, bool& out) const {
    int code = 0;
    if (read(*this, attribute, sdaiBOOLEAN, code, {})) out = code == 2;
    else dbgWarn("value unset in get (bool) - use EDMBoolean instead.");
}

void IFCAnyHandle::get(const IFCName& attribute, double& out) const {
    double value = 0.0;
    if (read(*this, attribute, sdaiREAL, value, {})) out = value;
    else dbgWarn("IFC: EDM: value unset in get (double) - please use EDMReal");
}

void IFCAnyHandle::get(const IFCName& attribute, AString& out) const {
    EDMString text;
    get(attribute, text);
    if (text.hasValue()) out = text.toAString();
    else dbgWarn("IFC: unset string - please use EDMString");
}

void IFCAnyHandle::getEnum(const IFCName& attribute, AString& out) const {
    EDMString literal;
    getEnum(attribute, literal);
    if (literal.hasValue()) out = literal.toAString();
    else dbgWarn("IFC: unset string in getEnum - please use EDMString");
}

IFCAnyHandle IFCAnyHandle::get(const IFCName& attribute) const {
    IFCAnyHandle instance;
    get(attribute, instance);
    return instance;
}

AString IFCAnyHandle::getString(const IFCName& attribute) const {
    EDMAllocated<char> text;
    return read(*this, attribute, sdaiSTRING, text.data) ? AString(text.data) : AString();
}

AString IFCAnyHandle::getEnum(const IFCName& attribute) const {
    EDMString literal;
    getEnum(attribute, literal);
    return literal.toAString();
}

double IFCAnyHandle::getReal(const IFCName& attribute, IfUnset ifUnset) const {
    EDMReal value;
    get(attribute, value);
    if (!value.hasValue() && ifUnset == IfUnset::Warn)
        dbgWarn("IFC: %s not set, returning default value 0.0.", attribute.text());
    return value.value;
}

// --- writing ---------------------------------------------------------------------------------------------------------

void IFCAnyHandle::set(const IFCName& attribute, int value) const {
    write(*this, attribute, sdaiINTEGER, &value, "set(int)");
}

void IFCAnyHandle::set(const IFCName& attribute, bool value) const {
    const int code = EDMBoolean(value).code;
    write(*this, attribute, sdaiBOOLEAN, &code, "set(bool)");
}

void IFCAnyHandle::set(const IFCName& attribute, double value) const {
    write(*this, attribute, sdaiREAL, &value, "set(double)");
}

void IFCAnyHandle::set(const IFCName& attribute, const AString& text) const {
    set(attribute, IFCCharBuffer(text).text());
}

void IFCAnyHandle::set(const IFCName& attribute, const char* utf8) const {
    if (utf8) write(*this, attribute, sdaiSTRING, utf8, "set(AString)");
}

void IFCAnyHandle::set(const IFCName& attribute, const IFCAnyHandle& instance) const {
    if (instance.hasValue()) write(*this, attribute, sdaiINSTANCE, &instance.instance_, "set(IFCAnyHandle)");
    else ::unset(*this, attribute, "set(IFCAnyHandle)");
}

void IFCAnyHandle::set(const IFCName& attribute, const EDMInteger& value) const {
    if (value.hasValue()) write(*this, attribute, sdaiINTEGER, &value.value, "set(EDMInteger)");
}

void IFCAnyHandle::set(const IFCName& attribute, const EDMReal& value) const {
    if (value.hasValue()) write(*this, attribute, sdaiREAL, &value.value, "set(EDMReal)");
}

void IFCAnyHandle::set(const IFCName& attribute, const EDMBoolean& value) const {
    if (value.hasValue()) write(*this, attribute, sdaiBOOLEAN, &value.code, "set(EDMBoolean)");
}

void IFCAnyHandle::set(const IFCName& attribute, const EDMLogical& value) const {
    if (value.hasValue()) write(*this, attribute, sdaiLOGICAL, &value.code, "set(EDMLogical)");
}

void IFCAnyHandle::set(const IFCName& attribute, const IFCLabel& label) const {
    if (label.hasValue()) write(*this, attribute, sdaiSTRING, label.text(), "set(IFCLabel)");
}

void IFCAnyHandle::set(const IFCName& attribute, const EDMSelect& value) const {
    try {
        setAttribute(attribute, value);
    } catch (const InvalidOperationException& refusal) {
        dbgWarn("%s", refusal.message());
        dbgWarn("IFC: EDM: error in set(EDMSelect)");
    }
}

void IFCAnyHandle::set(const IFCName& attribute, const IFCValue& value) const {
    if (value.hasValue()) write(*this, attribute, *value.getEDMVal(), "set(IFCValue)");
}

void IFCAnyHandle::set(const IFCName& attribute, const IFCHandleOrValue& value) const {
    if (!value.hasValue()) return;
    if (value.getHandle().hasValue()) write(*this, attribute, EDMSelect(value.getHandle()), "set(IFCHandleOrValue)");
    else set(attribute, value.getValue());
}

// Writes only the number, without the name of its type.
void IFCAnyHandle::set(const IFCName& attribute, const IFCMeasureValue& value) const {
    if (value.hasValue()) write(*this, attribute, EDMSelect(value.getValue().value), "set(IFCMeasureValue)");
}

void IFCAnyHandle::setValueNoType(const IFCName& attribute, const IFCValue& value) const {
    if (!value.hasValue()) return;
    EDMSelect untyped = *value.getEDMVal();
    untyped.clearTypes();
    write(*this, attribute, untyped, "set(ValueNoType)");
}

void IFCAnyHandle::setEnum(const IFCName& attribute, const AString& literal) const {
    setEnum(attribute, IFCCharBuffer(literal).text());
}

void IFCAnyHandle::setEnum(const IFCName& attribute, const char* literal) const {
    if (literal && *literal) write(*this, attribute, sdaiENUM, literal, "setEnum(AString)");
}
