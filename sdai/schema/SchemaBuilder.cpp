#include "sdai/schema/SchemaBuilder.h"

#include <algorithm>

namespace sdai {

namespace {

// Maximum depth of inheritance and of type definitions. IFC schemas stay below twenty.
constexpr int kMaxDepth = 100;

// The work of copying an attribute, if looking at one counts as 1. See spendWork.
constexpr std::size_t kCopyCost = 20;

// The domain of undeclared types. They are treated as texts, so that the rest of the schema can be checked as well.
constexpr DomainIndex kUnknownDomain = 0;

std::string upperCased(std::string_view text) {
    std::string upper(text);
    for (char& c : upper) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    return upper;
}

}    // namespace

std::shared_ptr<const Schema> SchemaBuilder::build() {
    if (!checkSize()) return nullptr;
    schema_->name_ = declared_.schema;
    schema_->names_ = names_;
    registerTypesAndEntities();
    addDomain({.kind = Domain::Kind::String});    // its index is kUnknownDomain
    for (std::size_t i = 0; i < typeProgress_.size(); ++i) resolveType(static_cast<TypeIndex>(i), 0);
    for (std::size_t i = 0; i < entityProgress_.size(); ++i) resolveEntity(static_cast<EntityIndex>(i), 0);
    for (EntityIndex entity : inheritanceOrder_) resolveInverses(entity);
    if (remainingWork_ == 0) return nullptr;
    registerAttributesAndLiterals();
    listSubtypes();
    fillAcceptedEntitiesAndTypes();
    return std::move(schema_);
}

bool SchemaBuilder::checkSize() {
    const std::size_t types = declared_.types.size();
    const std::size_t entities = declared_.entities.size();
    if (types + entities < 8000 && types + entities + declared_.expressions.size() + 1 < kNone &&
        declared_.attributes.size() < Schema::Names::kInverse && declared_.names.size() < kNone) {
        return true;
    }
    error(declared_.schema, "the schema is too large");
    return false;
}

void SchemaBuilder::error(std::string_view about, std::string_view message) {
    report_.error(about, std::string(message) + ": " + std::string(about));
}

void SchemaBuilder::setBit(std::vector<std::uint64_t>& table, std::size_t row, std::size_t column) {
    table[row * schema_->wordsPerRow_ + column / 64] |= std::uint64_t{1} << (column % 64);
}

// Returns false once the work exceeds a limit. A schema of a few hundred lines can expand to billions of inherited
// attributes.
bool SchemaBuilder::spendWork(std::size_t work) {
    if (remainingWork_ == 0) return false;
    if (work < remainingWork_) {
        remainingWork_ -= work;
        return true;
    }
    remainingWork_ = 0;
    error(declared_.schema, "this schema inherits too many attributes");
    return false;
}

// --- names ---

void SchemaBuilder::registerTypesAndEntities() {
    const std::size_t types = declared_.types.size();
    const std::size_t entities = declared_.entities.size();
    schema_->types_.resize(types);
    schema_->entities_.resize(entities);
    schema_->wordsPerRow_ = std::max(types, entities) / 64 + 1;
    schema_->subtypesAndSelf_.resize(entities * schema_->wordsPerRow_);
    schema_->acceptedTypes_.resize(types * schema_->wordsPerRow_);
    typeProgress_.resize(types, Progress::NotStarted);
    entityProgress_.resize(entities, Progress::NotStarted);
    entityDomains_.resize(entities, kNone);
    expressionDomains_.resize(declared_.expressions.size(), kNone);
    ancestors_.resize(entities);
    inheritanceOrder_.reserve(entities);

    names_->types = names_->table.makeSet(types);
    names_->entities = names_->table.makeSet(entities);
    for (std::size_t i = 0; i < types; ++i) {
        DefinedType& type = schema_->types_[i];
        type.name = declared_.types[i].name;
        type.upperName = upperCased(type.name);
        if (schema_->findType(type.name) != kNone) error(declared_.types[i].name, "declared twice");
        names_->table.insert(names_->types, type.name, static_cast<TypeIndex>(i));
    }
    for (std::size_t i = 0; i < entities; ++i) {
        Entity& entity = schema_->entities_[i];
        entity.name = declared_.entities[i].name;
        entity.upperName = upperCased(entity.name);
        entity.abstract = declared_.entities[i].abstract;
        if (schema_->findEntity(entity.name) != kNone || schema_->findType(entity.name) != kNone) {
            error(declared_.entities[i].name, "declared twice");
        }
        names_->table.insert(names_->entities, entity.name, static_cast<EntityIndex>(i));
    }
}

void SchemaBuilder::registerAttributesAndLiterals() {
    for (const Entity& entity : schema_->entities_) {
        const NameTable::Set set = names_->table.makeSet(entity.attributes.size() + entity.inverses.size());
        std::uint16_t index = 0;
        for (const Attribute& attribute : entity.attributes) names_->table.insert(set, attribute.name, index++);
        index = Schema::Names::kInverse;
        for (const InverseAttribute& inverse : entity.inverses) names_->table.insert(set, inverse.name, index++);
        names_->attributes.push_back(set);
    }
    for (const DefinedType& type : schema_->types_) {
        const NameTable::Set set = names_->table.makeSet(type.literals.size());
        std::uint16_t index = 0;
        for (const std::string& literal : type.literals) names_->table.insert(set, literal, index++);
        names_->literals.push_back(set);
    }
}

// --- types and domains ---

void SchemaBuilder::resolveType(TypeIndex index, int depth) {
    if (typeProgress_[index] == Progress::Done) return;
    typeProgress_[index] = Progress::InProgress;
    const TypeExpression& declared = declared_.expressions[declared_.types[index].expressionIndex];
    Domain domain = makeDomain(declared, depth);
    domain.type = index;
    if (declared.kind == TypeExpression::Kind::Enumeration || declared.kind == TypeExpression::Kind::Select) {
        domain.base = index;
    }
    DefinedType& type = schema_->types_[index];
    if (domain.kind == Domain::Kind::Enumeration) {
        const auto& enumeration = declared_.expressions[declared_.types[domain.base].expressionIndex];
        for (std::string_view literal : enumeration.names.itemsIn(declared_.names))
            type.literals.push_back(upperCased(literal));
    }
    type.domain = addDomain(domain);
    typeProgress_[index] = Progress::Done;
}

Domain SchemaBuilder::makeDomain(const TypeExpression& type, int depth) {
    switch (type.kind) {
        case TypeExpression::Kind::Named: return schema_->domains_[domainNamed(type.name, depth)];
        case TypeExpression::Kind::Enumeration: return {.kind = Domain::Kind::Enumeration};
        case TypeExpression::Kind::Select: return {.kind = Domain::Kind::Select};
        case TypeExpression::Kind::Simple: return {.kind = type.simpleKind, .maxLength = type.maxLength};
        case TypeExpression::Kind::Aggregate: break;
    }
    return {.kind = Domain::Kind::Aggregate,
            .element = domainOf(type.element, depth),
            .aggregate = type.aggregate,
            .lowerBound = type.lowerBound,
            .upperBound = type.upperBound,
            .unique = type.unique};
}

DomainIndex SchemaBuilder::domainOf(std::uint32_t expressionIndex, int depth) {
    DomainIndex& known = expressionDomains_[expressionIndex];
    if (known != kNone) return known;
    const TypeExpression& type = declared_.expressions[expressionIndex];
    return known = type.kind == TypeExpression::Kind::Named ? domainNamed(type.name, depth)
                                                            : addDomain(makeDomain(type, depth));
}

DomainIndex SchemaBuilder::domainNamed(std::string_view name, int depth) {
    if (const EntityIndex entity = schema_->findEntity(name); entity != kNone) {
        if (entityDomains_[entity] == kNone) {
            entityDomains_[entity] = addDomain({.kind = Domain::Kind::Instance, .entity = entity});
        }
        return entityDomains_[entity];
    }
    const TypeIndex type = schema_->findType(name);
    if (type == kNone) {
        error(name, "no such type or entity");
    } else if (typeProgress_[type] == Progress::InProgress || depth > kMaxDepth) {
        error(name, "this type refers to itself, or is nested too deeply");
    } else {
        resolveType(type, depth + 1);
        return schema_->types_[type].domain;
    }
    return kUnknownDomain;
}

DomainIndex SchemaBuilder::addDomain(const Domain& domain) {
    schema_->domains_.push_back(domain);
    return static_cast<DomainIndex>(schema_->domains_.size() - 1);
}

// --- entities ---

void SchemaBuilder::resolveEntity(EntityIndex index, int depth) {
    if (entityProgress_[index] == Progress::Done) return;
    entityProgress_[index] = Progress::InProgress;
    const EntityDeclaration& declared = declared_.entities[index];
    for (std::string_view name : declared.supertypes.itemsIn(declared_.names)) {
        const EntityIndex supertype = schema_->findEntity(name);
        if (supertype == kNone) {
            error(name, "no such supertype");
        } else if (entityProgress_[supertype] == Progress::InProgress || depth > kMaxDepth) {
            error(name, "this supertype inherits from the entity itself, or too deeply");
        } else {
            resolveEntity(supertype, depth + 1);
            inheritFrom(index, supertype);
        }
    }
    addAncestor(index, index);
    for (const AttributeDeclaration& attribute : declared.attributes.itemsIn(declared_.attributes)) {
        if (!attribute.redeclaredFrom.empty()) {
            redeclare(index, attribute);
        } else if (attribute.kind == AttributeDeclaration::Kind::Explicit) {
            addAttribute(index, attribute);
        }
    }
    inheritanceOrder_.push_back(index);
    entityProgress_[index] = Progress::Done;
}

// Adds what an entity inherits from a supertype, except what it has already inherited from an earlier one.
template <class Item>
void SchemaBuilder::inherit(std::vector<Item>& items, const std::vector<Item>& inherited,
                            std::span<const EntityIndex> earlierSupertypes) {
    if (!spendWork(inherited.size() * (kCopyCost + earlierSupertypes.size()))) return;
    for (const Item& item : inherited) {
        const auto hasItem = [&](EntityIndex earlier) { return schema_->isKindOf(earlier, item.declaredBy); };
        if (std::none_of(earlierSupertypes.begin(), earlierSupertypes.end(), hasItem)) items.push_back(item);
    }
}

void SchemaBuilder::inheritFrom(EntityIndex index, EntityIndex supertype) {
    Entity& entity = schema_->entities_[index];
    const Entity& from = schema_->entities_[supertype];
    inherit(entity.attributes, from.attributes, entity.supertypes);
    if (!entity.supertypes.empty()) {
        for (const Attribute& attribute : from.attributes) {
            if (!attribute.derived || !spendWork(entity.attributes.size())) continue;
            if (Attribute* shared = findAttribute(entity, attribute.declaredBy, attribute.name)) shared->derived = true;
        }
    }
    entity.supertypes.push_back(supertype);

    if (!spendWork(ancestors_[supertype].size())) return;
    for (EntityIndex ancestor : ancestors_[supertype]) addAncestor(index, ancestor);
}

void SchemaBuilder::addAncestor(EntityIndex index, EntityIndex ancestor) {
    if (schema_->isKindOf(index, ancestor)) return;
    setBit(schema_->subtypesAndSelf_, ancestor, index);
    ancestors_[index].push_back(ancestor);
}

Attribute* SchemaBuilder::findAttribute(Entity& entity, EntityIndex ancestor, std::string_view name) {
    for (Attribute& attribute : entity.attributes) {
        if (schema_->isKindOf(ancestor, attribute.declaredBy) && sameName(attribute.name, name)) return &attribute;
    }
    return nullptr;
}

void SchemaBuilder::addAttribute(EntityIndex index, const AttributeDeclaration& declared) {
    Entity& entity = schema_->entities_[index];
    if (!spendWork(entity.attributes.size())) return;
    if (findAttribute(entity, index, declared.name)) return error(declared.name, "declared twice");
    entity.attributes.push_back({.name = std::string(declared.name),
                                 .domain = domainOf(declared.expressionIndex),
                                 .declaredBy = index,
                                 .optional = declared.optional});
}

// Changes an inherited attribute, such as SELF\IfcNamedUnit.Dimensions, which keeps its position in the record.
void SchemaBuilder::redeclare(EntityIndex index, const AttributeDeclaration& declared) {
    Entity& entity = schema_->entities_[index];
    const EntityIndex supertype = schema_->findEntity(declared.redeclaredFrom);
    if (supertype == kNone || !schema_->isKindOf(index, supertype)) {
        return error(declared.redeclaredFrom, "no such supertype");
    }
    // Derived and inverse attributes can be redeclared, too, but findAttribute only finds explicit ones.
    Attribute* attribute = findAttribute(entity, supertype, declared.name);
    if (!attribute) return;
    if (declared.kind == AttributeDeclaration::Kind::Derived) {
        attribute->derived = true;
        return;
    }
    attribute->domain = domainOf(declared.expressionIndex);
    attribute->optional = declared.optional;
    if (!declared.newName.empty()) attribute->name = declared.newName;
}

void SchemaBuilder::resolveInverses(EntityIndex index) {
    Entity& entity = schema_->entities_[index];
    const std::span<const EntityIndex> supertypes = entity.supertypes;
    for (std::size_t i = 0; i < supertypes.size(); ++i) {
        inherit(entity.inverses, schema_->entities_[supertypes[i]].inverses, supertypes.first(i));
    }
    for (const AttributeDeclaration& declared : declared_.entities[index].attributes.itemsIn(declared_.attributes)) {
        if (declared.kind == AttributeDeclaration::Kind::Inverse) addInverse(index, declared);
    }
}

void SchemaBuilder::addInverse(EntityIndex index, const AttributeDeclaration& declared) {
    const Domain* domain = &schema_->domains_[domainOf(declared.expressionIndex)];
    const bool isAggregate = domain->kind == Domain::Kind::Aggregate;
    if (isAggregate) domain = &schema_->domains_[domain->element];
    if (domain->kind != Domain::Kind::Instance) return error(declared.name, "this inverse names no entity");

    const std::vector<Attribute>& attributes = schema_->entities_[domain->entity].attributes;
    std::vector<InverseAttribute>& inverses = schema_->entities_[index].inverses;
    if (!spendWork(attributes.size() + inverses.size())) return;
    const auto inverted = std::find_if(attributes.begin(), attributes.end(), [&](const Attribute& a) {
        return sameName(a.name, declared.invertedAttribute);
    });
    if (inverted == attributes.end()) return error(declared.invertedAttribute, "no such attribute to be inverted");
    const InverseAttribute inverse{.name = std::string(declared.name),
                                   .declaredBy = index,
                                   .referringEntity = domain->entity,
                                   .invertedAttribute = static_cast<std::uint16_t>(inverted - attributes.begin()),
                                   .isAggregate = isAggregate};

    const auto redeclared = std::find_if(inverses.begin(), inverses.end(),
                                         [&](const InverseAttribute& i) { return sameName(i.name, declared.name); });
    if (redeclared != inverses.end()) {
        *redeclared = inverse;
    } else {
        inverses.push_back(inverse);
    }
}

// --- subtypes and accepted references ---

void SchemaBuilder::listSubtypes() {
    for (std::size_t i = 0; i < entityProgress_.size(); ++i) {
        const auto entity = static_cast<EntityIndex>(i);
        for (EntityIndex ancestor : ancestors_[entity]) {
            if (ancestor != entity) schema_->entities_[ancestor].subtypes.push_back(entity);
        }
    }
}

void SchemaBuilder::fillAcceptedEntitiesAndTypes() {
    schema_->acceptedEntities_.resize(schema_->domains_.size() * schema_->wordsPerRow_);
    for (std::size_t i = 0; i < schema_->domains_.size(); ++i) {
        const Domain& domain = schema_->domains_[i];
        if (domain.kind == Domain::Kind::Instance) acceptEntity(static_cast<DomainIndex>(i), domain.entity);
        if (domain.kind == Domain::Kind::Select) acceptMembers(static_cast<DomainIndex>(i));
    }
}

void SchemaBuilder::acceptEntity(DomainIndex domain, EntityIndex entity) {
    const std::size_t words = schema_->wordsPerRow_;
    for (std::size_t word = 0; word < words; ++word) {
        schema_->acceptedEntities_[domain * words + word] |= schema_->subtypesAndSelf_[entity * words + word];
    }
}

// Records which entities and types a select accepts, including the members of nested selects.
void SchemaBuilder::acceptMembers(DomainIndex domain) {
    const Domain& select = schema_->domains_[domain];
    DefinedType& type = schema_->types_[select.type];
    std::vector<TypeIndex> selects{select.base};
    for (std::size_t next = 0; next < selects.size(); ++next) {
        const IndexRange members = declared_.expressions[declared_.types[selects[next]].expressionIndex].names;
        if (!spendWork(members.count * schema_->wordsPerRow_)) return;
        for (std::string_view name : members.itemsIn(declared_.names)) {
            if (const EntityIndex entity = schema_->findEntity(name); entity != kNone) {
                acceptEntity(domain, entity);
                continue;
            }
            const TypeIndex member = schema_->findType(name);
            if (member == kNone) {
                if (next == 0) error(name, "no such type or entity");
            } else if (const Domain& memberDomain = schema_->domains_[schema_->types_[member].domain];
                       memberDomain.kind == Domain::Kind::Select) {
                if (std::find(selects.begin(), selects.end(), memberDomain.base) == selects.end())
                    selects.push_back(memberDomain.base);
            } else if (!schema_->acceptsType(select.type, member)) {
                setBit(schema_->acceptedTypes_, select.type, member);
                type.memberTypes.push_back(member);
            }
        }
    }
}

}    // namespace sdai
