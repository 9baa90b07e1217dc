#include "sdai/xml/XmlConfiguration.h"

#include "sdai/xml/XmlParser.h"

namespace sdai {
namespace {

struct RootIdReader final : XmlEvents {
    void startElement(std::string_view, XmlAttributes attributes) override {
        if (depth++ > 0) return;
        for (const auto [prefix, name, value] : attributes) {
            if (name == "id") id = value;
        }
    }
    void endElement() override { --depth; }
    void text(std::string_view) override {}

    int depth = 0;
    std::string id;
};

}    // namespace

bool readXmlConfiguration(std::string_view text, std::string& name, std::string& problem) {
    RootIdReader root;
    XmlParser parser(root);
    if (!parser.parse(text) || !parser.finish()) {
        problem = "line " + std::to_string(parser.line()) + ": " + parser.problem();
        return false;
    }
    name = root.id.empty() ? kDefaultXmlConfiguration : root.id;
    return true;
}

}    // namespace sdai
