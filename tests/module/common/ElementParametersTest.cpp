/*
 * Checks how parameters are found by name on an element and its type, how they are read as text,
 * numbers or measures, and how they override names in the export. The rules build on each other:
 * the element comes before its type, within one of them the IFC group comes first, and empty texts
 * are passed over. The last test covers labels made of names, numbers and ids.
 */
#include "host/document/model/Parameters.h"
#include "module/common/ElementParameters.h"

#include "host/document/interop/Exporter.h"
#include "module/common/ElementLabels.h"
#include "tests/module/common/ParameterDocument.h"

namespace {

class ElementParameters : public ::testing::Test, protected ParameterDocument {
protected:
    // Looks at the element and the type together. "nothing" stands for a missing parameter, so it
    // can't be confused with an empty text.
    AString find(const char* name) { return getStringParameterByName(&thing, &type, name).value_or("nothing"); }
};

TEST_F(ElementParameters, AreFoundIgnoringCaseSpacesAndUnderscores) {
    addParameter(thing, "fire_rating class", "F 90");
    EXPECT_EQ(find("FireRatingClass"), "F 90");
    // The whole name has to match; the beginning of a longer one is not enough.
    EXPECT_EQ(find("FireRating"), "nothing");
}

TEST_F(ElementParameters, AreTakenFromTheIFCGroupFirst) {
    addParameter(thing, "Mark", "other");
    // Added second and still found first, so the group decides and not the order of adding.
    addParameter(thing, "MARK", "ours", PG_IFC);
    EXPECT_EQ(find("Mark"), "ours");
}

TEST_F(ElementParameters, OfElementsOverrideThoseOfTypes) {
    addParameter(type, "Mark", "type's", PG_IFC);
    EXPECT_EQ(find("Mark"), "type's");
    // This parameter is outside the IFC group and still hides the type's, which is inside: the
    // group only matters among the parameters of one element.
    addParameter(thing, "Mark", "element's");
    EXPECT_EQ(find("Mark"), "element's");
    EXPECT_EQ(getStringParameterByName(nullptr, &type, "Mark"), "type's");
    EXPECT_EQ(getStringParameterByName(nullptr, nullptr, "Mark"), std::nullopt);
}

TEST_F(ElementParameters, AreSkippedIfEmpty) {
    addParameter(thing, "Mark", "", PG_IFC);
    EXPECT_EQ(getParameterByName(&thing, nullptr, "Mark"), std::nullopt);
    addParameter(thing, "Mark", "other");
    // The empty parameter in the IFC group doesn't hide the filled one outside it.
    EXPECT_EQ(find("Mark"), "other");
}

TEST_F(ElementParameters, CountAsMissingIfOfAnotherKind) {
    addParameter(thing, "Count", ParameterValue(0));
    addParameter(thing, "Width", ParameterValue(2.5));
    // Zero is a value like others and isn't skipped as an empty text would be.
    EXPECT_EQ(getIntegerParameterByName(&thing, &type, "Count"), 0);
    EXPECT_EQ(getDoubleParameterByName(&thing, &type, "Width"), 2.5);
    // Numbers aren't converted between kinds: 2.5 isn't cut to 2, and the integer 0 isn't widened
    // to 0.0.
    EXPECT_EQ(getIntegerParameterByName(&thing, &type, "Width"), std::nullopt);
    EXPECT_EQ(getDoubleParameterByName(&thing, &type, "Count"), std::nullopt);
    EXPECT_EQ(find("Count"), "nothing");
}

TEST_F(ElementParameters, ReturnTemperaturesInCelsius) {
    const Element& temperature = document.add(std::make_unique<ParamElemProject>(
        ParamDef{.caption = "Dry Bulb", .type = ParamType::Value, .unit = UnitType::Temperature}));
    ASSERT_EQ(thing.addParam(temperature.getId(), ParameterValue(294.15)), 0);
    // The value is stored in kelvin: 294.15 - 273.15 = 21. The tolerance allows for the rounding
    // of the subtraction.
    EXPECT_NEAR(getDoubleParameterByName(&thing, &type, "DryBulb").value_or(0), 21, 1e-9);
}

TEST_F(ElementParameters, AreNotUsedAsMeasuresIfImportedInAPropertySet) {
    addParameter(thing, "Span", ParameterValue(4.), PG_IFC, "Data");
    EXPECT_EQ(getMeasureOutsideSets(&thing, &type, "Span"), std::nullopt);
    EXPECT_EQ(getDoubleParameterByName(&thing, &type, "Span"), 4);
    addParameter(type, "Span", ParameterValue(5.));
    // The element's value of 4 is still there but belongs to a set, so the search goes on to the
    // type and finds 5.
    EXPECT_EQ(getMeasureOutsideSets(&thing, &type, "Span"), 5);
}

TEST_F(ElementParameters, OverrideNames) {
    addParameter(type, "NameOverride", "of all things");
    EXPECT_EQ(getNameOverride(thing, "plain").getString(), "plain")
        << "the type's override doesn't apply to its elements";
    EXPECT_FALSE(getNameOverride(thing, IFCLabel()).hasValue());
    // The text goes beyond ASCII to show that the override passes it on unchanged.
    addParameter(thing, "Name Override", "Außenwand 墙");
    addParameter(thing, "ObjectTypeOverride", "wall");
    addParameter(thing, "IfcDescription", "long");
    EXPECT_EQ(getNameOverride(thing, "plain").getString(), "Außenwand 墙");
    EXPECT_EQ(getObjectTypeOverride(thing, "plain").getString(), "wall");
    EXPECT_EQ(getDescriptionOverride(thing, "plain").getString(), "long");
}

using ElementLabels = ElementParameters;

TEST_F(ElementLabels, CombineNamesAndNumbers) {
    Exporter exporter;
    exporter.elementName = "Desk:Oak:77";
    exporter.familyAndTypeName = "Desk";
    // A negative number adds no suffix, whereas 0 is a number like others and gives ":0".
    EXPECT_EQ(createElementNameLabel(exporter, -1).getString(), "Desk:Oak:77");
    EXPECT_EQ(createElementNameLabel(exporter, 0).getString(), "Desk:Oak:77:0");
    EXPECT_EQ(createTypeNameLabel(exporter, 3).getString(), "Desk:3");

    const AString typeId = AString::format("%d", type.getId().asInt());
    EXPECT_EQ(createElementIdLabel(&type).getString(), typeId);
    EXPECT_EQ(createElementIdLabel(nullptr).getString(), "NULL");
}

}    // namespace
