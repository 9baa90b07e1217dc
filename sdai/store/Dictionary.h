// The declarations of a schema, presented to callers as instances with ids and a few readable attributes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/schema/Schema.h"

namespace sdai {

struct DictionaryEntry {
    enum class Kind : std::uint8_t { Entity, Type, InverseAttribute, ExplicitAttribute };

    Kind kind;
    std::uint16_t owner;        // index of the entity or type; for attributes, of the entity that declares them
    std::uint16_t attribute;    // index among the owner's explicit or inverse attributes
};

// A schema under the name that a caller defined for it, such as "IFC2x_FINAL". Its ids are never given to another
// schema in this process.
class DefinedSchema {
public:
    // If the same schema was already defined, as `earlier`, its entries keep their ids. Throws std::bad_alloc if no ids
    // are left.
    DefinedSchema(std::string name, std::shared_ptr<const Schema> schema, const DefinedSchema* earlier);

    const std::string name;
    const std::shared_ptr<const Schema> schema;
    const SdaiSchema id;
    const SdaiModel dictionary;    // id of the model in which callers find the entries

    std::uint32_t idOfEntity(EntityIndex entity) const { return firstEntryId_ + entity; }
    std::uint32_t idOfType(TypeIndex type) const {
        return firstEntryId_ + static_cast<std::uint32_t>(schema->entities().size()) + type;
    }
    // Returns 0 if the entity itself declares no explicit attribute of this name.
    std::uint32_t idOfExplicitAttribute(EntityIndex declaredBy, std::string_view name) const;

    // Returns null if the schema has no entry with this id.
    const DictionaryEntry* find(std::uint32_t id) const;
    std::vector<std::uint32_t> idsOf(DictionaryEntry::Kind kind) const;

    const std::string& nameOf(const DictionaryEntry& entry) const;

    // Reads the "Name" of any entry, the first "supertype" of an entity, the "parent_entity" of an attribute, or the
    // "inverted_attr" of an inverse one, for sdaiGetAttrBN. Returns the status. The schema owns the text in `record`.
    int read(const DictionaryEntry& entry, std::string_view attribute, tSdaiSelect& record) const;

private:
    // Entities, then types, then attributes, grouped by the entity that declares them.
    std::vector<DictionaryEntry> entries_;
    std::uint32_t firstEntryId_;
};

// Returns an id that no schema, repository, model or iterator has had before.
std::uint32_t newHandle();

}    // namespace sdai
