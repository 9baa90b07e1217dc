// Converts between UTF-8 and UTF-16. Invalid input becomes U+FFFD.
#pragma once

#include <string>
#include <string_view>

void appendUtf16(std::string_view utf8, std::u16string& out);
void appendUtf8(std::u16string_view text, std::string& out);
