#include "sdai/XmlText.h"

#include <array>
#include <charconv>
#include <cstdint>
#include <cstdio>

namespace sdai {
namespace {

enum Class : std::uint8_t { kPlain, kMarkup, kControl, kBackslash, kBeyondAscii };

constexpr std::array<Class, 256> kClasses = [] {
    std::array<Class, 256> classes{};
    for (int c = 0; c < 256; ++c) classes[c] = c < ' ' ? kControl : c >= 0x80 ? kBeyondAscii : kPlain;
    classes['\t'] = classes['\n'] = kPlain;
    for (unsigned char c : {'<', '>', '&', '"', '\r'}) classes[c] = kMarkup;
    classes['\\'] = kBackslash;
    return classes;
}();

std::string_view escapeOf(char c) {
    switch (c) {
        case '<': return "&lt;";
        case '>': return "&gt;";
        case '&': return "&amp;";
        case '"': return "&quot;";
        default:  return "&#13;";    // readers make a line feed of a bare one
    }
}

constexpr std::string_view kBeforeControl = "\\X2\\", kBehindControl = "\\X0\\";
constexpr std::size_t kControlLength = 12;

void appendControl(std::uint32_t character, std::string& out) {
    char text[kControlLength + 1];
    std::snprintf(text, sizeof text, "\\X2\\%04X\\X0\\", static_cast<unsigned>(character & 0xFFFF));
    out += text;
}

// The character that the text starts with stands for a control character, or for a backslash that would look like the
// start of one. 0 when it doesn't.
std::uint32_t controlAt(std::string_view text) {
    if (text.size() < kControlLength || !text.starts_with(kBeforeControl) || text.substr(8, 4) != kBehindControl)
        return 0;
    std::uint32_t character = 0;
    const char* const digits = text.data() + kBeforeControl.size();
    if (std::from_chars(digits, digits + 4, character, 16).ptr != digits + 4) return 0;
    return character < ' ' || character == '\\' || character >= 0xFFFE ? character : 0;
}

struct Character {
    std::uint32_t code = 0;
    std::size_t length = 0;    // 0: no UTF-8
};

Character decode(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    if (first < 0xC2 || first > 0xF4 || text.size() < length) return {};
    std::uint32_t code = first & (0x7Fu >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if ((text[i] & 0xC0) != 0x80) return {};
        code = code << 6 | (text[i] & 0x3F);
    }
    constexpr std::uint32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = code >= 0xD800 && code < 0xE000;
    if (code < kSmallest[length] || code > 0x10FFFF || isSurrogate) return {};
    return {code, length};
}

}  // namespace

bool appendXmlText(std::string_view utf8, std::string& out) {
    bool isUtf8 = true;
    std::size_t from = 0;    // what lies between here and `at` goes out as it is
    for (std::size_t at = 0; at < utf8.size();) {
        const char c = utf8[at];
        Character character{static_cast<unsigned char>(c), 1};
        const Class kind = kClasses[static_cast<unsigned char>(c)];
        if (kind == kBeyondAscii) character = decode(utf8.substr(at));
        const bool isNoCharacter = character.code == 0xFFFE || character.code == 0xFFFF;
        const bool staysAsItIs = kind == kPlain || (kind == kBeyondAscii && character.length && !isNoCharacter) ||
                                 (kind == kBackslash && !controlAt(utf8.substr(at)));
        if (!staysAsItIs) {
            out += utf8.substr(from, at - from);
            if (kind == kMarkup) out += escapeOf(c);
            else if (character.length) appendControl(character.code, out);
            else out += "\xEF\xBF\xBD";
            isUtf8 = isUtf8 && character.length;
            from = at + std::max<std::size_t>(character.length, 1);
        }
        at += std::max<std::size_t>(character.length, 1);
    }
    out += utf8.substr(from);
    return isUtf8;
}

void restoreControls(std::string& text) {
    std::size_t at = text.find(kBeforeControl);
    if (at == text.npos) return;
    std::string restored;
    std::size_t from = 0;
    for (; at != text.npos; at = text.find(kBeforeControl, at)) {
        const std::uint32_t control = controlAt(std::string_view(text).substr(at));
        if (!control) {
            ++at;
            continue;
        }
        restored.append(text, from, at - from);
        if (control < 0x80) restored += static_cast<char>(control);
        else restored.append("\xEF\xBF").append(1, static_cast<char>(0x80 | (control & 0x3F)));
        from = at += kControlLength;
    }
    text = restored.append(text, from);
}

}  // namespace sdai
