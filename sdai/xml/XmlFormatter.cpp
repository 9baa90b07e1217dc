#include "sdai/xml/XmlFormatter.h"

#include <algorithm>

#include "sdai/step/StepNumbers.h"
#include "sdai/xml/XmlNames.h"
#include "sdai/xml/XmlText.h"

namespace sdai {
namespace {

using Kind = Domain::Kind;
using ValueKind = Value::Kind;

Kind kindOf(Value value) {
    switch (value.kind()) {
        case ValueKind::Real: return Kind::Real;
        case ValueKind::Integer: return Kind::Integer;
        case ValueKind::Logical: return Kind::Logical;
        case ValueKind::Binary: return Kind::Binary;
        case ValueKind::Aggregate: return Kind::Aggregate;
        default: return Kind::String;
    }
}

constexpr std::string_view kLogicalTexts[] = {"false", "unknown", "true"};

// Returns whether a text is an unknown literal without lower-case letters. Lower-case letters would be lost, because
// documents have all literals in lower case, and readers convert them to upper case.
bool isUnknownUpperCaseLiteral(std::string_view text) {
    return isUnknownLiteral(text) &&
           std::none_of(text.begin(), text.end(), [](char c) { return c >= 'a' && c <= 'z'; });
}

// Returns whether a member has the aggregate's own type. In XML, an element named after this type stands for the whole
// aggregate, not for a member.
bool hasMemberOfOwnType(const Domain& domain, Value value) {
    if (domain.type == kNone || value.kind() != ValueKind::Aggregate) return false;
    const std::span<const Value> members = value.asAggregate()->elements();
    return std::any_of(members.begin(), members.end(), [&](Value member) {
        return member.kind() == ValueKind::Typed && member.asTyped()->type == domain.type;
    });
}

void appendLowerCase(std::string_view text, std::string& out) {
    for (char c : text) out += c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

}    // namespace

void XmlFormatter::appendInstance(const Instance& instance) {
    const Entity& entity = schema_.entities()[instance.entity];
    instanceNumber_ = instance.stepId;
    out_.append("<").append(entity.name) += " id=\"i";
    appendInteger(instanceNumber_, out_);
    out_ += "\">\n";
    const Value* value = instance.values;
    for (const Attribute& attribute : entity.attributes) {
        if (value->isSet() && !attribute.derived) {
            const bool losesLists = hasMemberOfOwnType(schema_.domain(attribute.domain), *value);
            if (losesLists) note("has nested lists of the same type, which were written as one");
            out_ += '\t';
            appendElement(attribute.name, attribute.domain, *value, kNoPosition);
            out_ += '\n';
        }
        ++value;
    }
    close(entity.name);
    out_ += '\n';
}

void XmlFormatter::appendElement(std::string_view name, DomainIndex domain, Value value, int position) {
    open(name, position);
    const bool isFitting = fits(domain, value);
    if (!value.isSet()) {
        out_ += " xsi:nil=\"true\"/>";
        return;
    }
    if (isFitting && value.kind() == ValueKind::Aggregate) {
        out_.append(" ex:cType=\"").append(xml::aggregateTypeName(schema_.domain(domain))) += '"';
    }
    out_ += '>';
    const bool expectsList = domain != kNone && schema_.domain(domain).kind == Kind::Aggregate;
    if (expectsList && value.kind() != ValueKind::Aggregate)
        note("has a single value instead of a list, and was written as a list");
    if (isFitting) appendContent(domain, value);
    else appendWrapped(value, kNoPosition);
    close(name);
}

// Returns whether the value needs no wrapper. Instances and typed values always name their type.
bool XmlFormatter::fits(DomainIndex index, Value value) const {
    const Kind kind = index == kNone ? Kind::Select : schema_.domain(index).kind;
    switch (value.kind()) {
        case ValueKind::Real: return kind == Kind::Real || kind == Kind::Number;
        case ValueKind::Integer: return kind == Kind::Integer || kind == Kind::Number;
        case ValueKind::Logical: return kind == Kind::Logical || (kind == Kind::Boolean && value.asLogical() != 1);
        case ValueKind::Text:
            return kind == Kind::Enumeration ? isUnknownUpperCaseLiteral(value.asText()) : kind == Kind::String;
        case ValueKind::Binary: return kind == Kind::Binary;
        case ValueKind::Aggregate: return kind == Kind::Aggregate;
        default: return true;
    }
}

void XmlFormatter::appendWrapped(Value value, int position) {
    const std::string name = "ex:" + std::string(xml::wrapperOf(kindOf(value)));
    open(name, position);
    out_ += '>';
    appendContent(kNone, value);
    close(name);
}

void XmlFormatter::appendContent(DomainIndex domain, Value value) {
    switch (value.kind()) {
        case ValueKind::Unset: break;
        case ValueKind::Real: appendStepReal(value.asReal(), out_); break;
        case ValueKind::Integer: appendInteger(value.asInteger(), out_); break;
        case ValueKind::Logical: out_ += kLogicalTexts[value.asLogical()]; break;
        case ValueKind::Text: appendText(domain, value.asText()); break;
        case ValueKind::Binary: appendBinary(value.asText()); break;
        case ValueKind::Instance: appendReference(value.asInstance(), kNoPosition); break;
        case ValueKind::Typed: appendTyped(*value.asTyped(), kNoPosition); break;
        case ValueKind::Aggregate: {
            const DomainIndex memberDomain = domain == kNone ? kNone : schema_.domain(domain).element;
            int position = 0;
            for (const Value member : value.asAggregate()->elements()) appendMember(memberDomain, member, position++);
            break;
        }
        case ValueKind::Enumeration:
            appendLowerCase(schema_.types()[schema_.domain(domain).base].literals[value.asEnumeration()], out_);
            break;
    }
}

void XmlFormatter::appendMember(DomainIndex index, Value value, int position) {
    if (value.kind() == ValueKind::Instance) return appendReference(value.asInstance(), position);
    if (value.kind() == ValueKind::Typed) return appendTyped(*value.asTyped(), position);
    const Domain* const domain = index == kNone ? nullptr : &schema_.domain(index);
    if (domain && domain->type != kNone && fits(index, value)) {
        return appendElement(schema_.types()[domain->type].name, index, value, position);
    }
    if (value.isSet()) return appendWrapped(value, position);
    const bool isInstance = domain && domain->kind == Kind::Instance;
    const std::string_view name =
        isInstance ? std::string_view(schema_.entities()[domain->entity].name) : "ex:string-wrapper";
    appendElement(name, kNone, value, position);
}

void XmlFormatter::appendTyped(const TypedValue& typed, int position) {
    const DefinedType& type = schema_.types()[typed.type];
    appendElement(type.name, type.domain, typed.value, position);
}

void XmlFormatter::appendReference(std::uint32_t id, int position) {
    const FoundInstance target = findInstance(id);
    if (!target) return note("refers to a deleted instance, which was left out");
    open(schema_.entities()[target.instance->entity].name, position);
    out_ += " xsi:nil=\"true\" ref=\"i";
    appendInteger(target.instance->stepId, out_);
    out_ += "\"/>";
}

void XmlFormatter::appendText(DomainIndex domain, std::string_view text) {
    const bool isLiteral = domain != kNone && schema_.domain(domain).kind == Kind::Enumeration;
    if (isLiteral) return appendLowerCase(text.substr(1, text.size() - 2), out_);
    if (!appendXmlText(text, out_)) note("has a text with invalid UTF-8, which was replaced by U+FFFD");
}

// Appends all digits but the first, which counts unused bits. XML can't express them, because it only has whole bytes.
void XmlFormatter::appendBinary(std::string_view stepDigits) {
    const bool isHex = stepDigits.find_first_not_of("0123456789ABCDEF") == stepDigits.npos;
    if (!isHex || !stepDigits.starts_with('0') || stepDigits.size() % 2 == 0)
        note("has a binary value that doesn't consist of whole bytes");
    if (!stepDigits.empty()) appendXmlText(stepDigits.substr(1), out_);
}

// Begins an element's tag. The attribute `pos` only needs the prefix "ex:" if the element has none.
void XmlFormatter::open(std::string_view name, int position) {
    out_.append("<").append(name);
    if (position == kNoPosition) return;
    out_ += name.starts_with("ex:") ? " pos=\"" : " ex:pos=\"";
    appendInteger(position, out_);
    out_ += '"';
}

}    // namespace sdai
