// A slot holds one value: an attribute or an element of an aggregate. Most calls that read or write values use these
// functions.
#pragma once

#include <cstdint>

#include "sdai/store/Model.h"

namespace sdai {

struct Slot {
    Model* model = nullptr;
    Value* value = nullptr;
    DomainIndex domain = kNone;     // what the slot may hold
    std::uint16_t attribute = 0;    // attribute that contains the value, at any depth
    std::uint32_t instance = 0;     // instance that has the attribute
    std::uint32_t aggregate = 0;    // innermost aggregate that contains the value, or 0
    std::uint32_t position = 0;     // in that aggregate, from 0
};

// Reads the value as the given kind into `out`, see sdaiGetAttrBN. Returns the status, and leaves `out` unchanged on
// failure. Integers can also be read as reals, and typed values of a select without their type.
int readSlot(const Slot& slot, int kind, void* out);

// Reads the record's value as readSlot does, for values that aren't in a slot. The caller gets copies of its text and
// path, but not of a literal that is read as sdaiENUM.
int readRecord(const tSdaiSelect& record, int kind, void* out);

// Stores the record's value if the schema allows it. Returns the status, and keeps the old value on failure.
int writeSlot(const Slot& slot, const tSdaiSelect& record);

// Converts the record's value for a slot of that domain, without storing it. Returns the status.
int convertRecord(Model& model, DomainIndex domain, const tSdaiSelect& record, Value& converted);

}    // namespace sdai
