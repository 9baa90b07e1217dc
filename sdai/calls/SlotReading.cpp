#include <limits>

#include "sdai/store/Database.h"
#include "sdai/store/Slot.h"
#include "sdai/store/Status.h"

namespace sdai {

namespace {

// Returns the text of an enumeration's literal, which the schema owns, or null if there is none.
char* literalOf(const Schema& schema, DomainIndex domain, std::uint32_t literal) {
    const TypeIndex enumeration = schema.domain(domain).base;
    if (enumeration == kNone || literal >= schema.types()[enumeration].literals.size()) return nullptr;
    return const_cast<char*>(schema.types()[enumeration].literals[literal].c_str());
}

// Describes an integer as sdaiINTEGER, or as sdaiREAL if it doesn't fit into the callers' 32 bits.
void describeInteger(std::int64_t integer, tSdaiSelect& found) {
    found.kind = integer == static_cast<std::int32_t>(integer) ? sdaiINTEGER : sdaiREAL;
    if (found.kind == sdaiINTEGER) {
        found.value.integer = static_cast<std::int32_t>(integer);
    } else {
        found.value.real = static_cast<double>(integer);
    }
}

// Describes the value without its defined type. A text isn't copied, and still belongs to the toolkit.
int describe(const Slot& slot, Value value, DomainIndex domain, tSdaiSelect& found) {
    const Schema& schema = slot.model->schema();
    switch (value.is()) {
        case Value::Is::Real:
            found.kind = sdaiREAL;
            found.value.real = value.asReal();
            return sdaiOK;
        case Value::Is::Integer: describeInteger(value.asInteger(), found); return sdaiOK;
        case Value::Is::Logical:
            found.kind = schema.domain(domain).kind == Domain::Kind::Boolean ? sdaiBOOLEAN : sdaiLOGICAL;
            found.value.integer = value.asLogical();
            return sdaiOK;
        case Value::Is::Enumeration:
            found.kind = sdaiENUM;
            found.value.text = literalOf(schema, domain, value.asEnumeration());
            return found.value.text ? int{sdaiOK} : int{kNoSuchLiteral};
        case Value::Is::Text:
        case Value::Is::Binary:
            found.kind = value.is() == Value::Is::Text ? sdaiSTRING : sdaiBINARY;
            found.value.text = const_cast<char*>(value.asText().data());
            return sdaiOK;
        case Value::Is::Instance:
            found.kind = sdaiINSTANCE;
            found.value.id = value.asInstance();
            return sdaiOK;
        case Value::Is::Aggregate:
            found.kind = sdaiAGGR;
            found.value.id = Database::current()->aggregates.idOf(slot);
            return sdaiOK;
        default: return sdaiValueUnset;
    }
}

template <class Result>
int store(void* out, Result result) {
    *static_cast<Result*>(out) = result;
    return sdaiOK;
}

int storeRecord(void* out, const tSdaiSelect& found) {
    tSdaiSelect& record = **static_cast<tSdaiSelect**>(out);
    tSdaiSelect copy = found;
    copy.reserved = record.reserved;
    if (found.kind == sdaiSTRING || found.kind == sdaiBINARY || found.kind == sdaiENUM) {
        copy.value.text = copyForCaller(found.value.text);
    }
    if (found.pathCount) {
        copy.path = static_cast<std::uint32_t*>(allocateForCaller(found.pathCount * sizeof *found.path));
        std::copy_n(found.path, found.pathCount, copy.path);
    }
    record = copy;
    return sdaiOK;
}

}    // namespace

int readSlot(const Slot& slot, int kind, void* out) {
    tSdaiSelect found;
    if (slot.value->is() != Value::Is::Typed) {
        if (const int code = describe(slot, *slot.value, slot.domain, found)) return code;
        return readValue(found, kind, out);
    }
    const Typed& typed = *slot.value->asTyped();
    const auto type = static_cast<TypeIndex>(typed.type);
    if (const int code = describe(slot, typed.value, slot.model->schema().types()[type].domain, found)) return code;
    std::uint32_t entry = Database::current()->findSchema(slot.model->schema())->idOfType(type);
    found.pathCount = 1;
    found.path = &entry;
    return readValue(found, kind, out);
}

int readValue(const tSdaiSelect& found, int kind, void* out) {
    const bool isLogical = found.kind == sdaiBOOLEAN || found.kind == sdaiLOGICAL;
    switch (kind) {
        case sdaiREAL:
            if (found.kind == sdaiREAL) return store(out, found.value.real);
            if (found.kind == sdaiINTEGER) return store(out, static_cast<double>(found.value.integer));
            return kWrongKind;
        case sdaiBOOLEAN:
            return isLogical && found.value.integer != 1 ? store(out, found.value.integer) : int{kWrongKind};
        case sdaiLOGICAL: return isLogical ? store(out, found.value.integer) : int{kWrongKind};
        case sdaiSELECT: return storeRecord(out, found);
        default: break;
    }
    if (kind != found.kind) return kWrongKind;
    switch (kind) {
        case sdaiINTEGER: return store(out, found.value.integer);
        case sdaiENUM: return store(out, found.value.text);
        case sdaiSTRING:
        case sdaiBINARY: return store(out, copyForCaller(found.value.text));
        default: return store(out, found.value.id);
    }
}

}    // namespace sdai
