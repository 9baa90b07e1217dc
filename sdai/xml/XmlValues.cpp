#include "sdai/xml/XmlValues.h"

#include <cmath>

#include "sdai/step/StepNumbers.h"

namespace sdai {
namespace {

constexpr std::string_view kBlanks = " \t\r\n";

struct LogicalWord {
    std::string_view word;
    int logical;
};
constexpr LogicalWord kLogicalWords[] = {{"true", 2}, {"false", 0}, {"unknown", 1}, {"1", 2}, {"0", 0}};

bool parseLogical(std::string_view text, bool mayBeUnknown, Value& value) {
    for (const LogicalWord& row : kLogicalWords) {
        if (row.word != text || (row.logical == 1 && !mayBeUnknown)) continue;
        value = Value::logical(row.logical);
        return true;
    }
    return false;
}

bool parseNumber(Domain::Kind kind, std::string_view text, Value& value) {
    const char* at = text.data();
    const StepNumber number = parseStepNumber(at);
    if (at != text.data() + text.size()) return false;
    const bool isInteger = number.kind == StepNumber::Integer;
    if (kind == Domain::Kind::Integer ? !isInteger : !isInteger && number.kind != StepNumber::Real) return false;
    if (kind == Domain::Kind::Real || !isInteger) {
        value = Value::real(number.real);
        return true;
    }
    value = Value::integer(number.integer);
    return std::abs(number.integer) <= Value::kLargestInteger;
}

bool parseLiteral(const Schema& schema, TypeIndex enumeration, std::string_view text, Value& value) {
    const int literal = schema.findLiteral(enumeration, text);
    if (literal < 0) return false;
    value = Value::enumeration(static_cast<std::uint32_t>(literal));
    return true;
}

// Converts hexadecimal digits. In STEP files and the store, another digit comes first: the number of unused bits, which
// is always 0 here.
bool parseBinary(std::string_view text, Arena& arena, Value& value) {
    if (text.find_first_not_of("0123456789ABCDEFabcdef") != text.npos) return false;
    std::string digits = "0";
    for (char c : text) digits += c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c;
    value = Value::binary(digits, arena);
    return true;
}

}    // namespace

std::string_view trimBlanks(std::string_view text) {
    const std::size_t first = text.find_first_not_of(kBlanks);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

bool parseXmlValue(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena, Value& value) {
    if (domain.kind == Domain::Kind::String) {
        value = Value::text(text, arena);
        return true;
    }
    text = trimBlanks(text);
    if (text.empty() && domain.kind != Domain::Kind::Binary) return false;
    switch (domain.kind) {
        case Domain::Kind::Integer:
        case Domain::Kind::Real:
        case Domain::Kind::Number: return parseNumber(domain.kind, text, value);
        case Domain::Kind::Boolean: return parseLogical(text, false, value);
        case Domain::Kind::Logical: return parseLogical(text, true, value);
        case Domain::Kind::Binary: return parseBinary(text, arena, value);
        case Domain::Kind::Enumeration: return parseLiteral(schema, domain.base, text, value);
        default: return false;    // instances, selects and aggregates have elements of their own
    }
}

Value convertMismatchedXmlText(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena) {
    Value value;
    for (const Domain& simple : {Domain{Domain::Kind::Number}, Domain{Domain::Kind::Logical}}) {
        if (parseXmlValue(schema, simple, text, arena, value)) return value;
    }
    if (domain.kind != Domain::Kind::Enumeration) return Value::text(text, arena);
    // The dots distinguish a literal from a text.
    std::string literal = '.' + std::string(trimBlanks(text)) + '.';
    for (char& c : literal) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    return Value::text(literal, arena);
}

}    // namespace sdai
