#include "module/import/creation/TakenNames.h"

#include <gtest/gtest.h>

#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/elements/components/Family.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ImportSession.h"

namespace {

TEST(FamilyNames, AreUnique) {
    ADocument document;
    document.add(std::make_unique<Family>("Chair", OST_Furniture));
    ItfImportExportInfo scale;
    ImportSession session(&document, scale);
    // clang-format off
    const struct { const char* wanted; int number; const char* given; } cases[] = {
        {"Bench", 315, "Bench"},
        {"Bench", 315, "Bench 315"},
        {"BENCH", 315, "BENCH 2"},
        {"Bench", 315, "Bench 3"},
        {"Chair", 2,   "Chair 2"},
        {"Chair", 2,   "Chair 3"},
        {"Chair", 3,   "Chair 4"},
    };
    // clang-format on
    for (const auto& c : cases)
        EXPECT_EQ(session.getElemCreatorSet().getNames().takeFamilyName(c.wanted, c.number), c.given);
}

}    // namespace
