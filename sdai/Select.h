// A value as passed to and returned by the calls of sdai.h.
#pragma once

#include <cstdint>

// Kind of a value. Booleans are 0 (false) or 2 (true); logicals are 0 (false), 1 (unknown) or 2 (true).
enum SdaiKind : std::int32_t {
    sdaiINTEGER = 0,
    sdaiREAL = 1,
    sdaiBOOLEAN = 2,
    sdaiLOGICAL = 3,
    sdaiSTRING = 4,
    sdaiBINARY = 5,
    sdaiENUM = 6,
    sdaiINSTANCE = 8,
    sdaiAGGR = 9,
    sdaiSELECT = 10,
    sdaiNONE = 21,
};

namespace sdai {

// A value with its kind. In a select, `path` names the value's defined types by their dictionary ids, see
// edmiGetDefinedTypeBN. After reading, the caller owns the text and the path, and must release both with edmiFree.
struct tSdaiSelect {
    std::int32_t pathCount = 0;
    std::int32_t kind = sdaiNONE;
    std::uint32_t* path = nullptr;
    std::uint32_t reserved = 0;    // not used; reading a value into the record leaves it unchanged
    union Data {
        std::int32_t integer;
        double real;
        char* text;          // strings, binaries and literals of enumerations
        std::uint32_t id;    // instances and aggregates
    } value{};
};

}    // namespace sdai
