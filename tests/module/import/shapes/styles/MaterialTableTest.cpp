#include "module/import/shapes/styles/MaterialTable.h"

#include <gtest/gtest.h>

#include "host/document/model/ADocument.h"

namespace {

TEST(MaterialTable, GivesMaterialsUniqueNames) {
    ADocument document;
    IFCMaterialTableInterface materials(&document);
    struct Case {
        const char* wanted;
        const char* given;
    };
    for (const Case& c : {Case{"Brick", "Brick"},
                          {"Brick", "Brick 1"},
                          {"Brick", "Brick 2"},
                          {"Brick 1", "Brick 3"},
                          {"Glass 7", "Glass 7"},
                          {"Glass 7", "Glass 7 1"}}) {
        const AString name = materials.getUniqueName(c.wanted);
        EXPECT_EQ(name, c.given);
        const ElementId id = materials.addMaterial({.name = name});
        EXPECT_EQ(materials.findMaterialByName(name), id);
    }
    EXPECT_FALSE(IFCMaterialTableInterface().addMaterial({.name = "Brick"}).isValid());
}

}    // namespace
