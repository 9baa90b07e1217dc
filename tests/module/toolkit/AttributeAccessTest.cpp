#include "EDMSelect.h"
#include "IFCAggregate.h"
#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "IFCValue.h"
#include "tests/module/toolkit/IFC2x3Model.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = IFCDataPrimitiveType;

// Formats a value with its type, if it has one, as in "IfcLengthMeasure(2.50)".
std::string show(const EDMSelect& value) {
    if (!value.getHasValue()) return "$";
    std::string text;
    switch (value.getPrimitiveType()) {
        case Type::Integer: text = std::to_string(value.asInteger()); break;
        case Type::Real: text = AString::format("%.2lf", value.asDouble()).toUtf8(); break;
        case Type::Boolean: text = value.asBoolean() ? "true" : "false"; break;
        case Type::Logical: text = "logical " + std::to_string(static_cast<int>(value.asLogical())); break;
        case Type::Instance: text = "#" + std::to_string(value.asInstance().instNum()); break;
        case Type::String: text = "'" + value.asString().toUtf8() + "'"; break;
        default: text = "." + value.asString().toUtf8() + "."; break;
    }
    return value.hasTypes() ? value.getSimpleType().toUtf8() + "(" + text + ")" : text;
}

class AttributeAccess : public IFC2x3Model {};

TEST_F(AttributeAccess, WritesEachKindOfValue) {
    struct Case {
        const char* entity;
        const char* attribute;
        std::function<void(const IFCAnyHandle& entity, const IFCName& attribute)> write;
        const char* expected;
    };
    const IFCValue length = IFCValue::createAsLengthMeasure(2.5);
    const char* const kProperty = "IfcPropertySingleValue";
    const Case cases[] = {
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, AString("Außenwand 墙 𝄞")); }, "'Außenwand 墙 𝄞'"},
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, "Wand"); }, "'Wand'"},
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, AString()); }, "''"},
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, IFCLabel("Wand")); }, "'Wand'"},
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, IFCLabel("")); }, "''"},
        {"IfcWall", "Name", [&](auto& e, auto& a) { e.set(a, IFCLabel()); }, "$"},
        {"IfcOwnerHistory", "CreationDate", [&](auto& e, auto& a) { e.set(a, 1234); }, "1234"},
        {"IfcOwnerHistory", "CreationDate", [&](auto& e, auto& a) { e.set(a, EDMInteger(1234)); }, "1234"},
        {"IfcOwnerHistory", "CreationDate", [&](auto& e, auto& a) { e.set(a, EDMInteger()); }, "$"},
        {"IfcOwnerHistory", "ChangeAction", [&](auto& e, auto& a) { e.setEnum(a, "ADDED"); }, ".ADDED."},
        {"IfcOwnerHistory", "ChangeAction", [&](auto& e, auto& a) { e.setEnum(a, AString("Added")); }, ".ADDED."},
        {"IfcOwnerHistory", "ChangeAction", [&](auto& e, auto& a) { e.setEnum(a, ""); }, "$"},
        {"IfcExtrudedAreaSolid", "Depth", [&](auto& e, auto& a) { e.set(a, 2.5); }, "2.50"},
        {"IfcExtrudedAreaSolid", "Depth", [&](auto& e, auto& a) { e.set(a, EDMReal(2.5)); }, "2.50"},
        {"IfcExtrudedAreaSolid", "Depth", [&](auto& e, auto& a) { e.set(a, IFCMeasureValue::create(2.5)); }, "2.50"},
        {"IfcExtrudedAreaSolid", "Depth", [&](auto& e, auto& a) { e.set(a, IFCMeasureValue()); }, "$"},
        {"IfcExtrudedAreaSolid", "Depth", [&](auto& e, auto& a) { e.setValueNoType(a, length); }, "2.50"},
        {"IfcHalfSpaceSolid", "AgreementFlag", [&](auto& e, auto& a) { e.set(a, true); }, "true"},
        {"IfcHalfSpaceSolid", "AgreementFlag", [&](auto& e, auto& a) { e.set(a, EDMBoolean(false)); }, "false"},
        {"IfcCompositeCurve", "SelfIntersect", [&](auto& e, auto& a) { e.set(a, EDMLogical(IFCLogical::Unknown)); },
         "logical 1"},
        {kProperty, "NominalValue", [&](auto& e, auto& a) { e.set(a, length); }, "IfcLengthMeasure(2.50)"},
        {kProperty, "NominalValue", [&](auto& e, auto& a) { e.set(a, *length.getEDMVal()); }, "IfcLengthMeasure(2.50)"},
        {kProperty, "NominalValue", [&](auto& e, auto& a) { e.set(a, IFCHandleOrValue(length)); },
         "IfcLengthMeasure(2.50)"},
        {kProperty, "NominalValue", [&](auto& e, auto& a) { e.set(a, IFCValue()); }, "$"},
        {kProperty, "NominalValue", [&](auto& e, auto& a) { e.set(a, EDMSelect()); }, "$"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.entity << "." << c.attribute << " = " << c.expected);
        const IFCAnyHandle entity = create(c.entity);
        c.write(entity, c.attribute);
        EXPECT_EQ(show(*entity.getAttribute(c.attribute)), c.expected);
        EXPECT_THAT(takeWarnings(), IsEmpty());
    }
}

TEST_F(AttributeAccess, UnsetValuesAreIgnoredButEmptyHandlesClearReferences) {
    const IFCAnyHandle wall = create("IfcWall");
    const IFCAnyHandle placement = create("IfcLocalPlacement");
    wall.set("Name", "Wand");
    wall.set("Name", IFCLabel());
    EXPECT_EQ(wall.getString("Name"), "Wand");

    wall.set("ObjectPlacement", placement);
    EXPECT_EQ(wall.get("ObjectPlacement"), placement);
    wall.set("ObjectPlacement", IFCAnyHandle());
    EXPECT_FALSE(wall.get("ObjectPlacement").hasValue());
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(AttributeAccess, LeavesOutputsUnchangedIfTheAttributeIsUnset) {
    const IFCAnyHandle solid = create("IfcExtrudedAreaSolid");
    const IFCAnyHandle wall = create("IfcWall");

    EDMReal depth;
    EDMString name;
    EDMSelect any(7);
    solid.get("Depth", depth);
    wall.get("Name", name);
    wall.get("Name", any);
    EXPECT_FALSE(depth.hasValue());
    EXPECT_FALSE(name.hasValue());
    EXPECT_EQ(any.asInteger(), 7);
    EXPECT_EQ(wall.getString("Name"), "");
    EXPECT_EQ(solid.getReal("Depth", IFCAnyHandle::IfUnset::Quiet), 0.0);
    EXPECT_THAT(takeWarnings(), IsEmpty());

    double plainDepth = 3.0;
    AString plainName = "before";
    solid.get("Depth", plainDepth);
    wall.get("Name", plainName);
    EXPECT_EQ(solid.getReal("Depth"), 0.0);
    EXPECT_EQ(plainDepth, 3.0);
    EXPECT_EQ(plainName, "before");
    EXPECT_THAT(takeWarnings(), ElementsAre("IFC: EDM Toolkit Error: The value is not set.",
                                            "IFC: EDM: value unset in get (double) - please use EDMReal",
                                            "IFC: unset string - please use EDMString",
                                            "IFC: Depth not set, returning default value 0.0."));
}

TEST_F(AttributeAccess, WarnsOfMistakesAndCarriesOn) {
    const IFCAnyHandle wall = create("IfcWall");
    const IFCAnyHandle point = create("IfcCartesianPoint");
    wall.set("Name", "Wand");
    IFCAnyHandle deleted = create("IfcWall");
    const IFCAnyHandle copy = deleted;
    deleted.Delete();
    EXPECT_FALSE(deleted.hasValue());

    struct Case {
        const char* name;
        std::function<void()> mistake;
    };
    // clang-format off
    const Case cases[] = {
        {"no such attribute",       [&] { EDMReal v; wall.get("Depth", v); EXPECT_FALSE(v.hasValue()); }},
        {"a name that never ends",  [&] { EDMString v; wall.get(AString(5000, u'N'), v); EXPECT_FALSE(v.hasValue()); }},
        {"no name",                 [&] { EDMString v; wall.get(nullptr, v); EXPECT_FALSE(v.hasValue()); }},
        {"another kind",            [&] { EDMReal v; wall.get("Name", v); EXPECT_FALSE(v.hasValue()); }},
        {"a number for a text",     [&] { wall.set("Name", 5); }},
        {"the wrong entity",        [&] { wall.set("ObjectPlacement", point); }},
        {"an unknown literal",      [&] { create("IfcOwnerHistory").setEnum("ChangeAction", "SOMETHING"); }},
        {"not a number",            [&] { create("IfcExtrudedAreaSolid").set("Depth", std::nan("")); }},
        {"a deleted entity",        [&] { EXPECT_EQ(copy.getString("Name"), ""); }},
        {"no entity",               [&] { IFCAnyHandle().set("Name", "Wand"); }},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        c.mistake();
        const std::vector<AString> logged = takeWarnings();
        EXPECT_TRUE(!logged.empty() && logged[0].startsWith("IFC: EDM Toolkit Error: "));
    }
    EXPECT_EQ(wall.getString("Name"), "Wand");
    EXPECT_FALSE(wall.get("ObjectPlacement").hasValue());
}

TEST_F(AttributeAccess, GenericAccessThrowsOnErrors) {
    const IFCAnyHandle wall = create("IfcWall");
    wall.setAttribute("Name", "Wand");
    try {
        wall.setAttribute("Depth", 2.5);
        FAIL() << "a wall has no depth";
    } catch (const InvalidOperationException& e) {
        EXPECT_EQ(e.message(), "IFC: EDM Toolkit Error: The entity has no attribute of that name.");
        EXPECT_EQ(e.getFunctionId().qualifiedName(), "IFCAnyHandle::setAttribute");
    }
    EXPECT_THROW(wall.getAttribute("Depth"), InvalidOperationException);
    EXPECT_THROW(IFCAnyHandle().unsetAttribute("Name"), InvalidOperationException);

    wall.unsetAttribute("Name");
    EXPECT_FALSE(wall.getAttribute("Name")->getHasValue());
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(AttributeAccess, InverseAttributesFollowTheModel) {
    const IFCAnyHandle placement = create("IfcLocalPlacement");
    const IFCAnyHandle other = create("IfcLocalPlacement");
    const IFCAnyHandle wall = create("IfcWall");
    IFCAnyHandle slab = create("IfcSlab");
    const auto findPlacedObjects = [](const IFCAnyHandle& localPlacement) {
        std::vector<IFCAnyHandle> found;
        const OwnerReturn<EDMSelect> inverse = localPlacement.getAttribute("PlacesObject");
        if (inverse->getPrimitiveType() != Type::Aggregate) return found;
        const OwnerReturn<IFCAggregateIterator> i = inverse->asAggregate()->getIFCAggregateIterator();
        while (i->moveNext()) found.push_back(i->getCurrent().asInstance());
        return found;
    };

    wall.setAttribute("ObjectPlacement", placement);
    slab.set("ObjectPlacement", placement);
    EXPECT_THAT(findPlacedObjects(placement), ElementsAre(wall, slab));
    const IFCAnyHandle containments[] = {create("IfcRelContainedInSpatialStructure"),
                                         create("IfcRelContainedInSpatialStructure")};
    containments[0].setAttribute("RelatedElements", *placement.getAttribute("PlacesObject"));
    containments[1].set("RelatedElements", *placement.getAttribute("PlacesObject"));
    for (const IFCAnyHandle& containment : containments) {
        std::vector<IFCAnyHandle> written;
        containment.get("RelatedElements", written);
        EXPECT_THAT(written, ElementsAre(wall, slab));
    }
    slab.Delete();
    EXPECT_THAT(findPlacedObjects(placement), ElementsAre(wall));
    wall.setAttribute("ObjectPlacement", other);
    EXPECT_THAT(findPlacedObjects(placement), IsEmpty());
    EXPECT_THAT(findPlacedObjects(other), ElementsAre(wall));
    EXPECT_THROW(wall.setAttribute("ObjectPlacement", wall), InvalidOperationException);
    EXPECT_THAT(findPlacedObjects(other), ElementsAre(wall));
}

}    // namespace
