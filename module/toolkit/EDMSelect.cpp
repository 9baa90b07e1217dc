#include "EDMSelect.h"

#include "IFCAggregate.h"
#include "module/toolkit/PublicCall.h"
#include "module/toolkit/Session.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

using Type = IFCDataPrimitiveType;

bool isText(Type kind) { return kind == Type::String || kind == Type::Binary || kind == Type::Enumeration; }

Type knownKind(int code) {
    const bool known = (code >= 0 && code <= 6) || code == 8 || code == 9;
    return known ? static_cast<Type>(code) : Type::None;
}

void require(bool kindFits, const char* message, const FunctionId& caller = std::source_location::current()) {
    if (!kindFits) throw InapplicableDataException(caller, message);
}

std::uint32_t findType(const AString& name, const FunctionId& caller = std::source_location::current()) {
    const SdaiInstance type = edmiGetDefinedTypeBN(getCurrentSchemaName(), IFCName(name).text());
    queryAndThrowEDMError(caller);
    return type;
}

template <class... Value>
OwnerReturn<EDMSelect> make(const Value&... value) {
    return OwnerReturn<EDMSelect>(new EDMSelect(value...));
}

template <class Value>
OwnerReturn<EDMSelect> makeOfType(const Value& value, const AString& type,
                                  const FunctionId& caller = std::source_location::current()) {
    return publicCall([&] {
        OwnerReturn<EDMSelect> select = make(value);
        select->setSimpleType(type);
        return select;
    }, caller);
}

}  // namespace

// --- making ----------------------------------------------------------------------------------------------------------

EDMSelect::EDMSelect(const AString& text, Type kind) : EDMSelect(kind, 0) {
    text_ = IFCCharBuffer(text).text();
}

EDMSelect::EDMSelect(const IFCAnyHandle& instance) : EDMSelect(Type::Instance, instance.getHandleAsInteger()) {
    hasValue_ = instance.hasValue();
}

EDMSelect::EDMSelect(const IFCAggregate& aggregate)
    : EDMSelect(Type::Aggregate, static_cast<std::int32_t>(aggregate.getSdaiAggr())) {
    hasValue_ = aggregate.hasValue();
}

EDMSelect::EDMSelect(IFCReferrers referrers) : EDMSelect(Type::Aggregate, 0) {
    hasValue_ = false;
    referrers_ = std::move(referrers);
}

EDMSelect::EDMSelect(const sdai::tSdaiSelect& record) : EDMSelect(knownKind(record.kind), 0) {
    if (kind_ == Type::Real) real_ = record.value.real;
    else if (!isText(kind_)) word_ = record.value.integer;
    else if (record.value.text) text_ = record.value.text;
    types_.assign(record.path, record.path + record.pathCount);
}

OwnerReturn<EDMSelect> EDMSelect::createInteger(int value) { return make(value); }
OwnerReturn<EDMSelect> EDMSelect::createDouble(double value) { return make(value); }
OwnerReturn<EDMSelect> EDMSelect::createBoolean(bool value) { return make(EDMBoolean(value)); }
OwnerReturn<EDMSelect> EDMSelect::createLogical(IFCLogical value) { return make(value); }
OwnerReturn<EDMSelect> EDMSelect::createString(const AString& text) { return make(text); }
OwnerReturn<EDMSelect> EDMSelect::createBinary(const AString& hexadecimal) { return make(hexadecimal, Type::Binary); }
OwnerReturn<EDMSelect> EDMSelect::createEnumeration(const AString& literal) { return make(literal, Type::Enumeration); }
OwnerReturn<EDMSelect> EDMSelect::createIFCAnyHandle(const IFCAnyHandle& instance) { return make(instance); }
OwnerReturn<EDMSelect> EDMSelect::createIFCAggregate(const IFCAggregate& aggregate) { return make(aggregate); }

OwnerReturn<EDMSelect> EDMSelect::createIntegerOfType(int value, const AString& type) {
    return makeOfType(value, type);
}
OwnerReturn<EDMSelect> EDMSelect::createDoubleOfType(double value, const AString& type) {
    return makeOfType(value, type);
}
OwnerReturn<EDMSelect> EDMSelect::createBooleanOfType(bool value, const AString& type) {
    return makeOfType(EDMBoolean(value), type);
}
OwnerReturn<EDMSelect> EDMSelect::createStringOfType(const AString& text, const AString& type) {
    return makeOfType(text, type);
}

// --- the value -------------------------------------------------------------------------------------------------------

void EDMSelect::setPrimitiveType(Type kind) {
    kind_ = knownKind(static_cast<int>(kind));
}

int EDMSelect::asInteger() const {
    require(kind_ == Type::Integer, "The primitive type is not integer.");
    return word_;
}

double EDMSelect::asDouble() const {
    require(kind_ == Type::Real, "The primitive type is not double.");
    return real_;
}

bool EDMSelect::asBoolean() const {
    require(kind_ == Type::Boolean, "The primitive type is not boolean.");
    return word_ == 2;
}

IFCLogical EDMSelect::asLogical() const {
    require(kind_ == Type::Logical, "The primitive type is not logical.");
    return getFromSdaiLogical(word_);
}

AString EDMSelect::asString() const {
    require(isText(kind_), "The primitive type is not string, binary or enumeration.");
    return IFCCharBuffer(text_.c_str()).toAString();
}

IFCAnyHandle EDMSelect::asInstance() const {
    require(kind_ == Type::Instance, "The primitive type is not instance.");
    return IFCAnyHandle(static_cast<std::uint32_t>(word_));
}

OwnerReturn<IFCAggregate> EDMSelect::asAggregate() const {
    require(kind_ == Type::Aggregate, "The primitive type is not aggregate.");
    if (referrers_) return OwnerReturn<IFCAggregate>(new IFCInverseAggregate(referrers_));
    return OwnerReturn<IFCAggregate>(new IFCAggregate(static_cast<std::uint32_t>(word_)));
}

long EDMSelect::getFromIFCLogical(IFCLogical value) {
    const long code = static_cast<long>(value);
    if (code >= 0 && code <= 2) return code;
    dbgWarn("Unknown IFCLogical value.");
    return static_cast<long>(IFCLogical::Unknown);
}

IFCLogical EDMSelect::getFromSdaiLogical(long code) {
    if (code >= 0 && code <= 2) return static_cast<IFCLogical>(code);
    dbgWarn("Unknown SdaiLogical value.");
    return IFCLogical::Unknown;
}

// --- the types that name it ------------------------------------------------------------------------------------------

AString EDMSelect::getSimpleType() const {
    if (types_.empty()) throw InvalidOperationException(FunctionId::here(), "No type assigned.");
    if (types_.size() > 1) throw InvalidOperationException(FunctionId::here(), "It's not a simple type.");
    return getNameOfType(types_.front());
}

void EDMSelect::setSimpleType(const AString& type) {
    types_.clear();
    types_.push_back(findType(type));
}

std::vector<AString> EDMSelect::getTypeList() const {
    if (types_.empty()) throw InvalidOperationException(FunctionId::here(), "No type assigned.");
    if (types_.size() == 1) throw InvalidOperationException(FunctionId::here(), "It's not a complex type.");
    std::vector<AString> names;
    for (const std::uint32_t type : types_) names.push_back(getNameOfType(type));
    return names;
}

void EDMSelect::setTypeList(const std::vector<AString>& types) {
    types_.clear();
    std::vector<std::uint32_t> found;
    for (const AString& type : types) found.push_back(findType(type));
    types_ = std::move(found);
}

// --- comparing and handing over --------------------------------------------------------------------------------------

bool EDMSelect::operator==(const EDMSelect& other) const {
    if (kind_ != other.kind_ || kind_ == Type::None || types_ != other.types_) return false;
    if (kind_ == Type::Real) return real_ == other.real_;
    return isText(kind_) ? text_ == other.text_ : word_ == other.word_;
}

int EDMSelect::getHashCode() const {
    std::size_t value = static_cast<std::size_t>(word_);
    if (kind_ == Type::Real) value = std::hash<double>()(real_);    // the same for 0.0 and -0.0
    if (isText(kind_)) value = std::hash<std::string>()(text_);
    return static_cast<int>(value ^ (value >> 32)) ^ static_cast<int>(kind_) ^ static_cast<int>(types_.size());
}

sdai::tSdaiSelect EDMSelect::getSelect() const {
    sdai::tSdaiSelect record;
    record.kind = static_cast<std::int32_t>(kind_);
    record.pathCount = static_cast<std::int32_t>(types_.size());
    record.path = types_.empty() ? nullptr : const_cast<std::uint32_t*>(types_.data());    // the toolkit only reads
    if (kind_ == Type::Real) record.value.real = real_;
    else if (isText(kind_)) record.value.text = const_cast<char*>(text_.c_str());
    else record.value.integer = word_;
    return record;
}
