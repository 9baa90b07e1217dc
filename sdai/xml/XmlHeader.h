// The header of an ifcXML document and the model of a file's header, "ifc_HeaderModel": the same facts under the names
// of two standards.
#pragma once

#include <string>
#include <string_view>

#include "sdai/store/Model.h"

namespace sdai {

// Gathers what the header's elements say and makes the instances that a STEP file's header has.
class XmlHeaderReader {
public:
    // An element that comes again adds a member: several authors, say. False for an element that is unknown.
    bool add(std::string_view element, std::string_view text);

    // What the document didn't say stays unset.
    void fill(Model& header, std::string_view schemaName) const;

private:
    struct Entry {
        std::size_t field;
        std::string text;
    };
    std::vector<Entry> entries_;
};

// Appends the header's element. What the model leaves open is left out, but for the name of the file and the time.
void appendXmlHeader(Model* header, const std::string& file, std::string& out);

}    // namespace sdai
