// Converts texts of an XML document to simple values, such as numbers.
#pragma once

#include <string_view>

#include "sdai/schema/Schema.h"
#include "sdai/store/Value.h"

namespace sdai {

std::string_view trimBlanks(std::string_view text);

// Returns false if the text doesn't fit the domain. Eight readable bytes must follow the text.
[[nodiscard]] bool parseXmlValue(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena,
                                 Value& value);

// Converts a text that doesn't fit the domain to a number, a logical value or a text, so that it isn't lost.
Value convertMismatchedXmlText(const Schema& schema, const Domain& domain, std::string_view text, Arena& arena);

}    // namespace sdai
