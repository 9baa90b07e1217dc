#include <gmock/gmock.h>

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Transaction.h"
#include "tests/host/elements/components/ComponentHeaders.h"

TEST(FamilyParams, SetThePropertiesBoundToThem) {
    ADocument document;
    const TableFamily table(document);
    Family& family = table.family;
    const ElementId oak(-7), pine(-8);
    const ElementId woodParam =
        createParamDefFamily(family, {.caption = "Wood", .type = ParamType::Material}, ParamStorage(oak));
    ASSERT_TRUE(woodParam.isValid());
    ASSERT_EQ(family.bindProp(table.top.getId(), MATERIAL_ID_PARAM, woodParam), 0);
    EXPECT_EQ(table.top.getMaterialId(), oak);
    EXPECT_EQ(table.symbol.getGeometry()->faces()[0].getMaterialId(), ElementId());    // the foot isn't bound

    FamilyParams newParams = family.getDefaultParams();
    ASSERT_EQ(newParams.setValue(woodParam, ParamStorage(pine)), 0);
    EXPECT_NE(newParams.setValue(woodParam, ParamStorage(2.5)), 0);
    {
        Transaction transaction(document);
        ASSERT_EQ(family.applyParams(newParams), 0);
        EXPECT_EQ(table.top.getMaterialId(), pine);
        table.symbol.setParams(family.getDefaultParams());
        EXPECT_EQ(table.symbol.getParameterValue(woodParam), ParamStorage(pine));
    }
    EXPECT_EQ(table.top.getMaterialId(), oak);
    EXPECT_EQ(family.getDefaultParams().lookup(document, "Wood")->value, ParamStorage(oak));
    EXPECT_FALSE(table.symbol.getParameterValue(woodParam));

    EXPECT_FALSE(
        createParamDefFamily(family, {.caption = "Width", .type = ParamType::Value}, ParamStorage(7)).isValid());
    EXPECT_NE(family.bindProp(table.top.getId(), FAMILY_WIDTH_PARAM, woodParam), 0);
}

TEST(FamilyTypes, HaveSymbolsWithTheirSizes) {
    ADocument document;
    Family& family = createEmptyFamilyOfCategoryInDocument(document, OST_Windows, "Window");
    ExtrusionElem& pane = addBox(document, family, {-1, 0, 0}, {2, 0.1, 3});
    const ElementId widthParam =
        createParamDefFamily(family, {.caption = "Width", .type = ParamType::Value}, ParamStorage(2.));
    ASSERT_EQ(family.bindProp(pane.getId(), FAMILY_WIDTH_PARAM, widthParam), 0);
    for (const double paneWidth : {3., 4.}) {
        FamilyTypePair type{AString::format("%g", paneWidth), family.getDefaultParams()};
        ASSERT_EQ(type.params.setValue(widthParam, ParamStorage(paneWidth)), 0);
        family.getFamilyTypeTableForWrite().appendOne(type);
    }
    ASSERT_EQ(family.finishEditing(), 0);
    const auto expectWidths = [&](double first, double second) {
        const std::vector<ElementId> symbols = family.collectExistingMasterIds();
        ASSERT_EQ(symbols.size(), 2u);
        EXPECT_NEAR(document.getElementAs<FamilySymbol>(symbols[0])->getParameterValue(FAMILY_WIDTH_PARAM)->asDouble(),
                    first, 1e-9);
        EXPECT_NEAR(document.getElementAs<FamilySymbol>(symbols[1])->getParameterValue(FAMILY_WIDTH_PARAM)->asDouble(),
                    second, 1e-9);
    };
    expectWidths(3, 4);
    EXPECT_NEAR(pane.getGeometry()->getVolume(), 2 * 0.1 * 3, 1e-9);    // the family itself is unchanged
    ASSERT_EQ(family.getFamilyTypeTableForWrite()[1].params.setValue(widthParam, ParamStorage(5.)), 0);
    expectWidths(3, 4);
    ASSERT_EQ(family.finishEditing(), 0);
    expectWidths(3, 5);
}
