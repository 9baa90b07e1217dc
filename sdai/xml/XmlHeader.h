// Converts between the header of an ifcXML document and the model "ifc_HeaderModel", which holds the same facts under
// the names of the STEP standard.
#pragma once

#include <string>
#include <string_view>

#include "sdai/store/Model.h"

namespace sdai {

// Collects the elements of a document's header and creates the instances that a STEP file's header has.
class XmlHeaderReader {
public:
    // Adds an element. Several authors, for example, become members of a list. Returns false if the element is unknown.
    bool add(std::string_view element, std::string_view text);

    // Fills the empty header model. Texts that the document doesn't have stay unset, except for the schema's name and
    // the implementation level.
    void fill(Model& header, std::string_view schemaName) const;

private:
    struct Entry {
        std::size_t field;    // index in kFields
        std::string text;
    };
    std::vector<Entry> entries_;
};

// Appends the header's element. Unset values are left out, except for the file's name and the time, which are filled
// in.
void appendXmlHeader(Model* header, const std::string& fileName, std::string& out);

}    // namespace sdai
