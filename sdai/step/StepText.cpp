#include "sdai/step/StepText.h"

#include <algorithm>

#include "sdai/files/Utf8.h"
#include "sdai/step/Iso8859.h"

namespace sdai {
namespace {

constexpr char32_t kReplacementCharacter = 0xFFFD;

// Appends the character, or U+FFFD if it is invalid or zero, because a C string ends at a zero.
void appendUtf8(char32_t c, std::string& out) {
    if (c == 0 || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = kReplacementCharacter;
    if (c < 0x80) {
        out += static_cast<char>(c);
        return;
    }
    const int continuationBytes = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    constexpr unsigned char kLead[] = {0, 0xC0, 0xE0, 0xF0};
    out += static_cast<char>(kLead[continuationBytes] | c >> 6 * continuationBytes);
    for (int i = continuationBytes - 1; i >= 0; --i) out += static_cast<char>(0x80 | (c >> 6 * i & 0x3F));
}

bool isUtf8(std::string_view text) {
    while (!text.empty()) {
        const std::size_t bytes = firstCharacter(text).bytes;
        if (bytes == 0) return false;
        text.remove_prefix(bytes);
    }
    return true;
}

bool takeHex(std::string_view& text, std::size_t digits, char32_t& value) {
    if (text.size() < digits) return false;
    char32_t result = 0;
    for (std::size_t i = 0; i < digits; ++i) {
        const char c = text[i];
        const bool isDecimal = c >= '0' && c <= '9';
        const char letter = static_cast<char>(c & ~0x20);
        if (!isDecimal && (letter < 'A' || letter > 'F')) return false;
        result = result << 4 | static_cast<char32_t>(isDecimal ? c - '0' : letter - 'A' + 10);
    }
    value = result;
    text.remove_prefix(digits);
    return true;
}

class Decoder {
public:
    Decoder(std::string_view raw, std::string& out) : remaining_(raw), out_(out), bytesAreUtf8_(isUtf8(raw)) {}

    void decode() {
        while (!remaining_.empty()) {
            const char c = remaining_.front();
            if (c == '\\' && takeEscape()) continue;
            const bool isDoubled = c == '\'' && remaining_.size() > 1 && remaining_[1] == '\'';
            remaining_.remove_prefix(isDoubled ? 2 : 1);
            appendByte(c);
        }
    }

private:
    void appendByte(char c) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte >= 0x80 && !bytesAreUtf8_) return appendUtf8(fromIso8859(1, byte), out_);
        if (byte == 0) return appendUtf8(kReplacementCharacter, out_);
        out_ += c;
    }

    // Returns false for an ordinary backslash, as in a path.
    bool takeEscape() {
        std::string_view text = remaining_;
        if (take(text, "\\\\")) {
            out_ += '\\';
        } else if ((take(text, "\\X2\\") && takeWideCharacters(text, 4)) ||
                   (take(text, "\\X4\\") && takeWideCharacters(text, 8))) {
            // takeWideCharacters has appended the characters.
        } else if (char32_t c = 0; take(text, "\\X\\") && takeHex(text, 2, c)) {
            appendUtf8(c, out_);
        } else if (text = remaining_; take(text, "\\S\\") && !text.empty() && text[0] >= ' ' && text[0] < 127) {
            appendUtf8(fromIso8859(iso8859Part_, static_cast<unsigned char>(text[0] | 0x80)), out_);
            // If the shifted character is a quote, some files double it. The quotes after it are always doubled, so an
            // even number of quotes in all means that this one was, too.
            const std::size_t quoteCount = std::min(text.find_first_not_of('\''), text.size());
            text.remove_prefix(quoteCount > 0 && quoteCount % 2 == 0 ? 2 : 1);
        } else if (text = remaining_;
                   text.size() > 3 && take(text, "\\P") && text[0] >= 'A' && text[0] <= 'I' && text[1] == '\\') {
            iso8859Part_ = text[0] - 'A' + 1;
            text.remove_prefix(2);
        } else {
            return false;
        }
        remaining_ = text;
        return true;
    }

    static bool take(std::string_view& text, std::string_view prefix) {
        if (!text.starts_with(prefix)) return false;
        text.remove_prefix(prefix.size());
        return true;
    }

    // Decodes characters of `digits` digits each, up to \X0\. Some programs write surrogate pairs instead of \X4\, and
    // some write the contents of their memory, with a byte order mark at the start and a zero byte at the end.
    bool takeWideCharacters(std::string_view& text, std::size_t digits) {
        constexpr char32_t kByteOrderMark = 0xFEFF;
        const std::size_t sizeBefore = text.size();
        char32_t firstHalf = 0, c;
        while (takeHex(text, digits, c)) {
            if (c == kByteOrderMark) continue;
            const bool isSecondHalf = firstHalf && c >= 0xDC00 && c < 0xE000;
            if (isSecondHalf) c = 0x10000 + ((firstHalf - 0xD800) << 10) + (c - 0xDC00);
            if (firstHalf && !isSecondHalf) appendUtf8(kReplacementCharacter, out_);
            firstHalf = c >= 0xD800 && c < 0xDC00 ? c : 0;
            if (!firstHalf) appendUtf8(c, out_);
        }
        if (firstHalf) appendUtf8(kReplacementCharacter, out_);
        return take(text, "\\X0\\") || take(text, "00\\X0\\") || text.size() != sizeBefore;
    }

    std::string_view remaining_;
    std::string& out_;
    bool bytesAreUtf8_;
    int iso8859Part_ = 1;
};

bool isPlain(char c) { return c >= ' ' && c < 127 && c != '\'' && c != '\\'; }

void appendHex(char32_t c, int digits, std::string& out) {
    for (int i = digits - 1; i >= 0; --i) out += "0123456789ABCDEF"[c >> 4 * i & 15];
}

// Moves the leading characters that need an \X2\ or \X4\ escape from `text` to `out`, where they are escaped.
void escapeLeadingCharacters(std::string_view& text, std::string& out) {
    int openDigits = 0;    // digits per character of the current escape
    while (!text.empty() && !isPlain(text[0]) && text[0] != '\'' && text[0] != '\\') {
        const auto [code, bytes] = firstCharacter(text);
        text.remove_prefix(std::max<std::size_t>(bytes, 1));
        const int digits = code < 0x10000 ? 4 : 8;
        if (digits != openDigits) {
            if (openDigits) out += "\\X0\\";
            out += digits == 4 ? "\\X2\\" : "\\X4\\";
            openDigits = digits;
        }
        appendHex(code, digits, out);
    }
    out += "\\X0\\";
}

}    // namespace

std::string_view decodeStepText(std::string_view raw, std::string& buffer) {
    const bool needsNoDecoding = raw.find_first_of(std::string_view("'\\\0", 3)) == raw.npos && isUtf8(raw);
    if (needsNoDecoding) return raw;
    buffer.clear();
    Decoder(raw, buffer).decode();
    return buffer;
}

void appendStepText(std::string_view utf8, std::string& out) {
    out += '\'';
    while (!utf8.empty()) {
        std::size_t plainCount = 0;
        while (plainCount < utf8.size() && isPlain(utf8[plainCount])) ++plainCount;
        out += utf8.substr(0, plainCount);
        utf8.remove_prefix(plainCount);
        if (utf8.empty()) break;
        if (const char c = utf8[0]; c == '\'' || c == '\\') {
            out.append(2, c);
            utf8.remove_prefix(1);
        } else {
            escapeLeadingCharacters(utf8, out);
        }
    }
    out += '\'';
}

}    // namespace sdai
