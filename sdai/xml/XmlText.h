// Converts texts for ifcXML documents.
//
// XML can't express most control characters, but real models contain them. They are written as in a STEP file,
// \X2\0014\X0\, and so survive a round trip.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// Appends the text, escaped for elements and attributes. Returns false if it isn't valid UTF-8; invalid bytes are
// replaced by U+FFFD.
bool appendXmlText(std::string_view utf8, std::string& out);

// Restores the characters that appendXmlText has written as \X2\ escapes.
void restoreControlCharacters(std::string& text);

}    // namespace sdai
