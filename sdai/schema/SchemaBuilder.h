// Turns the declarations of an EXPRESS file into a Schema: names become indices, inherited attributes are laid out
// in the order of a STEP record, and the tables are filled from which Schema answers.
#pragma once

#include "sdai/schema/ExpressParser.h"
#include "sdai/schema/NameTable.h"

namespace sdai {

// How Schema finds names: one set of the table for all that may be told apart by them.
struct Schema::Names {
    NameTable table;
    NameTable::Set entities;
    NameTable::Set types;
    std::vector<NameTable::Set> attributes;    // a set an entity; kInverse marks inverse attributes
    std::vector<NameTable::Set> literals;      // a set a type

    static constexpr std::uint16_t kInverse = 0x8000;
};

class SchemaBuilder {
public:
    SchemaBuilder(const ExpressDeclarations& declarations, ExpressReport& report)
        : declared_(declarations), report_(report) {}

    // Null when the schema is larger than the indices allow. Other mistakes are reported, and the building goes on to
    // find more of them.
    std::shared_ptr<const Schema> build();

private:
    // One that is reached while it is open refers to itself.
    enum class Progress : std::uint8_t { Ahead, Open, Done };

    bool fits();
    void nameTypesAndEntities();
    void nameAttributes();

    void resolveType(TypeIndex index, int depth);
    Domain describe(const TypeExpression& type, int depth);
    DomainIndex domainOf(std::uint32_t expression, int depth = 0);
    DomainIndex domainNamed(std::string_view name, int depth);
    DomainIndex addDomain(const Domain& domain);

    void resolveEntity(EntityIndex index, int depth);
    void inheritFrom(EntityIndex index, EntityIndex supertype);
    template <class Item>
    void inherit(std::vector<Item>& own, const std::vector<Item>& inherited,
                 std::span<const EntityIndex> earlierSupertypes);
    void addAncestor(EntityIndex index, EntityIndex ancestor);
    void addAttribute(EntityIndex index, const AttributeDeclaration& declared);
    // One that `from` declares or inherits.
    Attribute* findAttribute(Entity& entity, EntityIndex from, std::string_view name);
    void redeclare(EntityIndex index, const AttributeDeclaration& declared);
    void resolveInverses(EntityIndex index);
    void addInverse(EntityIndex index, const AttributeDeclaration& declared);

    void listSubtypes();
    void fillAccepted();
    void acceptEntity(DomainIndex domain, EntityIndex entity);
    void acceptMembers(DomainIndex domain);

    bool spend(std::size_t work);
    void error(std::string_view about, std::string_view message);
    void setBit(std::vector<std::uint64_t>& table, std::size_t row, std::size_t column);

    const ExpressDeclarations& declared_;
    ExpressReport& report_;
    std::shared_ptr<Schema> schema_ = std::make_shared<Schema>();
    std::shared_ptr<Schema::Names> names_ = std::make_shared<Schema::Names>();
    std::vector<Progress> types_, entities_;
    std::vector<DomainIndex> expressionDomains_, entityDomains_;
    std::vector<std::vector<EntityIndex>> ancestors_;    // and the entity itself
    std::vector<EntityIndex> supertypesFirst_;
    std::size_t workLeft_ = 20'000'000;    // see spend
};

}    // namespace sdai
