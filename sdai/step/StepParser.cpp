#include "sdai/step/StepParser.h"

#include <algorithm>
#include <cstdlib>

#include "sdai/step/StepText.h"

namespace sdai {
namespace {

using Kind = Domain::Kind;

// Far deeper than any schema nests, but safe for the stack.
constexpr int kMaxNesting = 64;

constexpr std::size_t kMaxPartsOfInstance = 64;

// Only arrays may have unset members, but some programs write ($) for an empty list of texts or values. A missing
// coordinate or instance, however, changes a shape.
bool areUnsetMembersHarmless(const Schema& schema, const Domain& aggregate) {
    const Domain& elementDomain = schema.domain(aggregate.element);
    const bool isInstance =
        elementDomain.kind == Kind::Instance ||
        (elementDomain.kind == Kind::Select && schema.types()[elementDomain.base].memberTypes.empty());
    return aggregate.aggregate == sdaiARRAY || !(isInstance || elementDomain.kind == Kind::Real);
}

}    // namespace

StepParser::Result StepParser::parseRecord(StepLexer& lexer, Instance& instance) {
    if (!lexer.take('#') || !lexer.takeInstanceNumber(number_) || !lexer.take('=')) return Result::Unreadable;
    const Result result = parseEntity(lexer, instance);
    instance.stepId = number_;
    instance.flags = hasReferences_ ? kHasUnresolvedReferences : 0;
    return result;
}

StepParser::Result StepParser::parseEntity(StepLexer& lexer, Instance& instance) {
    recordFindings_.clear();
    elements_.clear();
    entity_ = attribute_ = kNone;
    hasReferences_ = false;
    depth_ = 0;
    const Result result = lexer.next() == '(' ? parseComplex(lexer, instance) : parseSimple(lexer, instance);
    if (result == Result::Unreadable || !lexer.take(';')) return Result::Unreadable;
    if (!recordFindings_.empty()) findings_.append(recordFindings_);
    return result;
}

// Tries a small cache first, because files use the same few entities again and again.
EntityIndex StepParser::findEntity(std::string_view keyword) {
    KnownEntity& known =
        latestEntities_[(keyword.size() ^ static_cast<unsigned char>(keyword.back())) % latestEntities_.size()];
    if (known.keyword == keyword) return known.entity;
    const EntityIndex entity = schema_.findEntity(keyword);
    if (entity != kNone) known = {schema_.entities()[entity].upperName, entity};
    return entity;
}

StepParser::Result StepParser::parseSimple(StepLexer& lexer, Instance& instance) {
    const std::string_view keyword = lexer.takeKeyword();
    if (keyword.empty()) return Result::Unreadable;
    entity_ = findEntity(keyword);
    if (entity_ == kNone) {
        note(FileFault::UnknownEntity, keyword.data());
        return skipValues(lexer) ? Result::Skipped : Result::Unreadable;
    }
    const Entity& entity = schema_.entities()[entity_];
    if (entity.abstract) note(FileFault::AbstractEntity, keyword.data());
    auto* const values = static_cast<Value*>(arena_.allocate(entity.attributes.size() * sizeof(Value)));
    instance = Instance{values, 0, entity_, 0};
    return parseValues(lexer, entity, 0, values) ? Result::Instance : Result::Unreadable;
}

bool StepParser::parseValues(StepLexer& lexer, const Entity& entity, std::size_t firstAttribute, Value* values) {
    const char* const begin = lexer.cursor();
    const std::size_t count = entity.attributes.size();
    std::size_t next = firstAttribute;
    if (!lexer.take('(')) return false;
    if (!lexer.take(')')) {
        do {
            Value extra;
            if (next < count ? !parseAttribute(lexer, entity, next, values[next - firstAttribute])
                             : !parseValue(lexer, nullptr, extra)) {
                return false;
            }
            ++next;
        } while (lexer.take(','));
        if (!lexer.take(')')) return false;
    }
    attribute_ = kNone;
    if (next > count) note(FileFault::TooManyValues, begin);
    if (next < count) note(FileFault::TooFewValues, begin);
    for (; next < count; ++next) values[next - firstAttribute] = Value();
    return true;
}

bool StepParser::parseAttribute(StepLexer& lexer, const Entity& entity, std::size_t index, Value& value) {
    const Attribute& attribute = entity.attributes[index];
    attribute_ = static_cast<std::uint16_t>(index);
    const char* const begin = lexer.cursor();
    if (!parseValue(lexer, &schema_.domain(attribute.domain), value)) return false;
    if (attribute.derived && value.isSet()) {
        note(FileFault::DerivedValue, begin);
        value = Value();
    }
    return true;
}

// One part of an instance that lists the values of each entity separately: "(IFCROOT(…)IFCOBJECT(…)IFCWALL())". IFC
// doesn't need this form, but it is legal for any instance.
struct StepParser::Part {
    EntityIndex entity;
    std::size_t first;    // the first attribute that the entity adds
    Value* values;
};

StepParser::Result StepParser::parseComplex(StepLexer& lexer, Instance& instance) {
    const char* const begin = lexer.cursor();
    std::vector<Part> parts;
    lexer.take('(');
    while (!lexer.take(')')) {
        if (parts.size() == kMaxPartsOfInstance || !parsePart(lexer, parts)) return Result::Unreadable;
    }
    if (combineParts(parts, instance)) return Result::Instance;
    note(FileFault::MixedEntities, begin);
    return Result::Skipped;
}

bool StepParser::parsePart(StepLexer& lexer, std::vector<Part>& parts) {
    const std::string_view keyword = lexer.takeKeyword();
    if (keyword.empty()) return false;
    entity_ = findEntity(keyword);
    if (entity_ == kNone) {
        note(FileFault::UnknownEntity, keyword.data());
        return skipValues(lexer);
    }
    const Entity& entity = schema_.entities()[entity_];
    std::size_t first = 0;
    while (first < entity.attributes.size() && entity.attributes[first].declaredBy != entity_) ++first;
    const std::size_t ownAttributeCount = entity.attributes.size() - first;
    parts.push_back({entity_, first, static_cast<Value*>(arena_.allocate(ownAttributeCount * sizeof(Value)))});
    return parseValues(lexer, entity, first, parts.back().values);
}

// Combines the parts into an instance of the entity that is a subtype of all the others. Returns false if none is.
bool StepParser::combineParts(const std::vector<Part>& parts, Instance& instance) {
    const auto isSubtypeOfAll = [&](const Part& part) {
        return std::all_of(parts.begin(), parts.end(),
                           [&](const Part& other) { return schema_.isKindOf(part.entity, other.entity); });
    };
    const auto leaf = std::find_if(parts.begin(), parts.end(), isSubtypeOfAll);
    if (leaf == parts.end()) return false;
    const std::vector<Attribute>& attributes = schema_.entities()[leaf->entity].attributes;
    auto* const values = static_cast<Value*>(arena_.allocate(attributes.size() * sizeof(Value)));
    for (std::size_t i = 0; i < attributes.size(); ++i) {
        const EntityIndex owner = attributes[i].declaredBy;
        const auto part = std::find_if(parts.begin(), parts.end(), [&](const Part& p) { return p.entity == owner; });
        const auto first = std::find_if(attributes.begin(), attributes.end(),
                                        [&](const Attribute& a) { return a.declaredBy == owner; });
        const bool isGiven = part != parts.end() && !attributes[i].derived;
        values[i] = isGiven ? part->values[i - static_cast<std::size_t>(first - attributes.begin())] : Value();
    }
    instance = Instance{values, 0, leaf->entity, 0};
    return true;
}

bool StepParser::skipValues(StepLexer& lexer) {
    std::string_view text;
    bool needsNoDecoding;
    int openParentheses = 0;
    do {
        const char c = lexer.next();
        if (c == 0 || c == ';') return false;
        if (c == '\'') {
            if (!lexer.takeText(text, needsNoDecoding)) return false;
            continue;
        }
        lexer.take(c);
        openParentheses += c == '(' ? 1 : c == ')' ? -1 : 0;
    } while (openParentheses > 0);
    return true;
}

bool StepParser::parseValue(StepLexer& lexer, const Domain* expected, Value& value) {
    const char c = lexer.next();
    switch (c) {
        case '#': return parseReference(lexer, value);
        case '\'': return parseText(lexer, expected, value);
        case '(': return parseAggregate(lexer, expected, value);
        case '"': return parseBinary(lexer, expected, value);
        case '$':
        case '*': value = Value(); return lexer.take(c);
        case '.':
            if (lexer.cursor()[1] < '0' || lexer.cursor()[1] > '9') return parseLiteral(lexer, expected, value);
            return parseNumber(lexer, expected, value);
        case '+':
        case '-': return parseNumber(lexer, expected, value);
        default: return c >= '0' && c <= '9' ? parseNumber(lexer, expected, value) : parseTyped(lexer, expected, value);
    }
}

// Parses a reference. Whether its target is allowed here is checked when all instances are known.
bool StepParser::parseReference(StepLexer& lexer, Value& value) {
    const char* const begin = lexer.cursor();
    std::uint32_t number;
    lexer.take('#');
    if (lexer.takeInstanceNumber(number)) {
        value = Value::instance(number);
        hasReferences_ = true;
        return true;
    }
    if (lexer.cursor() == begin + 1) return false;
    note(FileFault::StepIdTooLarge, begin);
    value = Value();
    return true;
}

bool StepParser::parseNumber(StepLexer& lexer, const Domain* expected, Value& value) {
    const char* const begin = lexer.cursor();
    const StepNumber number = lexer.takeNumber();
    if (number.kind == StepNumber::None) return false;
    if (number.kind == StepNumber::TooLarge) {
        note(FileFault::RealTooLarge, begin);
        value = Value();
        return true;
    }
    const Kind kind = expected ? expected->kind : Kind::Number;
    const bool isInteger = number.kind == StepNumber::Integer && std::abs(number.integer) <= Value::kLargestInteger;
    value = isInteger && kind != Kind::Real ? Value::integer(number.integer) : Value::real(number.real);
    expect(kind == Kind::Real || kind == Kind::Number || (kind == Kind::Integer && isInteger), expected, begin);
    return true;
}

bool StepParser::parseText(StepLexer& lexer, const Domain* expected, Value& value) {
    const char* const begin = lexer.cursor();
    std::string_view raw;
    bool needsNoDecoding;
    if (!lexer.takeText(raw, needsNoDecoding)) return false;
    value = Value::text(needsNoDecoding ? raw : decodeStepText(raw, decoded_), arena_);
    expect(!expected || expected->kind == Kind::String, expected, begin);
    return true;
}

bool StepParser::parseBinary(StepLexer& lexer, const Domain* expected, Value& value) {
    const char* const begin = lexer.cursor();
    std::string_view digits;
    if (!lexer.takeBinary(digits)) return false;
    value = Value::binary(digits, arena_);
    expect(!expected || expected->kind == Kind::Binary, expected, begin);
    return true;
}

bool StepParser::parseLiteral(StepLexer& lexer, const Domain* expected, Value& value) {
    const char* const begin = lexer.cursor();
    std::string_view literal;
    if (!lexer.takeLiteral(literal)) return false;
    const Kind kind = expected ? expected->kind : Kind::Logical;
    if (kind == Kind::Enumeration) {
        if (const int index = schema_.findLiteral(expected->base, literal); index >= 0) {
            value = Value::enumeration(static_cast<std::uint32_t>(index));
            return true;
        }
    }
    if (const std::size_t letterIndex = std::string_view("FfUuTt").find(literal);
        literal.size() == 1 && letterIndex != literal.npos) {
        value = Value::logical(static_cast<int>(letterIndex / 2));
        expect(kind == Kind::Logical || (kind == Kind::Boolean && letterIndex / 2 != 1), expected, begin);
        return true;
    }
    // Keeps the dots, which distinguish a literal from a text.
    value = Value::text({begin, lexer.cursor()}, arena_);
    note(FileFault::UnknownLiteral, begin);
    return true;
}

bool StepParser::parseTyped(StepLexer& lexer, const Domain* expected, Value& value) {
    const std::string_view keyword = lexer.takeKeyword();
    if (keyword.empty() || !lexer.take('(') || ++depth_ > kMaxNesting) return false;
    const TypeIndex type = schema_.findType(keyword);
    const Domain* const namedDomain = type == kNone ? nullptr : &schema_.domain(schema_.types()[type].domain);
    const Domain* const expectedUnlessSelect = expected && expected->kind != Kind::Select ? expected : nullptr;
    Value inner;
    if (!parseValue(lexer, namedDomain ? namedDomain : expectedUnlessSelect, inner) || !lexer.take(')')) return false;
    --depth_;

    value = inner;
    // Some programs name the type of a value even if the attribute allows only one.
    const bool isRedundant = expected && namedDomain && schema_.allowSameValues(*expected, *namedDomain);
    const bool needsName = inner.isSet() && inner.kind() != Value::Kind::Typed && !isRedundant;
    if (type == kNone) {
        note(FileFault::UnknownType, keyword.data());
    } else if (needsName) {
        value = Value::typed(new (arena_.allocate(sizeof(TypedValue))) TypedValue{type, inner});
        const bool accepted = expected && expected->kind == Kind::Select && schema_.acceptsType(expected->base, type);
        if (expected && !accepted) note(FileFault::WrongKind, keyword.data());
    }
    return true;
}

bool StepParser::parseAggregate(StepLexer& lexer, const Domain* expected, Value& value) {
    const bool fits = !expected || expected->kind == Kind::Aggregate;
    const char* const begin = lexer.cursor();
    expect(fits, expected, begin);
    const std::size_t first = elements_.size();
    if (++depth_ > kMaxNesting || !parseElements(lexer, fits ? expected : nullptr)) return false;
    --depth_;
    const std::size_t count = elements_.size() - first;
    // For example, a point has too many coordinates if a program writes 1,5 for 1.5.
    const bool isLimited = expected && fits && expected->aggregate != sdaiARRAY && expected->upperBound >= 0;
    if (isLimited && count > static_cast<std::size_t>(expected->upperBound)) note(FileFault::TooManyMembers, begin);
    Aggregate* const aggregate = Aggregate::create(static_cast<std::uint32_t>(count), arena_);
    std::copy(elements_.begin() + first, elements_.end(), aggregate->elements().begin());
    elements_.resize(first);
    value = Value::aggregate(aggregate);
    return true;
}

bool StepParser::parseElements(StepLexer& lexer, const Domain* expected) {
    const Domain* const elementDomain = expected ? &schema_.domain(expected->element) : nullptr;
    lexer.take('(');
    if (lexer.take(')')) return true;
    do {
        Value value;
        if (!parseValue(lexer, elementDomain, value)) return false;
        const char* const lastCharacter = lexer.cursor() - 1;
        if (!value.isSet() && *lastCharacter == '$' && expected && !areUnsetMembersHarmless(schema_, *expected))
            note(FileFault::MemberMissing, lastCharacter);
        elements_.push_back(value);
    } while (lexer.take(','));
    return lexer.take(')');
}

// Reports a value unless it fits the expected domain. In a select, all values but references must name their type.
void StepParser::expect(bool fits, const Domain* expected, const char* position) {
    if (!fits) note(expected->kind == Kind::Select ? FileFault::TypeMissing : FileFault::WrongKind, position);
}

void StepParser::note(FileFault fault, const char* position) {
    recordFindings_.add({fault, attribute_, entity_, number_, 0, buffer_.offsetOf(position)});
}

}    // namespace sdai
