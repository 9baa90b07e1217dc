/*
 * Checks which parameters an element has, which values it accepts and how numbers convert between
 * units. A plate brings parameters of its own class, can be given further ones, and gets those of
 * the project through bindings to its category. The tables of built-in categories and parameters
 * are expanded with a local macro X, so new entries are covered without changes here. Where a
 * table of cases works on one plate, the cases run in order and build on each other.
 */
#include <gmock/gmock.h>

#include <set>

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Parameters.h"
#include "tests/host/document/model/Plates.h"

using testing::Contains;
using testing::ElementsAre;

// If two categories or parameters had the same number, the second one would be silently lost.
TEST(BuiltInCategoriesAndParameters, HaveUniqueNumbers) {
    // One set serves both tables, so a parameter can't share a number with a category either.
    std::set<int> numbers;
#define X(constant, id, ...) EXPECT_TRUE(numbers.insert(id).second) << #constant;
    BUILT_IN_CATEGORIES(X)
    BUILT_IN_PARAMETERS(X)
#undef X
}

// The plate has no type and is therefore one foot thick.
TEST(Parameters, AreSetOnlyIfTheElementHasAndAcceptsThem) {
    ADocument document;
    Plate& plate = document.add(std::make_unique<Plate>(4));
    plate.addParamAString(ALL_MODEL_INSTANCE_COMMENTS, "old");

    struct Case {
        const char* name;
        ElementId id;
        ParameterValue value;
        Err err;
    };
    // The order matters: the plate keeps what earlier cases have set. The width of 6 from the
    // third case has to survive the refused ones after it.
    const Case cases[] = {
        {"its own", ALL_MODEL_INSTANCE_COMMENTS, StringParameterValue("new"), 0},
        {"its own, of another kind", ALL_MODEL_INSTANCE_COMMENTS, IntegerParameterValue(1), kParameterRefused},
        {"one that changes its shape", FAMILY_WIDTH_PARAM, DoubleParameterValue(6), 0},
        {"a value that it can't take", FAMILY_WIDTH_PARAM, DoubleParameterValue(-6), kParameterRefused},
        {"a width as text", FAMILY_WIDTH_PARAM, StringParameterValue("6"), kParameterRefused},
        {"a computed one", HOST_VOLUME_COMPUTED, DoubleParameterValue(6), kParameterRefused},
        {"one that it lacks", IFC_GUID, StringParameterValue("x"), kNoSuchParameter},
        {"none", {}, StringParameterValue("x"), kNoSuchParameter},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // A refused value must leave the old one in place. For a parameter that the plate lacks,
        // both readings are equally empty.
        const auto before = plate.getParameterValue(c.id);
        EXPECT_EQ(plate.setParameterValue(c.id, c.value), c.err);
        EXPECT_EQ(plate.getParameterValue(c.id), c.err ? before : c.value);
    }
    // The volume follows from the accepted width: 6 * 1 * 1 = 6.
    EXPECT_NEAR(plate.getParameterValue(HOST_VOLUME_COMPUTED)->asDouble(), 6, 1e-12);

    // Setting IFC_GUID failed above because the plate lacked it; adding it is a separate step.
    EXPECT_EQ(plate.addParamAString(IFC_GUID, "x"), 0);
    EXPECT_NE(plate.addParamAString(IFC_GUID, "y"), 0);        // the element already has it
    EXPECT_NE(plate.addParamAString(LINE_COLOR, "red"), 0);    // a colour is a number
    // The parameters of the class come first, then the added ones in the order of their addition.
    // LINE_COLOR was refused and leaves no trace.
    EXPECT_THAT(plate.publicListParams(),
                ElementsAre(FAMILY_WIDTH_PARAM, HOST_VOLUME_COMPUTED, ALL_MODEL_INSTANCE_COMMENTS, IFC_GUID));
}

TEST(Parameters, OfTheProjectExistOnlyInCategoriesTheyAreBoundTo) {
    ADocument document;
    Plate& plate = document.add(std::make_unique<Plate>(4));
    PlateType& type = document.add(std::make_unique<PlateType>(1));
    // Both elements get the same category, so that only the kind of binding decides which of them
    // has the parameter.
    for (Element* element : std::initializer_list<Element*>{&plate, &type}) element->setCategoryId(OST_Floors);
    const ElementId fireClass =
        document.add(std::make_unique<ParamElemProject>(ParamDef{"Fire class", ParamType::Text})).getId();
    const StringParameterValue value("F90");
    const auto bind = [&](ElementId category, ParamBinding::Kind kind) {
        return document.add(std::make_unique<ParamBinding>(fireClass, category, kind)).getId();
    };

    // Neither binding fits the plate: the first has the wrong category, the second is for types.
    // The second does fit the type of plate.
    bind(OST_Walls, ParamBinding::Instances);
    bind(OST_Floors, ParamBinding::Types);
    EXPECT_EQ(plate.setParameterValue(fireClass, value), kNoSuchParameter);
    EXPECT_EQ(type.setParameterValue(fireClass, value), 0);

    {
        Transaction transaction(document);
        // This binding would fit, but it is undone at once, so the plate must still lack the
        // parameter.
        bind(OST_Floors, ParamBinding::Instances);
    }
    EXPECT_EQ(plate.setParameterValue(fireClass, value), kNoSuchParameter);
    const ElementId binding = bind(OST_Floors, ParamBinding::Instances);
    {
        // A lookup while the binding is deleted must not hide the parameter after the deletion is undone.
        Transaction transaction(document);
        document.deleteElementAndChildren(binding);
        // The lookup takes place on purpose while the binding is missing. A result remembered from
        // here would be wrong after the end of the block.
        EXPECT_THAT(plate.publicListParams(), testing::Not(Contains(fireClass)));
    }
    EXPECT_THAT(plate.publicListParams(), Contains(fireClass));
    EXPECT_EQ(plate.setParameterValue(fireClass, value), 0);
    EXPECT_EQ(plate.getParameterValue(fireClass), value);
    EXPECT_EQ(getParamDef(document, fireClass)->caption, "Fire class");
}

TEST(BuiltInParameters, HaveAStorageTypeAndANamedGroup) {
    std::vector<ElementId> ids;
// Collects the constants in a list rather than a set, so that duplicates remain and can be counted
// below.
#define X(constant, id, name, type, unit, group) ids.push_back(constant);
    BUILT_IN_PARAMETERS(X)
#undef X
    for (ElementId id : ids) {
        SCOPED_TRACE(id.asInt());
        EXPECT_EQ(std::count(ids.begin(), ids.end(), id), 1);
        const ParamDef* def = findBuiltInParamDef(id);
        ASSERT_TRUE(def);
        EXPECT_NE(def->getStorageType(), ParamStorageType::None);
        // Goes from the group to its name and back. Two groups with the same name, or one without
        // a name of its own, would not return to the same id.
        EXPECT_EQ(getGroupIdByName(getParameterGroupName(def->group)), def->group);
    }
}

// Lengths, areas and volumes need only a factor, but temperatures also need an offset. For
// example, 212 °F is (212 - 32) * 5 / 9 = 100 °C, which is 373.15 K.
TEST(DisplayUnits, AreConvertedToEachOther) {
    struct Case {
        const char* name;
        double value;
        DisplayUnitType from, to;
        double result;
    };
    const Case cases[] = {
        {"feet to metres", 1, DisplayUnitType::Foot, DisplayUnitType::Metre, 0.3048},
        {"metres to millimetres", 1.5, DisplayUnitType::Metre, DisplayUnitType::Millimetre, 1500},
        {"inches to centimetres", 1, DisplayUnitType::Inch, DisplayUnitType::Centimetre, 2.54},
        {"square feet", 1, DisplayUnitType::SquareMetre, DisplayUnitType::SquareFoot, 10.763910416709722},
        {"cubic feet", 1, DisplayUnitType::CubicMetre, DisplayUnitType::CubicFoot, 35.314666721488590},
        {"where both scales meet", -40, DisplayUnitType::Celsius, DisplayUnitType::Fahrenheit, -40},
        {"boiling", 212, DisplayUnitType::Fahrenheit, DisplayUnitType::Kelvin, 373.15},
        {"boiling water", 671.67, DisplayUnitType::Rankine, DisplayUnitType::Celsius, 100},
        {"half a turn", 180, DisplayUnitType::Degree, DisplayUnitType::General, 3.14159265358979},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The tolerance is absolute, so the expected values need enough digits, as those for
        // square and cubic feet have. An angle in the unit General is in radians.
        EXPECT_NEAR(AUnits::convertDisplayUnits(c.value, c.from, c.to), c.result, 1e-9);
    }
}
