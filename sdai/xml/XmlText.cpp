#include "sdai/xml/XmlText.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdint>
#include <cstdio>

#include "sdai/files/Utf8.h"

namespace sdai {
namespace {

// Marks the most common of the characters that are written unchanged.
constexpr std::array<bool, 256> kIsPlain = [] {
    std::array<bool, 256> plain{};
    for (int c = ' '; c < 0x80; ++c) plain[c] = c != '<' && c != '>' && c != '&' && c != '"' && c != '\\';
    return plain;
}();

constexpr std::string_view kEscapeStart = "\\X2\\", kEscapeEnd = "\\X0\\";
constexpr std::size_t kEscapeLength = 12;

// Characters that XML can't contain are written as \X2\ escapes, and so are backslashes that would start such an
// escape. If the text begins with one of these escapes, returns its character, and otherwise 0.
std::uint32_t parseControlEscape(std::string_view text) {
    if (text.size() < kEscapeLength || !text.starts_with(kEscapeStart) || text.substr(8, 4) != kEscapeEnd) return 0;
    std::uint32_t character = 0;
    const char* const digits = text.data() + kEscapeStart.size();
    if (std::from_chars(digits, digits + 4, character, 16).ptr != digits + 4) return 0;
    return character < ' ' || character == '\\' || character >= 0xFFFE ? character : 0;
}

// Appends the replacement for the text's first character. Returns false if it needs none.
bool appendReplacement(std::string_view text, Utf8Character character, std::string& out) {
    switch (character.code) {
        case '<': out += "&lt;"; return true;
        case '>': out += "&gt;"; return true;
        case '&': out += "&amp;"; return true;
        case '"': out += "&quot;"; return true;
        case '\r': out += "&#13;"; return true;    // readers turn a bare one into a line feed
        case '\t':
        case '\n': return false;
    }
    if (character.bytes == 0) {
        out += "\xEF\xBF\xBD";
        return true;
    }
    const bool isControl = character.code < ' ' || character.code == 0xFFFE || character.code == 0xFFFF;
    if (!isControl && !parseControlEscape(text)) return false;
    char escape[kEscapeLength + 1];
    std::snprintf(escape, sizeof escape, "\\X2\\%04X\\X0\\", static_cast<unsigned>(character.code & 0xFFFF));
    out += escape;
    return true;
}

}    // namespace

bool appendXmlText(std::string_view utf8, std::string& out) {
    bool isUtf8 = true;
    std::size_t unchangedStart = 0;    // the text between here and `at` is copied unchanged
    for (std::size_t at = 0; at < utf8.size();) {
        if (kIsPlain[static_cast<unsigned char>(utf8[at])]) {
            ++at;
            continue;
        }
        const Utf8Character character = firstCharacter(utf8.substr(at));
        const std::size_t length = std::max<std::size_t>(character.bytes, 1);
        std::string replacement;
        if (appendReplacement(utf8.substr(at), character, replacement)) {
            out.append(utf8, unchangedStart, at - unchangedStart).append(replacement);
            unchangedStart = at + length;
        }
        isUtf8 = isUtf8 && character.bytes;
        at += length;
    }
    out += utf8.substr(unchangedStart);
    return isUtf8;
}

void restoreControlCharacters(std::string& text) {
    std::size_t at = text.find(kEscapeStart);
    if (at == text.npos) return;
    std::string restored;
    std::size_t unchangedStart = 0;
    for (; at != text.npos; at = text.find(kEscapeStart, at)) {
        const std::uint32_t control = parseControlEscape(std::string_view(text).substr(at));
        if (!control) {
            ++at;
            continue;
        }
        restored.append(text, unchangedStart, at - unchangedStart);
        if (control < 0x80) restored += static_cast<char>(control);
        else restored.append("\xEF\xBF").append(1, static_cast<char>(0x80 | (control & 0x3F)));
        unchangedStart = at += kEscapeLength;
    }
    text = restored.append(text, unchangedStart);
}

}    // namespace sdai
