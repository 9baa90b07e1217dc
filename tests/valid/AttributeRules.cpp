#include <algorithm>
#include <set>
#include <utility>

#include "tests/valid/Rules.h"

namespace valid {
namespace {

using sdai::Domain;
using sdai::Value;

// Two points with the same coordinates aren't duplicates.
bool hasDuplicates(std::span<const Value> members) {
    const auto areEqual = [](Value a, Value b) {
        return a.kind() == Value::Kind::Text && b.kind() == Value::Kind::Text ? a.asText() == b.asText() : a == b;
    };
    if (members.size() > 1000 && members[0].kind() == Value::Kind::Instance) {
        std::set<std::uint32_t> ids;
        for (const Value member : members) ids.insert(member.asInstance());
        return ids.size() < members.size();
    }
    for (std::size_t i = 0; i < members.size(); ++i)
        if (std::any_of(members.begin() + i + 1, members.end(),
                        [&](Value other) { return areEqual(members[i], other); }))
            return true;
    return false;
}

std::ptrdiff_t countCharacters(std::string_view utf8) {
    return std::ranges::count_if(utf8, [](char c) { return (c & 0xC0) != 0x80; });
}

std::string findFault(Value value, sdai::DomainIndex domainIndex, const sdai::Schema& schema) {
    if (value.kind() == Value::Kind::Typed) {
        const sdai::DefinedType& type = schema.types()[value.asTyped()->type];
        const std::string fault = findFault(value.asTyped()->value, type.domain, schema);
        const bool isReal = value.asTyped()->value.kind() == Value::Kind::Real;
        return type.name.starts_with("IfcPositive") && isReal && value.asTyped()->value.asReal() <= 0 ? "isn't positive"
                                                                                                      : fault;
    }
    const Domain& domain = schema.domain(domainIndex);
    if (value.kind() == Value::Kind::Real && domain.type != sdai::kNone && value.asReal() <= 0 &&
        schema.types()[domain.type].name.starts_with("IfcPositive"))
        return "isn't positive";
    if (value.kind() == Value::Kind::Text && domain.maxLength >= 0 &&
        countCharacters(value.asText()) > domain.maxLength)
        return "is too long";
    if (value.kind() != Value::Kind::Aggregate || domain.kind != Domain::Kind::Aggregate) return "";

    const std::span<const Value> members = std::as_const(*value.asAggregate()).elements();
    const auto count = static_cast<std::int64_t>(members.size());
    if (domain.aggregate != sdaiARRAY && count < domain.lowerBound)
        return "has " + std::to_string(count) + " members, too few";
    if (domain.aggregate != sdaiARRAY && domain.upperBound >= 0 && count > domain.upperBound)
        return "has " + std::to_string(count) + " members, too many";
    if ((domain.aggregate == sdaiSET || domain.unique) && hasDuplicates(members)) return "has a member twice";
    for (const Value member : members) {
        if (!member.isSet()) return "has an empty member";
        if (const std::string fault = findFault(member, domain.element, schema); !fault.empty()) return fault;
    }
    return "";
}

}    // namespace

void checkAttributes(CheckedFile& file) {
    const sdai::Schema& schema = file.schema();
    for (const Entity& entity : file.all()) {
        const sdai::Entity& type = schema.entities()[entity.instance().entity];
        for (std::size_t i = 0; i < type.attributes.size(); ++i) {
            const sdai::Attribute& attribute = type.attributes[i];
            const Value value = entity.instance().values[i];
            const bool isMissing = !value.isSet() && !attribute.optional && !attribute.derived;
            const std::string fault = isMissing ? "is missing" : findFault(value, attribute.domain, schema);
            if (!fault.empty()) file.report(entity, attribute.name + ' ' + fault);
        }
    }
}

}    // namespace valid
