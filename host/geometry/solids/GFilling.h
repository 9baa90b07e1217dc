// The pattern and colour that a face is filled with.
#pragma once

#include <cstdint>

#include "host/base/ElementId.h"

struct GFilling {
    ElementId patternId;
    std::uint32_t color = 0;    // packed: red in the lowest byte

    friend bool operator==(const GFilling&, const GFilling&) = default;
};
