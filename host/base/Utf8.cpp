#include "host/base/Utf8.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool isHighSurrogate(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowSurrogate(char32_t c) { return c >= 0xDC00 && c < 0xE000; }

// Appends the characters from `at` up to the first one that isn't ASCII, and moves `at` past them. Nearly all texts are
// ASCII only.
template <class Source, class Target>
void copyAscii(const Source& text, std::size_t& at, Target& out) {
    using Unit = typename Source::value_type;
    constexpr std::uint64_t beyondAscii = sizeof(Unit) == 1 ? 0x8080808080808080 : 0xFF80FF80FF80FF80;
    constexpr std::size_t step = sizeof(std::uint64_t) / sizeof(Unit);

    const std::size_t start = at;
    for (std::uint64_t units; at + step <= text.size(); at += step) {
        std::memcpy(&units, text.data() + at, sizeof units);
        if (units & beyondAscii) break;
    }
    while (at < text.size() && (text[at] & ~0x7F) == 0) ++at;
    const std::size_t size = out.size();
    out.resize(size + at - start);
    std::copy(text.begin() + start, text.begin() + at, out.begin() + size);
}

// Returns the character at `at`, and moves `at` past it. Returns U+FFFD for an invalid character, and only skips the
// bytes that could belong to it, so that the next character is read correctly.
char32_t readUtf8(std::string_view utf8, std::size_t& at) {
    struct Lead {
        unsigned char mask, bits;
        int followingBytes;
        char32_t smallest;
    };
    constexpr Lead leads[] = {
        {0x80, 0x00, 0, 0}, {0xE0, 0xC0, 1, 0x80}, {0xF0, 0xE0, 2, 0x800}, {0xF8, 0xF0, 3, 0x10000}};

    const unsigned char first = utf8[at++];
    for (const Lead& lead : leads) {
        if ((first & lead.mask) != lead.bits) continue;
        char32_t c = first & static_cast<unsigned char>(~lead.mask);
        for (int i = 0; i < lead.followingBytes; ++i) {
            if (at == utf8.size() || (utf8[at] & 0xC0) != 0x80) return kReplacement;
            c = c << 6 | (utf8[at++] & 0x3F);
        }
        const bool isCharacter = c >= lead.smallest && c <= 0x10FFFF && !isHighSurrogate(c) && !isLowSurrogate(c);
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
    const auto addContinuationByte = [&](int shift) { out += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6), addContinuationByte(0);
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | c >> 12), addContinuationByte(6), addContinuationByte(0);
    } else {
        out += static_cast<char>(0xF0 | c >> 18), addContinuationByte(12), addContinuationByte(6),
            addContinuationByte(0);
    }
}

}    // namespace

void appendUtf16(std::string_view utf8, std::u16string& out) {
    out.reserve(out.size() + utf8.size());
    for (std::size_t at = 0; at < utf8.size();) {
        copyAscii(utf8, at, out);
        if (at < utf8.size()) write(readUtf8(utf8, at), out);
    }
}

void appendUtf8(std::u16string_view text, std::string& out) {
    out.reserve(out.size() + text.size());
    for (std::size_t at = 0; at < text.size();) {
        copyAscii(text, at, out);
        if (at < text.size()) write(readUtf16(text, at), out);
    }
}
