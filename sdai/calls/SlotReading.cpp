#include <algorithm>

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

// Stores an integer as sdaiINTEGER, or as sdaiREAL if it doesn't fit into the callers' 32 bits.
void setInteger(std::int64_t integer, tSdaiSelect& record) {
    record.kind = integer == static_cast<std::int32_t>(integer) ? sdaiINTEGER : sdaiREAL;
    if (record.kind == sdaiINTEGER) {
        record.value.integer = static_cast<std::int32_t>(integer);
    } else {
        record.value.real = static_cast<double>(integer);
    }
}

// Stores the value without its defined type. A text isn't copied, and still belongs to the toolkit.
int fillRecord(const Slot& slot, Value value, DomainIndex domain, tSdaiSelect& record) {
    const Schema& schema = slot.model->schema();
    switch (value.kind()) {
        case Value::Kind::Real:
            record.kind = sdaiREAL;
            record.value.real = value.asReal();
            return sdaiOK;
        case Value::Kind::Integer: setInteger(value.asInteger(), record); return sdaiOK;
        case Value::Kind::Logical:
            record.kind = schema.domain(domain).kind == Domain::Kind::Boolean ? sdaiBOOLEAN : sdaiLOGICAL;
            record.value.integer = value.asLogical();
            return sdaiOK;
        case Value::Kind::Enumeration:
            record.kind = sdaiENUM;
            record.value.text = literalOf(schema, domain, value.asEnumeration());
            return record.value.text ? int{sdaiOK} : int{kNoSuchLiteral};
        case Value::Kind::Text:
        case Value::Kind::Binary:
            record.kind = value.kind() == Value::Kind::Text ? sdaiSTRING : sdaiBINARY;
            record.value.text = const_cast<char*>(value.asText().data());
            return sdaiOK;
        case Value::Kind::Instance:
            record.kind = sdaiINSTANCE;
            record.value.id = value.asInstance();
            return sdaiOK;
        case Value::Kind::Aggregate:
            record.kind = sdaiAGGR;
            record.value.id = Database::current()->aggregates.idOf(slot);
            return sdaiOK;
        default: return sdaiValueUnset;
    }
}

template <class Result>
int store(void* out, Result result) {
    *static_cast<Result*>(out) = result;
    return sdaiOK;
}

int storeRecord(void* out, const tSdaiSelect& record) {
    tSdaiSelect& callerRecord = **static_cast<tSdaiSelect**>(out);
    tSdaiSelect copy = record;
    copy.reserved = callerRecord.reserved;
    if (record.kind == sdaiSTRING || record.kind == sdaiBINARY || record.kind == sdaiENUM) {
        copy.value.text = copyForCaller(record.value.text);
    }
    if (record.pathCount) {
        copy.path = static_cast<std::uint32_t*>(allocateForCaller(record.pathCount * sizeof *record.path));
        std::copy_n(record.path, record.pathCount, copy.path);
    }
    callerRecord = copy;
    return sdaiOK;
}

}    // namespace

int readSlot(const Slot& slot, int kind, void* out) {
    tSdaiSelect record;
    if (slot.value->kind() != Value::Kind::Typed) {
        if (const int code = fillRecord(slot, *slot.value, slot.domain, record)) return code;
        return readRecord(record, kind, out);
    }
    const TypedValue& typed = *slot.value->asTyped();
    const auto type = static_cast<TypeIndex>(typed.type);
    if (const int code = fillRecord(slot, typed.value, slot.model->schema().types()[type].domain, record)) return code;
    std::uint32_t typeId = Database::current()->findSchema(slot.model->schema())->idOfType(type);
    record.pathCount = 1;
    record.path = &typeId;
    return readRecord(record, kind, out);
}

int readRecord(const tSdaiSelect& record, int kind, void* out) {
    const bool isBooleanOrLogical = record.kind == sdaiBOOLEAN || record.kind == sdaiLOGICAL;
    switch (kind) {
        case sdaiREAL:
            if (record.kind == sdaiREAL) return store(out, record.value.real);
            if (record.kind == sdaiINTEGER) return store(out, static_cast<double>(record.value.integer));
            return kWrongKind;
        case sdaiBOOLEAN:
            return isBooleanOrLogical && record.value.integer != 1 ? store(out, record.value.integer) : int{kWrongKind};
        case sdaiLOGICAL: return isBooleanOrLogical ? store(out, record.value.integer) : int{kWrongKind};
        case sdaiSELECT: return storeRecord(out, record);
        default: break;
    }
    if (kind != record.kind) return kWrongKind;
    switch (kind) {
        case sdaiINTEGER: return store(out, record.value.integer);
        case sdaiENUM: return store(out, record.value.text);
        case sdaiSTRING:
        case sdaiBINARY: return store(out, copyForCaller(record.value.text));
        default: return store(out, record.value.id);
    }
}

}    // namespace sdai
