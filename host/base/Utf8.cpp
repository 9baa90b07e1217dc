#include "host/base/Utf8.h"

#include <algorithm>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool isHighSurrogate(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowSurrogate(char32_t c) { return c >= 0xDC00 && c < 0xE000; }

template <class Text>
std::size_t countAscii(const Text& text, std::size_t from) {
    const auto isAscii = [](auto c) { return static_cast<char32_t>(static_cast<std::make_unsigned_t<decltype(c)>>(c)) < 0x80; };
    return std::find_if_not(text.begin() + from, text.end(), isAscii) - text.begin() - from;
}

// The character that begins at `at`, which moves behind it. A broken one moves it by the bytes that could have begun a
// character, so that what follows is read as it is.
char32_t readUtf8(std::string_view utf8, std::size_t& at) {
    struct Lead { unsigned char mask, bits; int more; char32_t least; };
    constexpr Lead leads[] = {{0x80, 0x00, 0, 0}, {0xE0, 0xC0, 1, 0x80}, {0xF0, 0xE0, 2, 0x800}, {0xF8, 0xF0, 3, 0x10000}};

    const unsigned char first = utf8[at++];
    for (const Lead& lead : leads) {
        if ((first & lead.mask) != lead.bits) continue;
        char32_t c = first & static_cast<unsigned char>(~lead.mask);
        for (int i = 0; i < lead.more; ++i) {
            if (at == utf8.size() || (utf8[at] & 0xC0) != 0x80) return kReplacement;
            c = c << 6 | (utf8[at++] & 0x3F);
        }
        const bool isCharacter = c >= lead.least && c <= 0x10FFFF && !isHighSurrogate(c) && !isLowSurrogate(c);
        return isCharacter ? c : kReplacement;
    }
    return kReplacement;
}

char32_t readUtf16(std::u16string_view text, std::size_t& at) {
    const char32_t c = text[at++];
    if (isHighSurrogate(c) && at < text.size() && isLowSurrogate(text[at])) {
        return 0x10000 + ((c - 0xD800) << 10) + (text[at++] - 0xDC00);
    }
    return isHighSurrogate(c) || isLowSurrogate(c) ? kReplacement : c;
}

void write(char32_t c, std::u16string& out) {
    if (c < 0x10000) {
        out += static_cast<char16_t>(c);
    } else {
        out += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
        out += static_cast<char16_t>(0xDC00 + ((c - 0x10000) & 0x3FF));
    }
}

void write(char32_t c, std::string& out) {
    const auto more = [&](int shift) { out += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6), more(0);
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | c >> 12), more(6), more(0);
    } else {
        out += static_cast<char>(0xF0 | c >> 18), more(12), more(6), more(0);
    }
}

}  // namespace

void appendUtf16(std::string_view utf8, std::u16string& out) {
    for (std::size_t at = 0; at < utf8.size();) {
        const std::size_t ascii = countAscii(utf8, at);
        out.append(utf8.begin() + at, utf8.begin() + at + ascii);
        at += ascii;
        if (at < utf8.size()) write(readUtf8(utf8, at), out);
    }
}

void appendUtf8(std::u16string_view text, std::string& out) {
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t ascii = countAscii(text, at);
        out.append(text.begin() + at, text.begin() + at + ascii);
        at += ascii;
        if (at < text.size()) write(readUtf16(text, at), out);
    }
}
