// Texts as an ifcXML document holds them.
//
// XML has no way to say a control character, yet real models contain them. They stand as in a STEP file, \X2\0014\X0\,
// and so come back.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// Appends the text for use between tags and in attributes. False when it isn't UTF-8; U+FFFD stands in the place of
// each wrong byte then.
bool appendXmlText(std::string_view utf8, std::string& out);

// Puts the control characters back, when there are any.
void restoreControls(std::string& text);

}    // namespace sdai
