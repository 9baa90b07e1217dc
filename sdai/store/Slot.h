// A place that holds a value, an attribute or an element of an aggregate, and the ways in which callers put values
// there and take them out. All calls that read or write a value end here.
#pragma once

#include <cstdint>

#include "sdai/store/Model.h"

namespace sdai {

struct Slot {
    Model* model = nullptr;
    Value* value = nullptr;
    DomainIndex domain = kNone;     // what may stand there
    std::uint16_t attribute = 0;    // where the value hangs, at whatever depth:
    std::uint32_t instance = 0;     // the instance, its attribute
    std::uint32_t aggregate = 0;    // and the aggregate that holds it, if one does,
    std::uint32_t position = 0;     // at this position from 0
};

// Delivers the value in the form that `kind` asks for: see sdaiGetAttrBN. Gives the status, and leaves `out` alone
// when that isn't 0. Integers are delivered as reals too, and a typed value of a select as its bare value.
int readSlot(const Slot& slot, int kind, void* out);

// The same for a value that stands in no slot. The record's text and path stay the toolkit's: what callers may
// keep is copied.
int deliver(const tSdaiSelect& found, int kind, void* out);

// Puts the record's value there if it fits what the schema says. Gives the status; a refusal leaves the old value.
int writeSlot(const Slot& slot, const tSdaiSelect& record);

// What the record's value becomes in a place of that domain, for those who must look at it before it is stored.
int convertRecord(Model& model, DomainIndex domain, const tSdaiSelect& record, Value& converted);

}    // namespace sdai
