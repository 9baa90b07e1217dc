// Turns the declarations of an EXPRESS file into a Schema. Resolves names to indexes, arranges inherited attributes in
// the order of a STEP record, and fills the tables for look-ups.
#pragma once

#include "sdai/schema/ExpressParser.h"
#include "sdai/schema/NameTable.h"

namespace sdai {

// The names that Schema can find, with a separate set for each scope.
struct Schema::Names {
    NameTable table;
    NameTable::Set entities;
    NameTable::Set types;
    std::vector<NameTable::Set> attributes;    // a set per entity; kInverse marks inverse attributes
    std::vector<NameTable::Set> literals;      // a set per type

    static constexpr std::uint16_t kInverse = 0x8000;
};

class SchemaBuilder {
public:
    SchemaBuilder(const ExpressDeclarations& declarations, ExpressReport& report)
        : declared_(declarations), report_(report) {}

    // Returns null if the schema is too large. After other errors it continues, in order to report more of them.
    std::shared_ptr<const Schema> build();

private:
    // A type or entity that is reached while it is InProgress refers to itself.
    enum class Progress : std::uint8_t { NotStarted, InProgress, Done };

    bool checkSize();    // reports an error and returns false if the schema is too large
    void registerTypesAndEntities();
    void registerAttributesAndLiterals();

    void resolveType(TypeIndex index, int depth);
    Domain makeDomain(const TypeExpression& type, int depth);
    DomainIndex domainOf(std::uint32_t expressionIndex, int depth = 0);
    DomainIndex domainNamed(std::string_view name, int depth);
    DomainIndex addDomain(const Domain& domain);

    void resolveEntity(EntityIndex index, int depth);
    void inheritFrom(EntityIndex index, EntityIndex supertype);
    template <class Item>
    void inherit(std::vector<Item>& items, const std::vector<Item>& inherited,
                 std::span<const EntityIndex> earlierSupertypes);
    void addAncestor(EntityIndex index, EntityIndex ancestor);
    void addAttribute(EntityIndex index, const AttributeDeclaration& declared);
    // Returns the entity's attribute of this name, or null if `ancestor` neither declares nor inherits it. The ancestor
    // is a supertype or the entity itself.
    Attribute* findAttribute(Entity& entity, EntityIndex ancestor, std::string_view name);
    void redeclare(EntityIndex index, const AttributeDeclaration& declared);
    void resolveInverses(EntityIndex index);
    void addInverse(EntityIndex index, const AttributeDeclaration& declared);

    void listSubtypes();
    void fillAcceptedEntitiesAndTypes();
    void acceptEntity(DomainIndex domain, EntityIndex entity);
    void acceptMembers(DomainIndex domain);

    bool spendWork(std::size_t work);
    void error(std::string_view about, std::string_view message);
    void setBit(std::vector<std::uint64_t>& table, std::size_t row, std::size_t column);

    const ExpressDeclarations& declared_;
    ExpressReport& report_;
    std::shared_ptr<Schema> schema_ = std::make_shared<Schema>();
    std::shared_ptr<Schema::Names> names_ = std::make_shared<Schema::Names>();
    std::vector<Progress> typeProgress_, entityProgress_;
    std::vector<DomainIndex> expressionDomains_, entityDomains_;
    std::vector<std::vector<EntityIndex>> ancestors_;    // including the entity itself
    std::vector<EntityIndex> inheritanceOrder_;          // all entities, each after its supertypes
    std::size_t remainingWork_ = 20'000'000;             // see spendWork
};

}    // namespace sdai
