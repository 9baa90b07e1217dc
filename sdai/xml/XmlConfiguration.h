// Reads how ifcXML documents are to be written, from an XML text.
//
//   <configuration id="office-standard"/>
//
// Only the `id` of the root element has an effect: documents that are written with it name it as their `configuration`.
// The rest is ignored, because other programs can only read documents in the published form.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// The name of the configuration that is used if the caller gives none. Documents then name the configuration of their
// schema, such as "i-ifc2x3".
inline constexpr const char* kDefaultXmlConfiguration = "default";

// Sets `name` to the configuration's id or, without one, to the default. Returns false and sets `problem` if the text
// isn't well-formed XML.
[[nodiscard]] bool readXmlConfiguration(std::string_view text, std::string& name, std::string& problem);

}    // namespace sdai
