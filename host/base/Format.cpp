#include <charconv>
#include <cmath>

#include "host/base/AString.h"
#include "host/base/Utf8.h"

namespace {

// A parsed placeholder, such as "%-08.3lf".
struct Placeholder {
    bool isLeftAligned = false, hasLeadingZeros = false, hasPlusSign = false;
    int width = 0;
    int precision = -1;
    char16_t typeLetter = 0;
};

int readNumber(std::u16string_view format, std::size_t& position) {
    constexpr int kMax = 1000;    // more than any text needs; a faulty format could otherwise ask for gigabytes
    int number = 0;
    for (; position < format.size() && format[position] >= u'0' && format[position] <= u'9'; ++position) {
        number = std::min(kMax, number * 10 + (format[position] - u'0'));
    }
    return number;
}

Placeholder readPlaceholder(std::u16string_view format, std::size_t& position) {
    Placeholder placeholder;
    for (; position < format.size(); ++position) {
        if (format[position] == u'-') placeholder.isLeftAligned = true;
        else if (format[position] == u'0') placeholder.hasLeadingZeros = true;
        else if (format[position] == u'+') placeholder.hasPlusSign = true;
        else if (format[position] != u' ' && format[position] != u'#') break;
    }
    placeholder.width = readNumber(format, position);
    if (position < format.size() && format[position] == u'.') placeholder.precision = readNumber(format, ++position);
    while (position < format.size() &&
           std::u16string_view(u"lhzjtLqI").find(format[position]) != std::u16string_view::npos)
        ++position;
    if (position < format.size()) placeholder.typeLetter = format[position++];
    return placeholder;
}

std::u16string widen(std::string_view ascii) { return {ascii.begin(), ascii.end()}; }

// Formats an argument, without padding it to the placeholder's width.
struct ArgumentFormatter {
    const Placeholder& placeholder;

    std::u16string operator()(std::u16string_view text) const {
        return std::u16string(text.substr(0, placeholder.precision));
    }

    std::u16string operator()(std::string_view utf8) const {
        std::u16string text;
        appendUtf16(utf8, text);
        return (*this)(std::u16string_view(text));
    }

    std::u16string operator()(char16_t character) const { return std::u16string(1, character); }

    template <std::integral Integer>
    std::u16string operator()(Integer value) const {
        switch (placeholder.typeLetter) {
            case u'c': return std::u16string(1, static_cast<char16_t>(value));
            case u'x': return digits(static_cast<unsigned long long>(value), 16);
            case u'X': return AString(digits(static_cast<unsigned long long>(value), 16)).toUpper().c_str();
            case u'f':
            case u'e':
            case u'g': return (*this)(static_cast<double>(value));
            default: return getPlusSign(value >= 0) + digits(value, 10);
        }
    }

    std::u16string operator()(double value) const {
        const int precision = placeholder.precision < 0 ? 6 : placeholder.precision;
        char buffer[1400];    // 309 digits before the point and 1000 after it
        char* const end = buffer + sizeof buffer;
        std::to_chars_result written{};
        switch (placeholder.typeLetter) {
            case u'f':
            case u'F': written = std::to_chars(buffer, end, value, std::chars_format::fixed, precision); break;
            case u'e':
            case u'E': written = std::to_chars(buffer, end, value, std::chars_format::scientific, precision); break;
            case u'g':
            case u'G': written = std::to_chars(buffer, end, value, std::chars_format::general, precision); break;
            default: written = std::to_chars(buffer, end, value); break;
        }
        return getPlusSign(!std::signbit(value)) + widen({buffer, written.ptr});
    }

private:
    std::u16string getPlusSign(bool isPositive) const { return placeholder.hasPlusSign && isPositive ? u"+" : u""; }

    template <class Integer>
    static std::u16string digits(Integer value, int base) {
        char buffer[24];
        return widen({buffer, std::to_chars(buffer, buffer + sizeof buffer, value, base).ptr});
    }
};

void pad(std::u16string& text, const Placeholder& placeholder, bool isNumber) {
    const std::size_t width = placeholder.width;
    if (text.size() >= width) return;
    const std::size_t missing = width - text.size();
    if (placeholder.isLeftAligned) text.append(missing, u' ');
    else if (placeholder.hasLeadingZeros && isNumber)
        text.insert(text[0] == u'-' || text[0] == u'+' ? 1 : 0, missing, u'0');
    else text.insert(0, missing, u' ');
}

}    // namespace

AString AString::vformat(const AString& format, std::span<const FormatArgument> arguments) {
    const std::u16string_view text = format.text_;
    std::u16string result;
    auto argument = arguments.begin();
    for (std::size_t position = 0; position < text.size();) {
        const std::size_t percent = std::min(text.find(u'%', position), text.size());
        result.append(text, position, percent - position);
        if (percent == text.size()) break;

        position = percent + 1;
        const Placeholder placeholder = readPlaceholder(text, position);
        if (placeholder.typeLetter == u'%') {
            result += u'%';
        } else if (!placeholder.typeLetter || argument == arguments.end()) {
            result.append(text, percent, position - percent);
        } else {
            std::u16string written = std::visit(ArgumentFormatter{placeholder}, argument->value());
            pad(written, placeholder, argument->isNumber());
            result += written;
            ++argument;
        }
    }
    return AString(std::move(result));
}
