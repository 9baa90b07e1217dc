// Attributes by name: of the instances in the models, and of the entries of the dictionary.
#include "sdai/store/Database.h"
#include "sdai/store/Slot.h"
#include "sdai/store/Status.h"

using namespace sdai;

namespace {

struct NamedAttribute {
    Found owner;
    FoundAttribute attribute;
};

// Gives the status.
int findAttribute(SdaiInstance id, const char* name, NamedAttribute& found) {
    found.owner = findInstance(id);
    if (!found.owner) return kNoSuchOwner;
    if (found.owner.model->access() == Model::Access::Closed) return kNotOpen;
    found.attribute = found.owner.model->findAttribute(found.owner.instance->entity, name ? name : "");
    return found.attribute ? int{sdaiOK} : int{sdaiNoSuchAttribute};
}

const Attribute& declarationOf(const NamedAttribute& found) {
    return found.owner.model->schema().entities()[found.owner.instance->entity].attributes[found.attribute.explicitIndex];
}

Slot slotOf(SdaiInstance id, const NamedAttribute& found) {
    const std::uint16_t index = found.attribute.explicitIndex;
    return {found.owner.model, &found.owner.instance->values[index], declarationOf(found).domain, index, id};
}

// For changes: only explicit attributes that the entity doesn't derive, in a model that is open for them.
int findSlotToChange(SdaiInstance id, const char* name, Slot& slot) {
    NamedAttribute found;
    if (const int code = findAttribute(id, name, found)) return code;
    if (found.owner.model->access() != Model::Access::ReadWrite) return kReadOnly;
    if (found.attribute.explicitIndex == kNone || declarationOf(found).derived) return kReadOnly;
    slot = slotOf(id, found);
    return sdaiOK;
}

// Inverse attributes have no value of their own. Asked for a value of any kind, the toolkit says that there is
// none: callers then look into the inverses that they manage themselves.
int readInverse(SdaiInstance id, const NamedAttribute& found, int kind, void* out) {
    if (kind == sdaiSELECT) return sdaiValueUnset;
    const Schema& schema = found.owner.model->schema();
    const std::uint16_t index = found.attribute.inverseIndex;
    const InverseAttribute& inverse = schema.entities()[found.owner.instance->entity].inverses[index];
    if (kind != sdaiAGGR && (kind != sdaiINSTANCE || inverse.aggregate)) return kWrongKind;

    std::vector<Reference> references;
    references.reserve(16);    // few have more
    found.owner.model->references().collect(id, references);
    std::vector<std::uint32_t> referrers;
    for (const Reference& reference : references) {
        const EntityIndex entity = findInstance(reference.referrer).instance->entity;
        if (reference.attribute != inverse.invertedAttribute || !schema.isKindOf(entity, inverse.referring)) continue;
        referrers.push_back(reference.referrer);
    }
    if (referrers.empty()) return sdaiValueUnset;
    auto& result = *static_cast<std::uint32_t*>(out);
    result = kind == sdaiINSTANCE ? referrers[0] : Database::open()->computed.idOfInverse(id, index, std::move(referrers));
    return sdaiOK;
}

int readAttribute(SdaiInstance id, const char* name, int kind, void* out) {
    NamedAttribute found;
    if (const int code = findAttribute(id, name, found)) return code;
    if (found.attribute.explicitIndex == kNone) return readInverse(id, found, kind, out);
    return readSlot(slotOf(id, found), kind, out);
}

int readDictionary(SdaiInstance id, const char* name, int kind, void* out) {
    const DefinedSchema* schema = Database::open() ? Database::open()->findSchemaOfEntry(id) : nullptr;
    if (!schema) return kNoSuchOwner;
    tSdaiSelect found;
    const int code = schema->read(*schema->find(id), given(name), found);
    return code ? code : deliver(found, kind, out);
}

// The record that stands for what sdaiPutAttrBN was given.
int recordOf(int kind, const void* value, tSdaiSelect& record) {
    if (!value) return kWrongKind;
    record.kind = kind;
    switch (kind) {
        case sdaiINTEGER:
        case sdaiBOOLEAN:
        case sdaiLOGICAL: record.value.integer = *static_cast<const std::int32_t*>(value); return sdaiOK;
        case sdaiREAL: record.value.real = *static_cast<const double*>(value); return sdaiOK;
        case sdaiSTRING:
        case sdaiBINARY:
        case sdaiENUM: record.value.text = const_cast<char*>(static_cast<const char*>(value)); return sdaiOK;
        case sdaiINSTANCE: record.value.id = *static_cast<const std::uint32_t*>(value); return sdaiOK;
        case sdaiSELECT: record = *static_cast<const tSdaiSelect*>(value); return sdaiOK;
        default: return kWrongKind;
    }
}

}  // namespace

void* sdaiGetAttrBN(SdaiInstance instance, const char* attribute, int kind, void* out) {
    return call("sdaiGetAttrBN", static_cast<void*>(nullptr), [&]() -> void* {
        const int code = !out                             ? int{kWrongKind}
                         : instance >= kFirstDictionaryId ? readDictionary(instance, attribute, kind, out)
                                                          : readAttribute(instance, attribute, kind, out);
        return code ? refuse(code, nullptr) : out;
    });
}

void sdaiPutAttrBN(SdaiInstance instance, const char* attribute, int kind, const void* value) {
    call("sdaiPutAttrBN", [&] {
        Slot slot;
        tSdaiSelect record;
        if (const int code = findSlotToChange(instance, attribute, slot)) return setStatus(code);
        if (const int code = recordOf(kind, value, record)) return setStatus(code);
        setStatus(writeSlot(slot, record));
    });
}

void sdaiUnsetAttrBN(SdaiInstance instance, const char* attribute) {
    call("sdaiUnsetAttrBN", [&] {
        Slot slot;
        if (const int code = findSlotToChange(instance, attribute, slot)) return setStatus(code);
        slot.model->set(instance, slot.attribute, Value());
    });
}

SdaiAggregate sdaiCreateAggrBN(SdaiInstance instance, const char* attribute) {
    return call("sdaiCreateAggrBN", SdaiAggregate{0}, [&] {
        Slot slot;
        if (const int code = findSlotToChange(instance, attribute, slot)) return refuse(code, SdaiAggregate{0});
        if (slot.model->schema().domain(slot.domain).kind != Domain::Kind::Aggregate) return refuse(kWrongKind, SdaiAggregate{0});
        return Database::open()->aggregates.create(slot);
    });
}
