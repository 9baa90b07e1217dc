// Parses the declarations of an EXPRESS schema into plain records. SchemaBuilder resolves the names later.
//
// Types and entities are parsed. Whatever computes or checks values (functions, procedures, rules, constants, WHERE and
// UNIQUE clauses, the expressions of derived attributes) is skipped, so that published schema files can be used as they
// are.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "sdai/schema/ExpressLexer.h"
#include "sdai/schema/Schema.h"

namespace sdai {

// A range of one of the lists in ExpressDeclarations.
struct IndexRange {
    std::uint32_t first = 0;
    std::uint32_t count = 0;

    template <class Item>
    std::span<const Item> itemsIn(const std::vector<Item>& list) const {
        return {list.data() + first, count};
    }
};

struct TypeExpression {
    enum class Kind : std::uint8_t { Simple, Named, Aggregate, Enumeration, Select };

    Kind kind = Kind::Simple;
    Domain::Kind simpleKind = Domain::Kind::String;
    std::string_view name;        // Named: the type or entity
    IndexRange names;             // Enumeration: literals; Select: members
    std::uint32_t element = 0;    // Aggregate: type of the elements, as an index in ExpressDeclarations::expressions
    SdaiAggregateKind aggregate = sdaiLIST;
    std::int32_t lowerBound = 0;
    std::int32_t upperBound = -1;
    bool unique = false;
    std::int32_t maxLength = -1;    // of a String or Binary; -1: no limit
};

struct TypeDeclaration {
    std::string_view name;
    std::uint32_t expressionIndex;
};

struct AttributeDeclaration {
    enum class Kind : std::uint8_t { Explicit, Derived, Inverse };

    Kind kind;
    bool optional = false;
    std::string_view name;
    std::string_view redeclaredFrom;    // for SELF\IfcNamedUnit.Dimensions: IfcNamedUnit; else empty
    std::string_view newName;           // the name after RENAMED; else empty
    std::uint32_t expressionIndex = 0;
    std::string_view invertedAttribute;    // of an Inverse: the attribute after FOR
};

struct EntityDeclaration {
    std::string_view name;
    bool abstract = false;
    IndexRange supertypes;    // in ExpressDeclarations::names
    IndexRange attributes;
};

struct ExpressDeclarations {
    std::string_view schema;    // empty if the file declares none
    std::vector<TypeDeclaration> types;
    std::vector<EntityDeclaration> entities;
    std::vector<AttributeDeclaration> attributes;
    std::vector<TypeExpression> expressions;
    std::vector<std::string_view> names;
};

// All names in the result point into `express`.
ExpressDeclarations parseExpress(std::string_view express, ExpressReport& report);

}    // namespace sdai
