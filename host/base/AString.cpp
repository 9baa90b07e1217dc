#include "host/base/AString.h"

#include <ostream>

#include "host/base/Utf8.h"

void AString::assignUtf8(std::string_view utf8) {
    text_.clear();
    appendUtf16(utf8, text_);
}

AString& AString::append(std::string_view utf8) {
    appendUtf16(utf8, text_);
    return *this;
}

void AString::appendUtf8To(std::string& out) const { appendUtf8(text_, out); }

std::string AString::toUtf8() const {
    std::string utf8;
    appendUtf8To(utf8);
    return utf8;
}

AString AString::mid(std::size_t from, std::size_t length) const {
    return from < size() ? AString(text_.substr(from, length)) : AString();
}

AString AString::trimmed() const {
    const std::u16string_view whiteSpace = u" \t\r\n\v\f\u00A0";
    const std::size_t first = text_.find_first_not_of(whiteSpace);
    return first == npos ? AString() : mid(first, text_.find_last_not_of(whiteSpace) + 1 - first);
}

void AString::replaceAll(const AString& part, const AString& replacement) {
    std::size_t match = part.empty() ? npos : text_.find(part.text_);
    if (match == npos) return;
    std::u16string result;
    std::size_t copiedEnd = 0;
    for (; match != npos; match = text_.find(part.text_, copiedEnd)) {
        result.append(text_, copiedEnd, match - copiedEnd).append(replacement.text_);
        copiedEnd = match + part.size();
    }
    text_ = std::move(result.append(text_, copiedEnd));
}

std::ostream& operator<<(std::ostream& out, const AString& text) { return out << text.toUtf8(); }
