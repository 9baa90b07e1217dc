// The text of one element as a value, as far as it needs no further elements.
#pragma once

#include <string_view>

#include "sdai/schema/Schema.h"
#include "sdai/store/Value.h"

namespace sdai {

std::string_view trimBlanks(std::string_view text);

// False when the text isn't what the domain wants. Eight readable bytes must follow the text.
[[nodiscard]] bool parseXmlValue(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena,
                                 Value& value);

// A text that isn't what the domain wants, as the nearest that a model can hold.
Value keepXmlValue(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena);

}    // namespace sdai
