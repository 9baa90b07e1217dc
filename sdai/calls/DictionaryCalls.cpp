// Calls about a schema itself: its entities, types and attributes.
#include <algorithm>

#include "sdai/schema/NameTable.h"
#include "sdai/store/Database.h"
#include "sdai/store/Status.h"

using namespace sdai;

namespace {

const DefinedSchema* schemaOf(const Model* model) {
    const Database* database = Database::current();
    return database && model ? database->findSchema(model->schema()) : nullptr;
}

}    // namespace

SdaiInstance sdaiGetEntity(SdaiModel model, const char* entityName) {
    return call("sdaiGetEntity", SdaiInstance{0}, [&] {
        const Database* database = Database::current();
        const DefinedSchema* defined = database ? schemaOf(database->findModel(model)) : nullptr;
        if (!defined) return refuse(kNotOpen, SdaiInstance{0});
        const EntityIndex entity = defined->schema->findEntity(toStringView(entityName));
        return entity == kNone ? refuse(sdaiNoSuchType, SdaiInstance{0}) : defined->idOfEntity(entity);
    });
}

SdaiInstance sdaiGetInstanceType(SdaiInstance instance) {
    return call("sdaiGetInstanceType", SdaiInstance{0}, [&] {
        const FoundInstance found = findInstance(instance);
        if (!found) return refuse(sdaiNoSuchInstance, SdaiInstance{0});
        const DefinedSchema* defined = schemaOf(found.model);
        return defined ? defined->idOfEntity(found.instance->entity) : refuse(kNoSuchSchema, SdaiInstance{0});
    });
}

void edmiGetSubtypes(SdaiInstance entity, int, int* count, SdaiInstance** subtypes) {
    call("edmiGetSubtypes", [&] {
        if (count) *count = 0;
        if (subtypes) *subtypes = nullptr;
        const Database* database = Database::current();
        const DefinedSchema* defined = database ? database->findSchemaOfEntry(entity) : nullptr;
        const DictionaryEntry* entry = defined ? defined->find(entity) : nullptr;
        if (!entry || entry->kind != DictionaryEntry::Kind::Entity) return setStatus(sdaiNoSuchType);
        const std::vector<EntityIndex>& found = defined->schema->entities()[entry->owner].subtypes;
        if (count) *count = static_cast<int>(found.size());
        if (!subtypes) return;
        *subtypes = static_cast<SdaiInstance*>(allocateForCaller(found.size() * sizeof(SdaiInstance)));
        std::ranges::transform(found, *subtypes, [&](EntityIndex subtype) { return defined->idOfEntity(subtype); });
    });
}

SdaiInstance edmiGetDefinedTypeBN(const char* schemaName, const char* typeName) {
    return call("edmiGetDefinedTypeBN", SdaiInstance{0}, [&] {
        const Database* database = Database::current();
        if (!database) return refuse(kNotOpen, SdaiInstance{0});
        const DefinedSchema* defined = database->findSchemaOfFile(toStringView(schemaName));
        if (!defined) return refuse(kNoSuchSchema, SdaiInstance{0});
        const TypeIndex type = defined->schema->findType(toStringView(typeName));
        return type == kNone ? refuse(sdaiNoSuchType, SdaiInstance{0}) : defined->idOfType(type);
    });
}

// Finds the dictionary's entries of one kind: `entityName` is "defined_type", for example. Conditions aren't supported.
int edmiFindInstancesBN(SdaiModel dictionary, const char* entityName, const char* condition, SdaiInstance* found,
                        int capacity, int start) {
    using Kind = DictionaryEntry::Kind;
    struct KindName {
        const char* name;
        Kind kind;
    };
    constexpr KindName kKinds[] = {
        {"entity_definition", Kind::Entity},
        {"defined_type", Kind::Type},
        {"inverse_attribute", Kind::InverseAttribute},
        {"explicit_attribute", Kind::ExplicitAttribute},
    };
    return call("edmiFindInstancesBN", 0, [&] {
        const Database* database = Database::current();
        const DefinedSchema* defined = database ? database->findSchemaOfDictionary(dictionary) : nullptr;
        if (!defined) return refuse(kNotOpen, 0);
        const auto isSought = [&](const KindName& row) { return sameName(row.name, toStringView(entityName)); };
        const KindName* kind = std::ranges::find_if(kKinds, isSought);
        if (kind == std::end(kKinds)) return refuse(sdaiNoSuchType, 0);
        if (!toStringView(condition).empty()) return refuse(kWrongKind, 0);

        const std::vector<std::uint32_t> ids = defined->idsOf(kind->kind);
        const int total = static_cast<int>(ids.size());
        const int first = std::clamp(start, 0, total);
        const int count = found ? std::clamp(capacity, 0, total - first) : 0;
        std::copy_n(ids.begin() + first, count, found);
        return count;
    });
}
