#include "sdai/store/Dictionary.h"

#include <new>

#include "sdai/schema/NameTable.h"
#include "sdai/store/Model.h"

namespace sdai {

namespace {

std::uint32_t nextEntryId = kFirstDictionaryId;
std::uint32_t lastHandle = 0;

std::uint32_t takeEntryIds(std::size_t count) {
    if (count > 0xFFFF'FFFF - nextEntryId) throw std::bad_alloc();
    const std::uint32_t first = nextEntryId;
    nextEntryId += static_cast<std::uint32_t>(count);
    return first;
}

// Adds only the attributes that the entity itself declares; its list also contains inherited ones.
template <class Attributes>
void addDeclaredAttributes(std::vector<DictionaryEntry>& entries, DictionaryEntry::Kind kind, EntityIndex owner,
                           const Attributes& attributes) {
    for (std::uint16_t i = 0; i != attributes.size(); ++i) {
        if (attributes[i].declaredBy == owner) entries.push_back({kind, owner, i});
    }
}

}    // namespace

std::uint32_t newHandle() {
    if (lastHandle == 0xFFFF'FFFF) throw std::bad_alloc();
    return ++lastHandle;
}

DefinedSchema::DefinedSchema(std::string givenName, std::shared_ptr<const Schema> givenSchema,
                             const DefinedSchema* earlier)
    : name(std::move(givenName)), schema(std::move(givenSchema)), id(newHandle()), dictionary(newHandle()) {
    using Kind = DictionaryEntry::Kind;
    const auto numEntities = static_cast<EntityIndex>(schema->entities().size());
    const auto numTypes = static_cast<TypeIndex>(schema->types().size());
    for (EntityIndex i = 0; i != numEntities; ++i) entries_.push_back({Kind::Entity, i, 0});
    for (TypeIndex i = 0; i != numTypes; ++i) entries_.push_back({Kind::Type, i, 0});
    for (EntityIndex i = 0; i != numEntities; ++i) {
        addDeclaredAttributes(entries_, Kind::InverseAttribute, i, schema->entities()[i].inverses);
        addDeclaredAttributes(entries_, Kind::ExplicitAttribute, i, schema->entities()[i].attributes);
    }
    firstEntryId_ = earlier ? earlier->firstEntryId_ : takeEntryIds(entries_.size());
}

const DictionaryEntry* DefinedSchema::find(std::uint32_t id) const {
    const std::uint32_t index = id - firstEntryId_;
    return index < entries_.size() ? &entries_[index] : nullptr;
}

std::vector<std::uint32_t> DefinedSchema::idsOf(DictionaryEntry::Kind kind) const {
    std::vector<std::uint32_t> ids;
    for (std::uint32_t i = 0; i != entries_.size(); ++i) {
        if (entries_[i].kind == kind) ids.push_back(firstEntryId_ + i);
    }
    return ids;
}

std::uint32_t DefinedSchema::idOfExplicitAttribute(EntityIndex declaredBy, std::string_view attribute) const {
    for (std::uint32_t i = 0; i != entries_.size(); ++i) {
        const DictionaryEntry& entry = entries_[i];
        if (entry.kind == DictionaryEntry::Kind::ExplicitAttribute && entry.owner == declaredBy &&
            nameOf(entry) == attribute) {
            return firstEntryId_ + i;
        }
    }
    return 0;
}

const std::string& DefinedSchema::nameOf(const DictionaryEntry& entry) const {
    switch (entry.kind) {
        case DictionaryEntry::Kind::Type: return schema->types()[entry.owner].name;
        case DictionaryEntry::Kind::InverseAttribute:
            return schema->entities()[entry.owner].inverses[entry.attribute].name;
        case DictionaryEntry::Kind::ExplicitAttribute:
            return schema->entities()[entry.owner].attributes[entry.attribute].name;
        case DictionaryEntry::Kind::Entity: break;
    }
    return schema->entities()[entry.owner].name;
}

int DefinedSchema::read(const DictionaryEntry& entry, std::string_view attribute, tSdaiSelect& record) const {
    using Kind = DictionaryEntry::Kind;
    const bool isAttribute = entry.kind == Kind::InverseAttribute || entry.kind == Kind::ExplicitAttribute;
    if (sameName(attribute, "name")) {
        record.kind = sdaiSTRING;
        record.value.text = const_cast<char*>(nameOf(entry).c_str());
    } else if (entry.kind == Kind::Entity && sameName(attribute, "supertype")) {
        const std::vector<EntityIndex>& supertypes = schema->entities()[entry.owner].supertypes;
        if (supertypes.empty()) return sdaiValueUnset;
        record.kind = sdaiINSTANCE;
        record.value.id = idOfEntity(supertypes[0]);
    } else if (isAttribute && sameName(attribute, "parent_entity")) {
        record.kind = sdaiINSTANCE;
        record.value.id = idOfEntity(entry.owner);
    } else if (entry.kind == Kind::InverseAttribute && sameName(attribute, "inverted_attr")) {
        const InverseAttribute& inverse = schema->entities()[entry.owner].inverses[entry.attribute];
        const Attribute& inverted = schema->entities()[inverse.referringEntity].attributes[inverse.invertedAttribute];
        record.kind = sdaiINSTANCE;
        record.value.id = idOfExplicitAttribute(inverted.declaredBy, inverted.name);
    } else {
        return sdaiNoSuchAttribute;
    }
    return sdaiOK;
}

}    // namespace sdai
