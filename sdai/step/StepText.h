// Texts as a STEP file writes them, and as UTF-8.
//
// Between its quotes a STEP text holds printable ASCII, with everything else as an escape: \S\d for ä, \X\E4,
// \X2\00E4\X0\, \X4\0001F3E0\X0\. Many programs write plain UTF-8 or Windows bytes instead, or paths with single
// backslashes; those are taken as they are meant.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// What the text between the quotes means, as valid UTF-8 without zero bytes. The result lies in `raw` when there
// is nothing to decode, else in `buffer`.
std::string_view decodeStepText(std::string_view raw, std::string& buffer);

// Appends the text with its quotes.
void appendStepText(std::string_view utf8, std::string& out);

}    // namespace sdai
