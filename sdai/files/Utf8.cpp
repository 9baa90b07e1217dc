#include "sdai/files/Utf8.h"

namespace sdai {

Utf8Character firstCharacter(std::string_view utf8) {
    const auto lead = static_cast<unsigned char>(utf8[0]);
    if (lead < 0x80) return {lead, 1};
    const std::size_t bytes = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || utf8.size() < bytes) return {};
    char32_t code = lead & (0x7Fu >> bytes);
    for (std::size_t i = 1; i < bytes; ++i) {
        if ((utf8[i] & 0xC0) != 0x80) return {};
        code = code << 6 | (utf8[i] & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = code >= 0xD800 && code < 0xE000;
    if (code < kSmallest[bytes] || code > 0x10FFFF || isSurrogate) return {};
    return {code, bytes};
}

}    // namespace sdai
