#include "host/elements/components/ExternalParameters.h"
#include "tests/module/families/EditedWindow.h"

namespace {

using Window = EditedWindow;

struct WindowWithTypes : Window {
    ElementId block = addBlock(), width;

    WindowWithTypes() {
        EXPECT_EQ(KIVDataAPI::addExternallyBoundParameterToFamily(&document, {.name = "Width", .type = ParamType::Value, .unit = UnitType::Length},
                                                                  ParamStorage(5.), block, FAMILY_WIDTH_PARAM, &width), 0);
        for (const double feet : {2., 3., 6.}) {
            FamilyTypePair* type = nullptr;
            EXPECT_EQ(KIVDataAPI::createNewFamilyType(&document, AString::format("%g feet", feet), &type), 0);
            EXPECT_EQ(type->params.setValue(width, ParamStorage(feet)), 0);
        }
    }
    double getWidth() const { return form(block).getParameterValue(FAMILY_WIDTH_PARAM)->asDouble(); }
    AString getCurrentName() const {
        const FamilyTypePair* type = nullptr;
        int index = 0;
        return KIVDataAPI::getCurrentFamilyType(&document, &type, index) ? AString() : type->name;
    }
};

TEST(KIVTypes, DriveWhatIsBoundToTheirParameters) {
    WindowWithTypes window;
    EXPECT_NEAR(window.getWidth(), 5, 1e-9);
    EXPECT_EQ(window.getCurrentName(), "6 feet");
    const FamilyTypePair* narrow = nullptr;
    ASSERT_EQ(KIVDataAPI::getFamilyType(&window.document, "2 feet", 7, &narrow), 0);
    ASSERT_EQ(KIVDataAPI::setCurrentFamilyType(&window.document, *narrow), 0);
    EXPECT_EQ(window.getCurrentName(), "2 feet");
    EXPECT_NEAR(window.getWidth(), 2, 1e-9);
    EXPECT_NEAR(window.form(window.block).getGeometry()->getVolume(), 2 * 3 * 2, 1e-9);
    // An unknown name leaves it to the index.
    FamilyTypePair* second = nullptr;
    ASSERT_EQ(KIVDataAPI::getFamilyTypeForWrite(&window.document, "none", 1, &second), 0);
    EXPECT_EQ(second->name, "3 feet");
    ASSERT_EQ(KIVDataAPI::renameCurrentFamilyType(&window.document, "narrow"), 0);
    EXPECT_EQ(window.getCurrentName(), "narrow");
}

TEST(KIVTypes, LeaveTheNextOnesValuesWhenTheyAreDeleted) {
    WindowWithTypes window;
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&window.document), 0);
    EXPECT_EQ(window.getCurrentName(), "2 feet");
    EXPECT_NEAR(window.getWidth(), 2, 1e-9);
    // The type that every family begins with is chosen last.
    window.family.getFamilyTypeTableForWrite()[0].name = "Standard";
    ASSERT_EQ(KIVDataAPI::createNewFamilyType(&window.document, "another", nullptr), 0);
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&window.document), 0);
    EXPECT_EQ(window.getCurrentName(), "3 feet");
    EXPECT_NEAR(window.getWidth(), 3, 1e-9);
}

TEST(KIVParameters, TakeOverTheValuesOfThoseTheyReplace) {
    const Guid guid = newGuid();
    shareParamDef(guid, {.caption = "Rough Width", .type = ParamType::Value, .unit = UnitType::Length});
    struct Case { const char* name; std::function<Err(WindowWithTypes&, ElementId* made)> replace; bool keepsOld; };
    const Case cases[] = {
        {"by one of the family", [](WindowWithTypes& w, ElementId* made) {
             return KIVDataAPI::replaceParameter(&w.document, w.width, {.name = "Clear Width", .type = ParamType::Value, .isInstance = true}, made);
         }, true},
        {"by a shared one", [&](WindowWithTypes& w, ElementId* made) {
             return KIVDataAPI::replaceParameter(&w.document, w.width, guid, nullptr, {.isInstance = true}, made);
         }, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        WindowWithTypes window;
        ElementId made;
        ASSERT_EQ(c.replace(window, &made), 0);
        EXPECT_EQ(window.document.getElement(window.width) != nullptr, c.keepsOld);
        EXPECT_FALSE(window.family.getDefaultParams().getParam(window.width));
        ASSERT_TRUE(window.family.getDefaultParams().getParam(made));
        EXPECT_TRUE(window.family.getDefaultParams().getParam(made)->isInstance);
        const FamilyTypePair* type = nullptr;
        ASSERT_EQ(KIVDataAPI::getFamilyType(&window.document, "3 feet", 0, &type), 0);
        EXPECT_EQ(type->params.getParam(made)->value, ParamStorage(3.));
        ASSERT_EQ(KIVDataAPI::setCurrentFamilyType(&window.document, *type), 0);
        EXPECT_NEAR(window.getWidth(), 3, 1e-9);
    }
}

TEST(KIVParameters, BeginWithTheUsualValueOfTheirKind) {
    struct Case { ParamType type; ParamDefRestriction restriction; ParamStorage value; };
    const Case cases[] = {
        {ParamType::Text, ParamDefRestriction::Any, ParamStorage(AString())},
        {ParamType::YesNo, ParamDefRestriction::Any, ParamStorage(1)},
        {ParamType::Integer, ParamDefRestriction::Any, ParamStorage(0)},
        {ParamType::Material, ParamDefRestriction::Any, ParamStorage(ElementId())},
        {ParamType::Value, ParamDefRestriction::Any, ParamStorage(0.)},
        {ParamType::Value, ParamDefRestriction::Positive, ParamStorage(1.)},
    };
    Window window;
    for (const Case& c : cases) {
        ElementId made;
        const AString name = AString::format("Parameter %d", static_cast<int>(&c - cases));
        ASSERT_EQ(KIVDataAPI::addParameter(&window.document, {.name = name, .type = c.type, .restriction = c.restriction}, &made), 0);
        EXPECT_EQ(window.family.getDefaultParams().lookup(window.document, name)->value, c.value);
        EXPECT_EQ(getParamDef(window.document, made)->caption, name);
    }
}

TEST(KIVParameters, OfTheProjectAreMadeOnce) {
    Window window;
    const auto add = [&](const char* name, ElementId category, bool isInstance) {
        ElementId made;
        EXPECT_EQ(KIVDataAPI::demoAddParameterToFamily(&window.document, category, {.name = name, .type = ParamType::Text, .isInstance = isInstance}, &made), 0);
        return made;
    };
    const ElementId maker = add("Maker", OST_Windows, true);
    EXPECT_EQ(add("MAKER", OST_Doors, true), maker);
    EXPECT_TRUE(isParameterBound(window.document, maker, OST_Doors, false));
    EXPECT_NE(add("Maker", OST_Windows, false), maker);
    EXPECT_TRUE(KIVDataAPI::isDuplicatedParameterName("Maker", &window.document, &window.family));

    const ElementId lighting = KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Lighting");
    EXPECT_EQ(KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Lighting"), lighting);
    EXPECT_NE(KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Heating"), lighting);
}

}  // namespace
