#include "EDMSelect.h"

#include <utility>

#include "IFCAggregate.h"
#include "module/toolkit/PublicCall.h"
#include "module/toolkit/Session.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

using Type = IFCDataPrimitiveType;

bool isStoredAsText(Type kind) { return kind == Type::String || kind == Type::Binary || kind == Type::Enumeration; }

Type toPrimitiveType(int code) {
    const bool isKnown = (code >= 0 && code <= 6) || code == 8 || code == 9;
    return isKnown ? static_cast<Type>(code) : Type::None;
}

void requireKind(bool kindFits, const char* message, const FunctionId& caller = std::source_location::current()) {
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
    return publicCall(
        [&] {
            OwnerReturn<EDMSelect> select = make(value);
            select->setSimpleType(type);
            return select;
        },
        caller);
}

}    // namespace

// --- making ----------------------------------------------------------------------------------------------------------

EDMSelect::EDMSelect(const AString& text, Type kind) : EDMSelect(kind, 0) { setText(IFCCharBuffer(text).text()); }

EDMSelect::EDMSelect(const IFCAnyHandle& instance) : EDMSelect(Type::Instance, instance.getHandleAsInteger()) {
    hasValue_ = instance.hasValue();
}

EDMSelect::EDMSelect(const IFCAggregate& aggregate)
    : EDMSelect(Type::Aggregate, static_cast<std::int32_t>(aggregate.getSdaiAggr())) {
    hasValue_ = aggregate.hasValue();
    if (const auto* const inverse = dynamic_cast<const IFCInverseAggregate*>(&aggregate))
        referrers_ = inverse->referrers();
}

EDMSelect::EDMSelect(IFCReferrers referrers) : EDMSelect(Type::Aggregate, 0) {
    hasValue_ = false;
    referrers_ = std::move(referrers);
}

EDMSelect::EDMSelect(const sdai::tSdaiSelect& record) : record_(record), hasValue_(true) { copyTextAndTypes(); }

EDMSelect::EDMSelect(const EDMSelect& other)
    : record_(other.record_), hasValue_(other.hasValue_), referrers_(other.referrers_) {
    copyTextAndTypes();
}

EDMSelect& EDMSelect::operator=(const EDMSelect& other) {
    record_ = other.record_;
    hasValue_ = other.hasValue_;
    referrers_ = other.referrers_;
    copyTextAndTypes();
    return *this;
}

EDMSelect& EDMSelect::operator=(EDMSelect&& other) noexcept {
    const bool isOwnText = isStoredAsText(other.getPrimitiveType()) && other.getText() == other.text_.data();
    record_ = std::exchange(other.record_, {});
    hasValue_ = std::exchange(other.hasValue_, false);
    text_ = std::move(other.text_);    // short texts are stored in the string itself, so their address changes
    types_ = std::move(other.types_);
    referrers_ = std::move(other.referrers_);
    if (isOwnText) record_.value.text = text_.data();
    return *this;
}

void EDMSelect::copyTextAndTypes() {
    setTypes({getTypes().begin(), getTypes().end()});
    if (isStoredAsText(getPrimitiveType())) setText(getText());
}

void EDMSelect::setText(std::string text) {
    text_ = std::move(text);
    record_.value.text = text_.data();
}

void EDMSelect::setTypes(std::vector<std::uint32_t> types) {
    types_ = std::move(types);
    record_.path = types_.empty() ? nullptr : types_.data();
    record_.pathCount = static_cast<std::int32_t>(types_.size());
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

Type EDMSelect::getPrimitiveType() const { return toPrimitiveType(record_.kind); }

void EDMSelect::setPrimitiveType(Type kind) {
    const Type old = getPrimitiveType(), next = toPrimitiveType(static_cast<int>(kind));
    record_.kind = static_cast<std::int32_t>(next);
    // The value is only kept if both kinds store it in the same way: as a text, a real or a whole number.
    if (isStoredAsText(old) != isStoredAsText(next) || (old == Type::Real) != (next == Type::Real))
        record_.value = {.real = 0};
}

int EDMSelect::asInteger() const {
    requireKind(getPrimitiveType() == Type::Integer, "The primitive type is not integer.");
    return record_.value.integer;
}

double EDMSelect::asDouble() const {
    requireKind(getPrimitiveType() == Type::Real, "The primitive type is not double.");
    return record_.value.real;
}

bool EDMSelect::asBoolean() const {
    requireKind(getPrimitiveType() == Type::Boolean, "The primitive type is not boolean.");
    return record_.value.integer == 2;
}

IFCLogical EDMSelect::asLogical() const {
    requireKind(getPrimitiveType() == Type::Logical, "The primitive type is not logical.");
    return getFromSdaiLogical(record_.value.integer);
}

AString EDMSelect::asString() const {
    requireKind(isStoredAsText(getPrimitiveType()), "The primitive type is not string, binary or enumeration.");
    return IFCCharBuffer(getText()).toAString();
}

IFCAnyHandle EDMSelect::asInstance() const {
    requireKind(getPrimitiveType() == Type::Instance, "The primitive type is not instance.");
    return IFCAnyHandle(record_.value.id);
}

OwnerReturn<IFCAggregate> EDMSelect::asAggregate() const {
    requireKind(getPrimitiveType() == Type::Aggregate, "The primitive type is not aggregate.");
    if (referrers_) return OwnerReturn<IFCAggregate>(new IFCInverseAggregate(referrers_));
    return OwnerReturn<IFCAggregate>(new IFCAggregate(record_.value.id));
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

// --- the value's types -----------------------------------------------------------------------------------------------

AString EDMSelect::getSimpleType() const {
    if (!hasTypes()) throw InvalidOperationException(FunctionId::here(), "No type assigned.");
    if (getTypes().size() > 1) throw InvalidOperationException(FunctionId::here(), "It's not a simple type.");
    return getNameOfType(getTypes().front());
}

void EDMSelect::setSimpleType(const AString& type) {
    clearTypes();
    setTypes({findType(type)});
}

std::vector<AString> EDMSelect::getTypeList() const {
    if (!hasTypes()) throw InvalidOperationException(FunctionId::here(), "No type assigned.");
    if (getTypes().size() == 1) throw InvalidOperationException(FunctionId::here(), "It's not a complex type.");
    std::vector<AString> names;
    for (const std::uint32_t type : getTypes()) names.push_back(getNameOfType(type));
    return names;
}

void EDMSelect::setTypeList(const std::vector<AString>& types) {
    clearTypes();
    std::vector<std::uint32_t> typeIds;
    for (const AString& type : types) typeIds.push_back(findType(type));
    setTypes(std::move(typeIds));
}

// --- comparing -------------------------------------------------------------------------------------------------------

bool EDMSelect::operator==(const EDMSelect& other) const {
    const Type kind = getPrimitiveType();
    if (kind != other.getPrimitiveType() || kind == Type::None || !std::ranges::equal(getTypes(), other.getTypes()))
        return false;
    if (kind == Type::Real) return record_.value.real == other.record_.value.real;
    return isStoredAsText(kind) ? std::string_view(getText()) == other.getText()
                                : record_.value.integer == other.record_.value.integer;
}

int EDMSelect::getHashCode() const {
    const Type kind = getPrimitiveType();
    // Equal values need equal hashes, and std::hash returns the same for 0.0 and -0.0.
    const std::size_t value = kind == Type::Real     ? std::hash<double>()(record_.value.real)
                              : isStoredAsText(kind) ? std::hash<std::string_view>()(getText())
                                                     : static_cast<std::size_t>(record_.value.integer);
    return static_cast<int>(value ^ (value >> 32)) ^ static_cast<int>(kind) ^ record_.pathCount;
}
