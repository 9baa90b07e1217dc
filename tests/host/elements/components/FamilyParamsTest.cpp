#include "host/document/model/Transaction.h"
#include "tests/host/elements/components/Samples.h"

TEST(FamilyParams, CarryOverToWhatIsBoundToThem) {
    ADocument document;
    const TableFamily table(document);
    Family& family = table.family;
    const ElementId oak(-7), pine(-8);
    const ElementId wood = createParamDefFamily(family, {.caption = "Wood", .type = ParamType::Material}, ParamStorage(oak));
    ASSERT_TRUE(wood.isValid());
    ASSERT_EQ(family.bindProp(table.top.getId(), MATERIAL_ID_PARAM, wood), 0);
    EXPECT_EQ(table.top.getMaterialId(), oak);
    EXPECT_EQ(table.symbol.getGeometry()->faces()[0].getMaterialId(), ElementId());    // the foot isn't bound

    FamilyParams other = family.getDefaultParams();
    ASSERT_EQ(other.setValue(wood, ParamStorage(pine)), 0);
    EXPECT_NE(other.setValue(wood, ParamStorage(2.5)), 0);
    {
        Transaction transaction(document);
        ASSERT_EQ(family.applyParams(other), 0);
        EXPECT_EQ(table.top.getMaterialId(), pine);
        table.symbol.setParams(family.getDefaultParams());
        EXPECT_EQ(table.symbol.getParameterValue(wood), ParamStorage(pine));
    }
    EXPECT_EQ(table.top.getMaterialId(), oak);
    EXPECT_EQ(family.getDefaultParams().lookup(document, "Wood")->value, ParamStorage(oak));
    EXPECT_FALSE(table.symbol.getParameterValue(wood));

    EXPECT_FALSE(createParamDefFamily(family, {.caption = "Width", .type = ParamType::Value}, ParamStorage(7)).isValid());
    EXPECT_NE(family.bindProp(table.top.getId(), FAMILY_WIDTH_PARAM, wood), 0);
}
