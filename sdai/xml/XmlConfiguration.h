// How ifcXML documents are to be written, as an XML text.
//
//   <configuration id="office-standard"/>
//
// One thing in it has an effect: the `id` of the root element, which stands as `configuration` in the documents that
// are written with it. The form of the documents is the published one, whatever the rest says, since other programs
// read no other.
#pragma once

#include <string>
#include <string_view>

namespace sdai {

// Leads to the configuration that each schema has of its own.
inline constexpr const char* kDefaultXmlConfiguration = "default";

// The name that the configuration gives itself, or the default's. When the text is no XML, the name stays as it was
// and `problem` says why.
[[nodiscard]] bool readXmlConfiguration(std::string_view text, std::string& name, std::string& problem);

}    // namespace sdai
