// Decodes UTF-8 text from files and callers, which may be invalid.
#pragma once

#include <cstddef>
#include <string_view>

namespace sdai {

struct Utf8Character {
    char32_t code = 0xFFFD;    // U+FFFD for invalid bytes
    std::size_t bytes = 0;     // 0 for invalid bytes
};

// The text must not be empty.
Utf8Character firstCharacter(std::string_view utf8);

}    // namespace sdai
