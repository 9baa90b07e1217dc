// The characters of UTF-8 text that came from elsewhere, and so may hold anything.
#pragma once

#include <cstddef>
#include <string_view>

namespace sdai {

struct Utf8Character {
    char32_t code = 0xFFFD;    // what stands for bytes that are no character
    std::size_t bytes = 0;     // 0 for those
};

// The first character of a text that isn't empty.
Utf8Character firstCharacter(std::string_view utf8);

}    // namespace sdai
