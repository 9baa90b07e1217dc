#include "module/import/creation/PropertyParameters.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Parameters.h"
#include "host/document/model/Transaction.h"
#include "host/elements/shells/HostObjAttr.h"
#include "module/import/creation/PropertyMap.h"
#include "tests/module/import/ImportFile.h"

namespace {

class Properties : public ImportFile {
protected:
    Properties() {
        begin("#1=IFCPROJECT('p',$,$,$,$,$,$,$,$);");
        session().setLengthScale(2);
        session().setAreaScale(3);
        session().setAngleScale(0.5);
    }
    Element& write(const IFCPropertyMap& properties) {
        Element& type = document->add(std::make_unique<BasicWallType>(1));
        PropertyParameters(session()).setParametersFromPropertyMap(type, properties);
        return type;
    }
    // Returns nullopt if the element doesn't have the property.
    std::optional<ParameterValue> find(const Element& element, const AString& set, const AString& name) const {
        for (const ParamElemProject* parameter : document->getElements<ParamElemProject>())
            if (parameter->getParamDef().propertySet == set && parameter->getName() == name)
                if (auto value = element.getParameterValue(parameter->getId())) return value;
        return std::nullopt;
    }
};

TEST_F(Properties, AreConvertedToUnitsOfTheHost) {
    const struct {
        const char* name;
        IFCValue value;
        ParameterValue expected;
    } cases[] = {
        {"length", IFCValue::createAsLengthMeasure(1.5), ParameterValue(3.0)},
        {"area", IFCValue::createAsAreaMeasure(2), ParameterValue(6.0)},
        {"angle", IFCValue::createAsPlaneAngleMeasure(3), ParameterValue(1.5)},
        {"ratio", IFCValue::createAsRatioMeasure(0.25), ParameterValue(0.25)},
        {"yes", IFCValue::createAsBoolean(true), ParameterValue(1)},
        {"no", IFCValue(EDMSelect(IFCLogical::False)), ParameterValue(0)},
        {"unknown", IFCValue(EDMSelect(IFCLogical::Unknown)), ParameterValue(kUnknownYesNo)},
        {"integer", IFCValue::createAsInteger(7), ParameterValue(7)},
        {"text", IFCValue::createAsLabel("F90"), ParameterValue(AString("F90"))},
    };
    IFCPropertyMap properties;
    for (const auto& c : cases) properties[AString("Set:") + c.name] = c.value;
    const Element& element = write(properties);
    for (const auto& c : cases) EXPECT_EQ(find(element, "Set", c.name), c.expected) << c.name;
}

TEST_F(Properties, OfTwoSetsStaySeparate) {
    IFCPropertyMap properties;
    properties["A:Mark"] = IFCValue::createAsLabel("a");
    properties["B:Mark"] = IFCValue::createAsLabel("b");
    properties["B:Width"] = IFCValue::createAsLabel("wide");
    for (int import : {1, 2}) {
        SCOPED_TRACE(import);
        const Element& element = write(properties);
        EXPECT_EQ(find(element, "A", "Mark"), ParameterValue(AString("a")));
        EXPECT_EQ(find(element, "B", "Mark"), ParameterValue(AString("b")));
        EXPECT_EQ(document->getElements<ParamElemProject>().size(), 3u);
    }
}

TEST_F(Properties, AreStoredInTheUsersParameters) {
    ParamDef def;
    def.caption = "FIRE class";
    def.type = ParamType::Text;
    const ElementId usersParameter = document->add(std::make_unique<ParamElemProject>(def)).getId();
    document->add(std::make_unique<ParamBinding>(usersParameter, OST_Walls, ParamBinding::Types));
    IFCPropertyMap properties;
    properties["A:Fire Class"] = properties["B:Fire Class"] = IFCValue::createAsLabel("F90");
    properties["C:Fire Class"] = IFCValue::createAsLabel("F30");
    const Element& first = write(properties);
    EXPECT_EQ(first.getParameterValue(usersParameter), ParameterValue(AString("F90")));
    for (const char* set : {"A", "B"})
        EXPECT_EQ(find(first, set, "Fire Class"), ParameterValue(usersParameter))
            << "the property set must be remembered";
    EXPECT_EQ(find(first, "C", "Fire Class"), ParameterValue(AString("F30")));
    IFCPropertyMap numericProperties;
    numericProperties["A:Fire Class"].setEDMVal(EDMSelect(90));
    const Element& element = write(numericProperties);
    EXPECT_EQ(element.getParameterValue(usersParameter), std::nullopt);
    EXPECT_EQ(find(element, "A", "Fire Class"), ParameterValue(90));
}

TEST_F(Properties, NamedLikeABuiltInTextAreStoredThere) {
    IFCPropertyMap properties;
    properties["A:Type comments"] = IFCValue::createAsLabel("Mind the step");
    properties["B:Type Comments"] = IFCValue::createAsLabel("another");
    properties["A:Fire Rating"] = IFCValue::createAsInteger(90);
    const Element& element = write(properties);
    EXPECT_EQ(element.getParameterValue(ALL_MODEL_TYPE_COMMENTS), ParameterValue(AString("Mind the step")));
    EXPECT_EQ(find(element, "A", "Type comments"), ParameterValue(ALL_MODEL_TYPE_COMMENTS));
    EXPECT_EQ(find(element, "B", "Type Comments"), ParameterValue(AString("another")));
    EXPECT_EQ(element.getParameterValue(FIRE_RATING), std::nullopt);
    EXPECT_EQ(find(element, "A", "Fire Rating"), ParameterValue(90));
}

// The second property has the host's name for the first. If their values differ, both are kept.
TEST_F(Properties, ReferToTheHostsSynonymIfItsValueIsEqual) {
    const auto importLoad = [&](double load) {
        IFCPropertyMap properties;
        properties["Pset_SpaceThermalSimulationProperties:SpaceOccupantLoad"] = IFCValue::createAsRatioMeasure(load);
        properties["User Parameters:Space Occupant Load"] = IFCValue::createAsRatioMeasure(100);
        return find(write(properties), "Pset_SpaceThermalSimulationProperties", "SpaceOccupantLoad");
    };
    EXPECT_EQ(importLoad(90), ParameterValue(90.));
    const auto synonym = importLoad(100);
    ASSERT_TRUE(synonym);
    EXPECT_EQ(document->getElement(synonym->asElementId())->getName(), "Space Occupant Load");
}

TEST_F(Properties, AreStoredInTheUsersParametersBySynonym) {
    const ParamDef def{
        .caption = "Inside Dry Bulb Temperature - Heating", .type = ParamType::Value, .unit = UnitType::Temperature};
    const ElementId usersParameter = document->add(std::make_unique<ParamElemProject>(def)).getId();
    document->add(std::make_unique<ParamBinding>(usersParameter, OST_Walls, ParamBinding::Types));
    session().setTemperatureUnit(DisplayUnitType::Celsius);
    IFCPropertyMap properties;
    properties["Pset_SpaceThermalDesign:HeatingDryBulb"] = IFCValue::createAsRatioMeasure(21);
    const Element& element = write(properties);
    EXPECT_EQ(element.getParameterValue(usersParameter), ParameterValue(21 + 273.15));
    EXPECT_EQ(find(element, "Pset_SpaceThermalDesign", "HeatingDryBulb"), ParameterValue(usersParameter));
}

// The type isn't in the document, so it would accept any kind of value for a user's parameter.
TEST_F(Properties, AreNotStoredInAUsersParameterOfAnotherKind) {
    const ParamDef def{.caption = "Space Occupant Load", .type = ParamType::Text};
    const ElementId usersParameter = document->add(std::make_unique<ParamElemProject>(def)).getId();
    document->add(std::make_unique<ParamBinding>(usersParameter, OST_Walls, ParamBinding::Types));
    IFCPropertyMap properties;
    properties["Pset_SpaceThermalSimulationProperties:SpaceOccupantLoad"] = IFCValue::createAsRatioMeasure(90);
    BasicWallType type(1);
    PropertyParameters(session()).setParametersFromPropertyMap(type, properties);
    EXPECT_FALSE(type.getParameterValue(usersParameter));
    EXPECT_EQ(find(type, "Pset_SpaceThermalSimulationProperties", "SpaceOccupantLoad"), ParameterValue(90.));
}

TEST_F(Properties, GetANewParameterAfterUndo) {
    PropertyParameters parameters(session());
    IFCPropertyMap properties;
    properties["A:Mark"] = IFCValue::createAsLabel("a");
    {
        const Transaction undone(*document);
        parameters.setParametersFromPropertyMap(document->add(std::make_unique<BasicWallType>(1)), properties);
    }
    Element& type = document->add(std::make_unique<BasicWallType>(1));
    parameters.setParametersFromPropertyMap(type, properties);
    EXPECT_EQ(find(type, "A", "Mark"), ParameterValue(AString("a")));
    EXPECT_EQ(document->getElements<ParamBinding>().size(), 1u);
}

TEST_F(Properties, AreNeverLostWithoutAWarning) {
    IFCPropertyMap properties;
    properties["kept"] = IFCValue::createAsRatioMeasure(1);
    properties["without"] = IFCValue();
    properties["endless"] = IFCValue::createAsRatioMeasure(std::numeric_limits<double>::infinity());
    properties["too long"] = IFCValue::createAsLengthMeasure(1.5e308);    // overflows in feet
    write(properties);
    const auto& warnings = session().getWarnings().getTexts();
    ASSERT_EQ(warnings.size(), 1u);
    EXPECT_EQ(*warnings.begin(), "Properties whose values can't be imported: \"endless\" \"too long\"");
}

}    // namespace
