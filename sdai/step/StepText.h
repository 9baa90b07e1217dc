// Converts texts between STEP files and UTF-8.
//
// In a STEP file, texts consist of printable ASCII, and everything else is escaped: ä as \S\d, \X\E4 or \X2\00E4\X0\,
// and characters beyond 16 bits like \X4\0001F3E0\X0\. Many programs write plain UTF-8 or Windows characters instead,
// or paths with single backslashes, which are read as they were meant.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// Decodes the text between two quotes to valid UTF-8 without zero bytes. The result points into `raw` if there is
// nothing to decode, and otherwise into `buffer`.
std::string_view decodeStepText(std::string_view raw, std::string& buffer);

// Appends the escaped text in quotes.
void appendStepText(std::string_view utf8, std::string& out);

}    // namespace sdai
