#include "host/base/Utf8.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool isHighSurrogate(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowSurrogate(char32_t c) { return c >= 0xDC00 && c < 0xE000; }

// Appends the characters from `position` up to the first one that isn't ASCII, and moves `position` past them. Nearly
// all texts are ASCII only.
template <class Source, class Target>
void copyAscii(const Source& text, std::size_t& position, Target& out) {
    using Unit = typename Source::value_type;
    constexpr std::uint64_t nonAsciiBits = sizeof(Unit) == 1 ? 0x8080808080808080 : 0xFF80FF80FF80FF80;
    constexpr std::size_t step = sizeof(std::uint64_t) / sizeof(Unit);

    const std::size_t start = position;
    for (std::uint64_t units; position + step <= text.size(); position += step) {
        std::memcpy(&units, text.data() + position, sizeof units);
        if (units & nonAsciiBits) break;
    }
    while (position < text.size() && (text[position] & ~0x7F) == 0) ++position;
    const std::size_t oldSize = out.size();
    out.resize(oldSize + position - start);
    std::copy(text.begin() + start, text.begin() + position, out.begin() + oldSize);
}

// Returns the character at `position`, and moves `position` past it. Returns U+FFFD for an invalid character, and only
// skips the bytes that could belong to it, so that the next character is read correctly.
char32_t readUtf8(std::string_view utf8, std::size_t& position) {
    struct LeadByte {
        unsigned char mask, bits;
        int followingBytes;
        char32_t smallestCharacter;
    };
    constexpr LeadByte leadBytes[] = {
        {0x80, 0x00, 0, 0}, {0xE0, 0xC0, 1, 0x80}, {0xF0, 0xE0, 2, 0x800}, {0xF8, 0xF0, 3, 0x10000}};

    const unsigned char first = utf8[position++];
    for (const LeadByte& leadByte : leadBytes) {
        if ((first & leadByte.mask) != leadByte.bits) continue;
        char32_t c = first & static_cast<unsigned char>(~leadByte.mask);
        for (int i = 0; i < leadByte.followingBytes; ++i) {
            if (position == utf8.size() || (utf8[position] & 0xC0) != 0x80) return kReplacement;
            c = c << 6 | (utf8[position++] & 0x3F);
        }
        const bool isCharacter =
            c >= leadByte.smallestCharacter && c <= 0x10FFFF && !isHighSurrogate(c) && !isLowSurrogate(c);
        return isCharacter ? c : kReplacement;
    }
    return kReplacement;
}

char32_t readUtf16(std::u16string_view text, std::size_t& position) {
    const char32_t c = text[position++];
    if (isHighSurrogate(c) && position < text.size() && isLowSurrogate(text[position])) {
        return 0x10000 + ((c - 0xD800) << 10) + (text[position++] - 0xDC00);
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
    for (std::size_t position = 0; position < utf8.size();) {
        copyAscii(utf8, position, out);
        if (position < utf8.size()) write(readUtf8(utf8, position), out);
    }
}

void appendUtf8(std::u16string_view text, std::string& out) {
    out.reserve(out.size() + text.size());
    for (std::size_t position = 0; position < text.size();) {
        copyAscii(text, position, out);
        if (position < text.size()) write(readUtf16(text, position), out);
    }
}
