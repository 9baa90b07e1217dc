#include "host/base/NarrowString.h"

namespace {

// What Windows-1252 has between 0x80 and 0x9F, where Latin-1 has control characters.
constexpr char16_t kWindows1252[32] = {
    0x20AC, 0,      0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0, 0x017D, 0,
    0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0, 0x017E, 0x0178};

// 0 for what it lacks.
char toAnsi(char16_t c) {
    if (c < 0x80 || (c >= 0xA0 && c < 0x100)) return static_cast<char>(c);
    for (int i = 0; i < 32; ++i) {
        if (kWindows1252[i] == c) return static_cast<char>(0x80 + i);
    }
    return 0;
}

std::string encodeAnsi(const AString& text) {
    std::string bytes;
    for (const char16_t c : text) {
        const char byte = toAnsi(c);
        bytes += byte || !c ? byte : '?';
    }
    return bytes;
}

}  // namespace

NarrowString::NarrowString(const AString& text, CodePage codePage)
    : bytes_(codePage == CodePage::Utf8 ? text.toUtf8() : encodeAnsi(text)) {}

CharStringWrapper convertStringToChar(const AString& text) { return CharStringWrapper(text.toUtf8()); }
