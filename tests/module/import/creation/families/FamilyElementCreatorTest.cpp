#include "module/import/creation/families/FamilyElementCreator.h"

#include <gtest/gtest.h>

#include "ImporterIFC.h"
#include "host/document/model/ADocument.h"

namespace {

TEST(FamilyNames, AreKeptApart) {
    ADocument document;
    document.add(std::make_unique<Family>("Chair", OST_Furniture));
    ImporterIFC importer(InterfaceFileType{}, &document);
    const struct { const char* wanted; int number; const char* given; } cases[] = {
        {"Bench", 315, "Bench"},
        {"Bench", 315, "Bench 315"},
        {"BENCH", 315, "BENCH 2"},
        {"Bench", 315, "Bench 3"},
        {"Chair", 2,   "Chair 2"},
        {"Chair", 2,   "Chair 3"},
        {"Chair", 3,   "Chair 4"},
    };
    for (const auto& c : cases) EXPECT_EQ(takeFamilyName(c.wanted, c.number, importer), c.given);
}

}  // namespace
