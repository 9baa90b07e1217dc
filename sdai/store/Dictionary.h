// The declarations of a schema as callers see them: instances with ids and a few readable attributes.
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
    std::uint16_t owner;        // index of the entity that declares the attribute; or of the entity or type itself
    std::uint16_t attribute;    // index among the owner's explicit or inverse attributes
};

// A schema under the name that a caller gave it ("IFC2x_FINAL"). Its ids are of this session and never come again.
class DefinedSchema {
public:
    // The entries keep their ids when the same schema was defined before. Throws std::bad_alloc when none are left.
    DefinedSchema(std::string name, std::shared_ptr<const Schema> schema, const DefinedSchema* before);

    const std::string name;
    const std::shared_ptr<const Schema> schema;
    const SdaiSchema id;
    const SdaiModel dictionary;    // the model in which callers look for the entries

    std::uint32_t idOfEntity(EntityIndex entity) const { return firstEntryId_ + entity; }
    std::uint32_t idOfType(TypeIndex type) const {
        return firstEntryId_ + static_cast<std::uint32_t>(schema->entities().size()) + type;
    }
    // 0 when there is none.
    std::uint32_t idOfAttribute(EntityIndex declaredBy, std::string_view name) const;

    // Null when the id is not of this schema.
    const DictionaryEntry* find(std::uint32_t id) const;
    std::vector<std::uint32_t> idsOf(DictionaryEntry::Kind kind) const;

    const std::string& nameOf(const DictionaryEntry& entry) const;

    // What callers read with sdaiGetAttrBN: "Name" of every entry, "supertype" of entities, the first if there are
    // several, "parent_entity" of attributes and "inverted_attr" of inverse ones. Gives the status; the text in `found`
    // stays the schema's.
    int read(const DictionaryEntry& entry, std::string_view attribute, tSdaiSelect& found) const;

private:
    // The entities first, then the types, then attributes where they are declared.
    std::vector<DictionaryEntry> entries_;
    std::uint32_t firstEntryId_;
};

// A number that no schema, repository, model or iterator had before.
std::uint32_t newHandle();

}    // namespace sdai
