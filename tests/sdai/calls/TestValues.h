// Short forms of values passed to and from the toolkit, for tables of cases.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/store/Status.h"

namespace sdai::testing {

// A value with its kind and the types that qualify it.
struct InputValue {
    int kind;
    double number = 0;             // integers, reals, booleans, logicals and ids
    const char* text = nullptr;    // strings, binaries and literals
    std::vector<const char*> types = {};

    // Calls put(record) with the value. The record is only valid during this call.
    template <class Put>
    void passTo(const char* schema, Put&& put) const {
        std::vector<std::uint32_t> path;
        for (const char* type : types) path.push_back(edmiGetDefinedTypeBN(schema, type));
        tSdaiSelect record;
        record.kind = kind;
        record.pathCount = static_cast<std::int32_t>(path.size());
        record.path = path.empty() ? nullptr : path.data();
        if (text) {
            record.value.text = const_cast<char*>(text);
        } else if (kind == sdaiREAL) {
            record.value.real = number;
        } else {
            record.value.integer = static_cast<std::int32_t>(number);
        }
        put(record);
    }
};

// Returns text such as "Length(real 2.5)", and frees the memory that the record refers to.
inline std::string describeAndFree(tSdaiSelect& record) {
    char number[40] = "";
    std::string shown;
    switch (record.kind) {
        case sdaiINTEGER: shown = "integer " + std::to_string(record.value.integer); break;
        case sdaiREAL:
            std::snprintf(number, sizeof number, "real %g", record.value.real);
            shown = number;
            break;
        case sdaiBOOLEAN: shown = "boolean " + std::to_string(record.value.integer); break;
        case sdaiLOGICAL: shown = "logical " + std::to_string(record.value.integer); break;
        case sdaiSTRING: shown = std::string("string ") + record.value.text; break;
        case sdaiBINARY: shown = std::string("binary ") + record.value.text; break;
        case sdaiENUM: shown = std::string("enum ") + record.value.text; break;
        case sdaiINSTANCE: shown = "#" + std::to_string(record.value.id); break;
        case sdaiAGGR: shown = "aggregate of " + std::to_string(sdaiGetMemberCount(record.value.id)); break;
        default: shown = "kind " + std::to_string(record.kind);
    }
    for (int i = record.pathCount; i-- > 0;) {
        char* name = nullptr;
        sdaiGetAttrBN(record.path[i], "Name", sdaiSTRING, &name);
        shown = std::string(name) + "(" + shown + ")";
        edmiFree(name);
    }
    if (record.kind == sdaiSTRING || record.kind == sdaiBINARY || record.kind == sdaiENUM) edmiFree(record.value.text);
    if (record.path) edmiFree(record.path);
    return shown;
}

// Returns the value as text, or the error code in brackets if `read` fails.
template <class Read>
std::string show(Read&& read) {
    tSdaiSelect record;
    tSdaiSelect* address = &record;
    if (!read(&address)) return "[" + std::to_string(sdaiErrorQuery()) + "]";
    return describeAndFree(record);
}
inline std::string show(SdaiInstance instance, const char* attribute) {
    return show([&](void* out) { return sdaiGetAttrBN(instance, attribute, sdaiSELECT, out); });
}

// Returns text such as "real 1, real 2".
inline std::string showMembers(SdaiAggregate aggregate) {
    std::string shown;
    const int first = sdaiGetLowerIndex(aggregate);
    const int count = sdaiGetMemberCount(aggregate);
    for (int i = first; i < first + count; ++i) {
        if (i != first) shown += ", ";
        shown += show([&](void* out) { return edmiGetAggrElement(aggregate, i, sdaiSELECT, out); });
    }
    return shown;
}

}    // namespace sdai::testing
