/*
 * Checks that the types of a family size its elements through bound parameters, and that placed
 * instances follow once editing ends. Setting the document's owner family to an empty id ends
 * editing and brings the symbols up to date; setting it to the family's id opens it again. One
 * fixture stays within the editor with three types, the other goes through a full round first so
 * that instances exist in the project. The last tests cover how parameters are replaced, which
 * values they start with and when an existing one is reused.
 */
#include "host/document/model/Parameters.h"
#include "host/elements/components/ExternalParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/geometry/solids/Geometry.h"
#include "tests/module/families/EditedWindow.h"

namespace {

using Window = EditedWindow;

// A block whose width is bound to a family parameter, with types of 2, 3 and 6 feet at the indices
// 0, 1 and 2. The type created last is the current one.
struct WindowWithTypes : Window {
    // Created before the body of the constructor runs, which needs it for the binding. The block
    // starts out 4 wide, 3 deep and 2 high.
    ElementId block = addBlock();
    ElementId width;    // the parameter that determines the width of the block

    WindowWithTypes() {
        const ZUDParameterDefinition def{.name = "Width", .type = ParamType::Value, .unit = UnitType::Length};
        // Binding applies the value at once, so the block becomes 5 wide.
        EXPECT_EQ(KIVDataAPI::addExternallyBoundParameterToFamily(&document, def, ParamStorage(5.), block,
                                                                  FAMILY_WIDTH_PARAM, &width),
                  0);
        for (const double feet : {2., 3., 6.}) {
            FamilyTypePair* type = nullptr;
            EXPECT_EQ(KIVDataAPI::createNewFamilyType(&document, AString::format("%g feet", feet), &type), 0);
            // Only stores the value in the type. The block is not resized until the type is
            // selected, so it is still 5 wide when the constructor ends, although "6 feet" is
            // current.
            EXPECT_EQ(type->params.setValue(width, ParamStorage(feet)), 0);
        }
    }
    double getWidth() const { return form(block).getParameterValue(FAMILY_WIDTH_PARAM)->asDouble(); }
    AString getCurrentTypeName() const {
        const FamilyTypePair* type = nullptr;
        int index = 0;
        // An error converts to true, so the name is only read if a type was found; otherwise the
        // result is empty.
        return KIVDataAPI::getCurrentFamilyType(&document, &type, index) ? AString() : type->name;
    }
};

TEST(KIVTypes, ResizeElementsBoundToTheirParameters) {
    WindowWithTypes window;
    EXPECT_NEAR(window.getWidth(), 5, 1e-9);
    EXPECT_EQ(window.getCurrentTypeName(), "6 feet");
    const FamilyTypePair* narrow = nullptr;
    // The name is found, so it doesn't matter that there is no type with index 7.
    ASSERT_EQ(KIVDataAPI::getFamilyType(&window.document, "2 feet", 7, &narrow), 0);
    ASSERT_EQ(KIVDataAPI::setCurrentFamilyType(&window.document, *narrow), 0);
    EXPECT_EQ(window.getCurrentTypeName(), "2 feet");
    EXPECT_NEAR(window.getWidth(), 2, 1e-9);
    EXPECT_NEAR(window.form(window.block).getGeometry()->getVolume(), 2 * 3 * 2, 1e-9);
    // If the name is unknown, the index counts.
    FamilyTypePair* second = nullptr;
    // Counting from 0, index 1 is the type of 3 feet. Looking it up doesn't select it, so the
    // renaming below still applies to the type of 2 feet.
    ASSERT_EQ(KIVDataAPI::getFamilyTypeForWrite(&window.document, "none", 1, &second), 0);
    EXPECT_EQ(second->name, "3 feet");
    ASSERT_EQ(KIVDataAPI::renameCurrentFamilyType(&window.document, "narrow"), 0);
    EXPECT_EQ(window.getCurrentTypeName(), "narrow");
}

TEST(KIVTypes, SelectTheNextTypeWhenDeleted) {
    WindowWithTypes window;
    // The current type is the last in the table, so the selection wraps round to the first and its
    // width is applied.
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&window.document), 0);
    EXPECT_EQ(window.getCurrentTypeName(), "2 feet");
    EXPECT_NEAR(window.getWidth(), 2, 1e-9);
    // A type named "Standard" is only selected if no other is left.
    window.family.getFamilyTypeTableForWrite()[0].name = "Standard";
    // The new type becomes current and is last again. Deleting it would wrap round to index 0, but
    // that type is now "Standard", so the one after it is selected.
    ASSERT_EQ(KIVDataAPI::createNewFamilyType(&window.document, "another", nullptr), 0);
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&window.document), 0);
    EXPECT_EQ(window.getCurrentTypeName(), "3 feet");
    EXPECT_NEAR(window.getWidth(), 3, 1e-9);
}

// A round table. Its symbols are created automatically.
TEST(KIVTypes, UpdateTheirSymbolsWhenEditingEnds) {
    EditedWindow table;
    ADocument& document = table.document;
    CurveLoop circle;
    circle.append(GArc({0, 0, 0}, 2, {1, 0, 0}, {0, 1, 0}));
    ElementId tableTop;
    ElementId diameter, thickness, numGuests;    // parameters of the family
    // A cylinder of radius 2 and height 1, with a volume of 4 pi. Its width is therefore the
    // diameter.
    ASSERT_EQ(KIVDataAPI::createExtrusion(&document, table.ground, kSolid, {circle}, 1, &tableTop), 0);
    const auto bindParameter = [&](const char* name, double value, ElementId elementParameter,
                                   ElementId& familyParameter) {
        const ZUDParameterDefinition def{.name = name, .type = ParamType::Value, .unit = UnitType::Length};
        EXPECT_EQ(KIVDataAPI::addExternallyBoundParameterToFamily(&document, def, ParamStorage(value), tableTop,
                                                                  elementParameter, &familyParameter),
                  0);
    };
    bindParameter("Diameter", 4, FAMILY_WIDTH_PARAM, diameter);
    bindParameter("Thickness", 1, FAMILY_HEIGHT_PARAM, thickness);
    // Belongs to the instance, so that the test can see whether a value set on a placed table
    // survives later changes of the family.
    ASSERT_EQ(KIVDataAPI::addParameter(&document, {.name = "Guests", .type = ParamType::Integer, .isInstance = true},
                                       &numGuests),
              0);
    for (const double feet : {4., 6.}) {
        FamilyTypePair* type = nullptr;
        ASSERT_EQ(KIVDataAPI::createNewFamilyType(&document, AString::format("%g feet", feet), &type), 0);
        // The thickness isn't set and remains 1 in both types. Their volumes are thus pi * 2 * 2 *
        // 1 = 4 pi and pi * 3 * 3 * 1 = 9 pi.
        ASSERT_EQ(type->params.setValue(diameter, ParamStorage(feet)), 0);
    }
    // Compares in the order in which the family lists its symbols. A wrong number of symbols
    // leaves only the lambda, before any index could go out of range, and the test continues.
    const auto expectVolumes = [&](const std::vector<double>& volumes) {
        const std::vector<ElementId> symbols = table.family.collectExistingMasterIds();
        ASSERT_EQ(symbols.size(), volumes.size());
        for (std::size_t i = 0; i < volumes.size(); ++i)
            EXPECT_NEAR(document.getElement(symbols[i])->getGRep()->getVolume(), volumes[i], 1e-6);
    };
    ASSERT_EQ(document.setOwnerFamilyId({}), 0);
    expectVolumes({4 * kPi, 9 * kPi});
    // Uses the symbol of the 4 foot type, which outlasts the deletion below.
    FamilyInstance& placed = FamilyInstance::create(
        document, *document.getElementAs<FamilySymbol>(table.family.collectExistingMasterIds()[0]), Trf());
    EXPECT_EQ(placed.setParameterValue(numGuests, ParamStorage(6)), 0);

    ASSERT_EQ(document.setOwnerFamilyId(table.family.getId()), 0);
    // Deletes the type of 6 feet, the last one created. The symbols don't change before editing
    // ends.
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&document), 0);
    FamilyTypePair* type = nullptr;
    int index = 0;
    ASSERT_EQ(KIVDataAPI::getCurrentFamilyTypeForWrite(&document, &type, index), 0);
    // The type accepts a negative thickness. It is refused only when editing ends and the symbols
    // have to be built from it.
    ASSERT_EQ(type->params.setValue(thickness, ParamStorage(-1.)), 0);
    EXPECT_NE(document.setOwnerFamilyId({}), 0);
    // A failed end keeps the family open, so the value can be corrected. The symbols remain as
    // they were, including the one whose type was already deleted: the update happens completely
    // or not at all.
    EXPECT_EQ(document.getOwnerFamilyId(), table.family.getId());
    expectVolumes({4 * kPi, 9 * kPi});
    ASSERT_EQ(KIVDataAPI::getCurrentFamilyTypeForWrite(&document, &type, index), 0);
    ASSERT_EQ(type->params.setValue(thickness, ParamStorage(2.)), 0);
    ASSERT_EQ(document.setOwnerFamilyId({}), 0);
    // Now the symbol of the deleted type is gone, and the other has twice its height: pi * 2 * 2 *
    // 2.
    expectVolumes({8 * kPi});
    EXPECT_EQ(placed.getParameterValue(numGuests), ParamStorage(6));
}

// Blocks 1 foot high and deep, in types "small" and "large", 1 and 2 feet wide. One of each is placed in the project.
struct PlacedBlocks : Window {
    ElementId width;    // the parameter that determines the width
    // Named after the types they were placed with. The names don't follow when a type is renamed.
    FamilyInstance *small, *large;

    // If the widths are the instances' own, each instance can override the value of its type. The
    // family is open again when the constructor ends, so a test that works in the project has to
    // end editing first.
    explicit PlacedBlocks(bool haveOwnWidths = false) {
        ElementId block;
        EXPECT_EQ(KIVDataAPI::createExtrusion(&document, ground, kSolid, {rectangle({}, 1, 1)}, 1, &block), 0);
        const ZUDParameterDefinition def{
            .name = "Width", .type = ParamType::Value, .unit = UnitType::Length, .isInstance = haveOwnWidths};
        EXPECT_EQ(KIVDataAPI::addExternallyBoundParameterToFamily(&document, def, ParamStorage(1.), block,
                                                                  FAMILY_WIDTH_PARAM, &width),
                  0);
        addType("small", 1);
        addType("large", 2);
        // Placing needs symbols, and those for the new types exist only once editing has ended.
        endEditing();
        small = place("small");
        large = place("large");
        EXPECT_EQ(document.setOwnerFamilyId(family.getId()), 0);
    }
    void addType(const char* name, double feet) {
        FamilyTypePair* type = nullptr;
        EXPECT_EQ(KIVDataAPI::createNewFamilyType(&document, name, &type), 0);
        EXPECT_EQ(type->params.setValue(width, ParamStorage(feet)), 0);
    }
    // Returns the type itself, so that callers can rename it. A type of this name must exist,
    // because the result is dereferenced; the index -1 keeps an unknown name from selecting some
    // other type.
    FamilyTypePair& selectType(const char* name) {
        FamilyTypePair* type = nullptr;
        EXPECT_EQ(KIVDataAPI::getFamilyTypeForWrite(&document, name, -1, &type), 0);
        EXPECT_EQ(KIVDataAPI::setCurrentFamilyType(&document, *type), 0);
        return *type;
    }
    void endEditing() { EXPECT_EQ(document.setOwnerFamilyId({}), 0); }
    // Symbols carry the names their types had when editing last ended. An unknown name fails the
    // test and returns null.
    FamilyInstance* place(const char* type) {
        for (const ElementId id : family.collectExistingMasterIds())
            if (const auto& symbol = *document.getElementAs<FamilySymbol>(id); symbol.getName() == type)
                return &FamilyInstance::create(document, symbol, Trf());
        ADD_FAILURE() << "no type " << type;
        return nullptr;
    }
    static double volumeOf(const FamilyInstance* instance) { return instance->getGRep()->getVolume(); }
};

TEST(KIVTypes, KeepTheirInstancesWhenRenamed) {
    PlacedBlocks blocks;
    // Swaps the two names by way of a third, so that no two types share a name at any moment.
    blocks.selectType("small").name = "swapped";
    blocks.selectType("large").name = "small";
    blocks.selectType("swapped").name = "large";
    blocks.endEditing();
    EXPECT_NEAR(blocks.volumeOf(blocks.small), 1, 1e-9);
    EXPECT_NEAR(blocks.volumeOf(blocks.large), 2, 1e-9);
    // The instance stayed with its type of 1 foot, which now has the other name. Matching by name
    // would have made it 2 feet wide.
    EXPECT_EQ(blocks.small->getName(), "large");

    ASSERT_EQ(blocks.document.setOwnerFamilyId(blocks.family.getId()), 0);
    // After the swap, this is the type of 1 foot, the one used by the instance called small.
    blocks.selectType("large");
    ASSERT_EQ(KIVDataAPI::deleteCurrentFamilyType(&blocks.document), 0);
    blocks.addType("huge", 10);
    blocks.endEditing();
    // The instance keeps its size although its type was deleted, and the type added in the same
    // round does not take its place.
    EXPECT_NEAR(blocks.volumeOf(blocks.small), 1, 1e-9);
    EXPECT_NEAR(blocks.volumeOf(blocks.large), 2, 1e-9);
    EXPECT_NEAR(blocks.volumeOf(blocks.place("huge")), 10, 1e-9);
}

TEST(KIVTypes, CanBeResizedInTheProject) {
    PlacedBlocks blocks;
    blocks.endEditing();
    FamilySymbol& small = *blocks.small->getComputedSymbol();
    // In the project, an impossible width is refused immediately, and the symbol keeps its
    // previous value.
    EXPECT_NE(small.setParameterValue(blocks.width, ParamStorage(-1.)), 0);
    EXPECT_EQ(small.getParameterValue(blocks.width), ParamStorage(1.));
    // The symbol accepts the element's own width parameter as well as the family parameter bound
    // to it.
    ASSERT_EQ(small.setParameterValue(FAMILY_WIDTH_PARAM, ParamStorage(4.)), 0);
    EXPECT_NEAR(blocks.volumeOf(blocks.small), 4, 1e-9);
    ASSERT_EQ(small.setParameterValue(blocks.width, ParamStorage(3.)), 0);
    // The first pass checks the sizes right after the change, the second after the family was
    // opened and closed. The width set in the project must have reached the type, or the second
    // pass would find 1 again.
    for (int timesEdited = 0; timesEdited < 2; ++timesEdited) {
        EXPECT_NEAR(blocks.volumeOf(blocks.small), 3, 1e-9);
        EXPECT_NEAR(blocks.volumeOf(blocks.large), 2, 1e-9);
        ASSERT_EQ(blocks.document.setOwnerFamilyId(blocks.family.getId()), 0);
        blocks.endEditing();
    }
}

TEST(KIVTypes, KeepTheSizesOfInstances) {
    PlacedBlocks blocks(true);
    blocks.endEditing();
    // A second instance of the same type, to show that an instance's own width doesn't affect its
    // neighbours.
    const FamilyInstance* other = blocks.place("small");
    EXPECT_NE(blocks.small->setParameterValue(blocks.width, ParamStorage(0.)), 0);
    ASSERT_EQ(blocks.small->setParameterValue(blocks.width, ParamStorage(3.)), 0);
    EXPECT_NEAR(blocks.volumeOf(blocks.small), 3, 1e-9);
    EXPECT_NEAR(blocks.volumeOf(blocks.large), 2, 1e-9);
    EXPECT_NEAR(blocks.volumeOf(other), 1, 1e-9);
    // Apart from its width, the instance follows changes of the family.
    ASSERT_EQ(blocks.document.setOwnerFamilyId(blocks.family.getId()), 0);
    blocks.addBlock();
    blocks.endEditing();
    // The added block is 4 by 3 by 2, thus 24, while the instance's own width of 3 is kept.
    EXPECT_NEAR(blocks.volumeOf(blocks.small), 3 + 24, 1e-9);
    ASSERT_EQ(blocks.small->setParameterValue(blocks.width, ParamStorage(1.)), 0);
    // With the width of its type, the instance no longer differs from the symbol and needs no
    // geometry of its own.
    EXPECT_FALSE(blocks.small->hasOwnGeometry());
}

TEST(KIVParameters, KeepTheValuesOfThoseTheyReplace) {
    const Guid guid = newGuid();
    // The definition must be shared before the second case can refer to it by its GUID.
    shareParamDef(guid, {.caption = "Rough Width", .type = ParamType::Value, .unit = UnitType::Length});
    struct Case {
        const char* name;
        std::function<Err(WindowWithTypes&, ElementId* made)> replace;
        // Whether the old parameter still exists in the document. In both cases it no longer
        // belongs to the family.
        bool keepsOldParameter;
    };
    const Case cases[] = {
        {"by one of the family",
         [](WindowWithTypes& w, ElementId* made) {
             return KIVDataAPI::replaceParameter(
                 &w.document, w.width, {.name = "Clear Width", .type = ParamType::Value, .isInstance = true}, made);
         },
         true},
        {"by a shared one",
         [&](WindowWithTypes& w, ElementId* made) {
             return KIVDataAPI::replaceParameter(&w.document, w.width, guid, nullptr, {.isInstance = true}, made);
         },
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        WindowWithTypes window;
        ElementId made;
        ASSERT_EQ(c.replace(window, &made), 0);
        EXPECT_EQ(window.document.getElement(window.width) != nullptr, c.keepsOldParameter);
        EXPECT_FALSE(window.family.getDefaultParams().getParam(window.width));
        ASSERT_TRUE(window.family.getDefaultParams().getParam(made));
        EXPECT_TRUE(window.family.getDefaultParams().getParam(made)->isInstance);
        const FamilyTypePair* type = nullptr;
        ASSERT_EQ(KIVDataAPI::getFamilyType(&window.document, "3 feet", 0, &type), 0);
        // The value of each type moves over to the id of the new parameter.
        EXPECT_EQ(type->params.getParam(made)->value, ParamStorage(3.));
        ASSERT_EQ(KIVDataAPI::setCurrentFamilyType(&window.document, *type), 0);
        // The binding to the block has moved too, otherwise selecting the type would not resize
        // it.
        EXPECT_NEAR(window.getWidth(), 3, 1e-9);
    }
}

TEST(KIVParameters, StartWithTheDefaultValueOfTheirKind) {
    struct Case {
        ParamType type;
        ParamDefRestriction restriction;
        ParamStorage value;
    };
    // A number normally starts with 0. If it must be positive, 0 is not allowed and it starts with
    // 1.
    const Case cases[] = {
        {ParamType::Text, ParamDefRestriction::Any, ParamStorage(AString())},
        {ParamType::YesNo, ParamDefRestriction::Any, ParamStorage(1)},
        {ParamType::Integer, ParamDefRestriction::Any, ParamStorage(0)},
        {ParamType::Material, ParamDefRestriction::Any, ParamStorage(ElementId())},
        {ParamType::Value, ParamDefRestriction::Any, ParamStorage(0.)},
        {ParamType::Value, ParamDefRestriction::Positive, ParamStorage(1.)},
    };
    // All cases share this window, so each parameter needs a name of its own, made from the index
    // of the case.
    Window window;
    for (const Case& c : cases) {
        ElementId made;
        const AString name = AString::format("Parameter %d", static_cast<int>(&c - cases));
        ASSERT_EQ(KIVDataAPI::addParameter(&window.document,
                                           {.name = name, .type = c.type, .restriction = c.restriction}, &made),
                  0);
        EXPECT_EQ(window.family.getDefaultParams().lookup(window.document, name)->value, c.value);
        EXPECT_EQ(getParamDef(window.document, made)->caption, name);
    }
}

TEST(KIVParameters, OfTheProjectAreCreatedOnce) {
    Window window;
    const auto add = [&](const char* name, ElementId category, bool isInstance) {
        ElementId made;
        EXPECT_EQ(
            KIVDataAPI::demoAddParameterToFamily(
                &window.document, category, {.name = name, .type = ParamType::Text, .isInstance = isInstance}, &made),
            0);
        return made;
    };
    const ElementId maker = add("Maker", OST_Windows, true);
    // Upper and lower case don't matter. The existing parameter is reused and also bound to the
    // second category.
    EXPECT_EQ(add("MAKER", OST_Doors, true), maker);
    EXPECT_TRUE(isParameterBound(window.document, maker, OST_Doors, false));
    // Name and category are the same as before, but a parameter of types can't be shared with one
    // of instances, so another is created.
    EXPECT_NE(add("Maker", OST_Windows, false), maker);
    EXPECT_TRUE(KIVDataAPI::isDuplicatedParameterName("Maker", &window.document, &window.family));

    const ElementId lighting = KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Lighting");
    EXPECT_EQ(KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Lighting"), lighting);
    // Also rules out that the equal ids above were merely both invalid for unknown names.
    EXPECT_NE(KIVDataAPI::findElectricalLoadClassificationId(&window.document, "Heating"), lighting);
}

}    // namespace
