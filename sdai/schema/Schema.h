// The declarations of an EXPRESS schema, arranged for the look-ups that every attribute of a large file needs:
// entities, attributes and literals by name, and whether an entity may be referred to from an attribute.
//
//   std::shared_ptr<const Schema> schema = loadSchema("EDM/IFC2X3_TC1.exp", diagnostics);
//   EntityIndex wall = schema->findEntity("IFCWALL");
//   int name = schema->findAttribute(wall, "name").explicitIndex;
//
// Look-ups ignore case. Names are spelled as in the schema file. A schema is immutable once built.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "sdai/sdai.h"

namespace sdai {

using EntityIndex = std::uint16_t;    // in Schema::entities()
using TypeIndex = std::uint16_t;      // in Schema::types()
using DomainIndex = std::uint16_t;    // in Schema::domains()
inline constexpr std::uint16_t kNone = 0xFFFF;

// The values that an attribute, a defined type or an aggregate's element may hold, with all defined types resolved.
struct Domain {
    enum class Kind : std::uint8_t {
        Integer,
        Real,
        Number,
        Boolean,
        Logical,
        String,
        Binary,
        Enumeration,
        Instance,
        Select,
        Aggregate
    };

    Kind kind;
    TypeIndex type = kNone;         // the defined type, such as IfcLengthMeasure, if there is one
    TypeIndex base = kNone;         // for Enumeration and Select: the type that declares the literals or members
    EntityIndex entity = kNone;     // for Instance: the declared entity
    DomainIndex element = kNone;    // for Aggregate: the domain of its elements
    SdaiAggregateKind aggregate = sdaiLIST;
    std::int32_t lowerBound = 0;
    std::int32_t upperBound = -1;    // -1: no limit
    std::int32_t maxLength = -1;     // for String and Binary; -1: no limit
    bool unique = false;             // for Aggregate: LIST or ARRAY OF UNIQUE
};

// A defined type, an enumeration or a select.
struct DefinedType {
    std::string name;
    std::string upperName;    // as in a STEP file
    DomainIndex domain;
    std::vector<std::string> literals;    // Enumeration: upper case, in the order of the schema
    // Select: all defined types and enumerations that a value may have, including those of nested selects.
    std::vector<TypeIndex> memberTypes;
};

struct Attribute {
    std::string name;
    DomainIndex domain;
    EntityIndex declaredBy;
    bool optional;
    bool derived;    // inherited, but derived by this entity or a supertype: "*" in a STEP file
};

struct InverseAttribute {
    std::string name;
    EntityIndex declaredBy;
    EntityIndex referringEntity;        // the entity that declares the inverted attribute or inherits it
    std::uint16_t invertedAttribute;    // index in the attributes of `referringEntity`
    bool isAggregate;                   // declared as a set or bag of referrers
};

struct Entity {
    std::string name;
    std::string upperName;
    bool abstract;
    std::vector<EntityIndex> supertypes;       // direct
    std::vector<EntityIndex> subtypes;         // direct and indirect, in the order of the schema
    std::vector<Attribute> attributes;         // explicit, inherited ones first, as in a STEP record
    std::vector<InverseAttribute> inverses;    // including inherited ones
};

struct FoundAttribute {
    std::uint16_t explicitIndex = kNone;
    std::uint16_t inverseIndex = kNone;
    explicit operator bool() const { return explicitIndex != kNone || inverseIndex != kNone; }
};

class Schema {
public:
    const std::string& name() const { return name_; }    // as in a file's FILE_SCHEMA: "IFC2X3"
    std::span<const Entity> entities() const { return entities_; }
    std::span<const DefinedType> types() const { return types_; }
    std::span<const Domain> domains() const { return domains_; }
    const Domain& domain(DomainIndex index) const { return domains_[index]; }

    // These return kNone, or an empty FoundAttribute, if nothing matches.
    EntityIndex findEntity(std::string_view name) const;
    TypeIndex findType(std::string_view name) const;
    FoundAttribute findAttribute(EntityIndex entity, std::string_view name) const;

    // Ignores case and, if nothing matches, underscores and blanks as well: callers write "SinglePanel" for
    // SINGLE_PANEL, and users "Pad footing". Returns -1 if the enumeration has no such literal.
    int findLiteral(TypeIndex enumeration, std::string_view literal) const;

    // Returns true if `entity` is `ancestor` or a subtype of it.
    bool isKindOf(EntityIndex entity, EntityIndex ancestor) const {
        return isBitSet(subtypesAndSelf_, ancestor, entity);
    }

    // Returns true if a value of the domain may refer to an instance of the entity, directly or as the member of a
    // select.
    bool accepts(DomainIndex domain, EntityIndex entity) const { return isBitSet(acceptedEntities_, domain, entity); }

    // Returns true if both domains allow the same kind of values. Ignores the names of their types, lengths and bounds,
    // and whether an aggregate is a list, set, bag or array.
    bool allowSameValues(const Domain& a, const Domain& b) const;

    // Returns true if the select may hold a value of that type.
    bool acceptsType(TypeIndex select, TypeIndex type) const { return isBitSet(acceptedTypes_, select, type); }

private:
    friend class SchemaBuilder;
    bool isBitSet(const std::vector<std::uint64_t>& table, std::size_t row, std::size_t column) const {
        return table[row * wordsPerRow_ + column / 64] >> (column % 64) & 1;
    }

    std::string name_;
    std::vector<Entity> entities_;
    std::vector<DefinedType> types_;
    std::vector<Domain> domains_;
    std::size_t wordsPerRow_ = 0;                    // of the following bit tables
    std::vector<std::uint64_t> subtypesAndSelf_;     // per entity: itself and its subtypes
    std::vector<std::uint64_t> acceptedEntities_;    // per domain: accepted entities
    std::vector<std::uint64_t> acceptedTypes_;       // per type, for selects: accepted types
    struct Names;                                    // used by the find functions; see SchemaBuilder.h
    std::shared_ptr<const Names> names_;
};

struct SchemaDiagnostics {
    int warnings = 0;
    int errors = 0;
    std::string text;    // the first messages, one per line, usually with the line number in the file
};

// Reads the types and entities of an EXPRESS file. Returns null if the file can't be read or has errors, since an
// incomplete schema would spoil the files written with it. A file is only read again if it has changed or had errors.
std::shared_ptr<const Schema> loadSchema(const std::string& file, SchemaDiagnostics& diagnostics);
std::shared_ptr<const Schema> parseSchema(std::string_view express, SchemaDiagnostics& diagnostics);
// Returns only the schema's name. Empty if the file can't be read or declares none.
std::string readSchemaName(const std::string& file);

// Returns "header_section_schema", with file_description, file_name and file_schema of a STEP file's header.
std::shared_ptr<const Schema> headerSchema();

}    // namespace sdai
