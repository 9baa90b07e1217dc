// Layers include each other in one direction only, so that a change never affects the layers below.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "tests/SourceTree.h"

namespace {

// Folders must not include files from those after them in a row. Two rows in opposite orders forbid both directions.
const std::vector<std::string> kLayers[] = {
    {"sdai", "host", "module/toolkit", "module/common", "module/import", "module/families", "app"},
    {"host", "sdai"},
    {"module/common", "module/export", "app"},
    {"module/export", "module/import"},
    {"module/import", "module/export"},
    // The program, the examples and the public headers don't include internal headers of the module.
    {"app", "module"},
    {"app/exporter", "app/commands"},
    {"examples", "module"},
    {"module/api/include", "module"},

    {"sdai/schema", "sdai/store", "sdai/files", "sdai/step", "sdai/xml", "sdai/calls"},
    {"host/base", "host/geometry", "host/document", "host/elements"},
    {"host/geometry/curves", "host/geometry/polygons", "host/geometry/solids", "host/geometry/kernel",
     "host/geometry/booleans"},
    {"host/document/display", "host/document/model", "host/document/interop"},
    {"host/elements/sketch", "host/elements/shells", "host/elements/components", "host/elements/annotation",
     "host/elements/project"},
    {"module/import/session", "module/import/shapes", "module/import/creation", "module/import/openings",
     "module/import/products", "module/import/walk"},
    {"module/export/session", "module/export/properties", "module/export/styles", "module/export/geometry",
     "module/export/products", "module/export/dispatch"},
};

void expectNoInclude(const std::string& folder, const std::string& forbidden) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(inSourceTree(folder.c_str()))) {
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);)
            EXPECT_FALSE(line.starts_with("#include") && line.find('"' + forbidden + '/') != line.npos)
                << entry.path().string() << ": " << line;
    }
}

TEST(Includes, PointDownwards) {
    for (const std::vector<std::string>& layers : kLayers)
        for (std::size_t above = 1; above < layers.size(); ++above)
            for (std::size_t i = 0; i < above; ++i) expectNoInclude(layers[i], layers[above]);
}

}    // namespace
