// Splits text from a STEP file into tokens.
//
//   StepLexer lexer(text.begin(), text.end());
//   lexer.take('#') && lexer.takeInstanceNumber(number) && lexer.take('=');
//
// The text may end anywhere, even inside a token. If a token can't be taken for that reason, the lexer stops near the
// end. A caller that has more text should then try again with it before reporting a fault.
#pragma once

#include <cstdint>
#include <string_view>

#include "sdai/step/StepNumbers.h"

namespace sdai {

class LargeNumbers;

class StepLexer {
public:
    // The number of zero bytes that must follow the end, because several bytes are read at a time.
    static constexpr std::size_t kPadding = 16;

    StepLexer() = default;
    StepLexer(const char* begin, const char* end, LargeNumbers* largeNumbers = nullptr)
        : cursor_(begin), end_(end), largeNumbers_(largeNumbers) {}

    const char* cursor() const { return cursor_; }
    bool isNearEnd() const { return end_ - cursor_ < 8; }

    // Skips blanks and comments and returns the first character of the next token, or 0 at the end.
    char next() {
        if (static_cast<unsigned char>(*cursor_) > ' ' && *cursor_ != '/')
            return *cursor_;    // most tokens follow directly
        return nextAfterBlanks();
    }

    bool take(char c) {
        if (next() != c) return false;
        ++cursor_;
        return true;
    }

    // Takes the digits of "#12". Numbers that exceed 32 bits are replaced (see LargeNumbers.h). Returns false if there
    // are no digits, or if no replacement is available.
    bool takeInstanceNumber(std::uint32_t& number) {
        const char* const firstDigit = cursor_;
        const std::uint64_t value = parseDigits(cursor_);
        number = static_cast<std::uint32_t>(value);
        return cursor_ != firstDigit &&
               ((cursor_ - firstDigit <= 10 ? value == number : fitsIn32Bits(firstDigit, value)) ||
                replaceLargeNumber(firstDigit, value, number));
    }

    StepNumber takeNumber() { return parseStepNumber(cursor_); }

    // Takes a keyword, such as IFCWALL, !OWN_TYPE or END-ISO-10303-21. Returns an empty text if there is none.
    std::string_view takeKeyword();

    // Takes the literal of an enumeration, without its dots.
    bool takeLiteral(std::string_view& literal);

    // Takes the text between the quotes. Sets `needsNoDecoding` to true if the text is plain ASCII without escapes.
    bool takeText(std::string_view& raw, bool& needsNoDecoding);
    bool takeBinary(std::string_view& digits);

private:
    char nextAfterBlanks();
    bool skipComment();
    bool fitsIn32Bits(const char* firstDigit, std::uint64_t value) const;
    bool replaceLargeNumber(const char* firstDigit, std::uint64_t value, std::uint32_t& number);

    const char* cursor_ = nullptr;
    const char* end_ = nullptr;
    LargeNumbers* largeNumbers_ = nullptr;
};

// Returns the first position from `from` on where a record seems to begin, with "#12=" or "#12 =", or null. Texts and
// comments can also contain such characters.
const char* findRecord(const char* from, const char* end);

}    // namespace sdai
