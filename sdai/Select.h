// One value as the calls of sdai.h take and give it.
#pragma once

#include <cstdint>

// What a value is. Booleans are 2 for true and 0 for false; logicals 0 false, 1 unknown, 2 true.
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

// A value with its kind, and the defined types that a select names it by: ids of dictionary entries, as
// edmiGetDefinedTypeBN gives them. Reading hands the text (kinds 4, 5 and 6) and the path to the caller, who
// returns each with edmiFree.
struct tSdaiSelect {
    std::int32_t pathCount = 0;
    std::int32_t kind = sdaiNONE;
    std::uint32_t* path = nullptr;
    std::uint32_t carried = 0;    // handed through untouched
    union Data {
        std::int32_t integer;
        double real;
        char* text;          // kinds 4, 5 and 6
        std::uint32_t id;    // kinds 8 and 9
    } value{};
};

}    // namespace sdai
