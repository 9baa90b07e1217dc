/*
 * EDMSelect holds one value together with its kind and, optionally, the names of its schema types.
 * The tests create such values through factories and constructors, read them through getters that
 * insist on the right kind, change them through their raw record and write them to a property of a
 * real file to see what arrives. Types are checked against the schema when they are set, which is
 * why the fixture supplies a model. IFCValue, IFCLabel and IFCMeasureValue are covered as well,
 * mainly for their factories and for the difference between unset and empty.
 */
#include "EDMSelectKinds.h"
#include "IFCAggregate.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "IFCValue.h"
#include "tests/module/toolkit/IFC2x3Model.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = IFCDataPrimitiveType;

class Selects : public IFC2x3Model {};

// Reading a value as another kind throws an exception. Binaries and enumerations are read as strings.
TEST_F(Selects, ReturnTheirValueOnlyAsTheirKind) {
    // One getter per kind, with its result turned into text, so that all of them can be tried on
    // each value in a loop. The message is the one expected when the value has another kind.
    struct Getter {
        Type kind;
        std::function<std::string(const EDMSelect&)> get;
        const char* message;
    };
    const auto text = [](const EDMSelect& v) { return v.asString().toUtf8(); };
    const Getter getters[] = {
        {Type::Integer, [](auto& v) { return std::to_string(v.asInteger()); }, "The primitive type is not integer."},
        {Type::Real, [](auto& v) { return std::to_string(v.asDouble()); }, "The primitive type is not double."},
        {Type::Boolean, [](auto& v) { return std::to_string(v.asBoolean()); }, "The primitive type is not boolean."},
        {Type::Logical, [](auto& v) { return std::to_string(int(v.asLogical())); },
         "The primitive type is not logical."},
        {Type::String, text, "The primitive type is not string, binary or enumeration."},
        {Type::Instance, [](auto& v) { return std::to_string(v.asInstance().id()); },
         "The primitive type is not instance."},
        {Type::Aggregate, [](auto& v) { return std::to_string(v.asAggregate()->getSdaiAggr()); },
         "The primitive type is not aggregate."},
    };
    struct Case {
        OwnerReturn<EDMSelect> value;
        Type kind;
        const char* expected;
    };
    // clang-format off
    const Case cases[] = {
        {EDMSelect::createInteger(-5),                    Type::Integer,  "-5"},
        {EDMSelect::createDouble(0.5),                    Type::Real,     "0.500000"},
        {EDMSelect::createBoolean(true),                  Type::Boolean,  "1"},
        {EDMSelect::createBoolean(false),                 Type::Boolean,  "0"},
        {EDMSelect::createLogical(IFCLogical::Unknown),   Type::Logical,  "1"},
        {EDMSelect::createString("Zoë 墙"),                Type::String,   "Zoë 墙"},
        {EDMSelect::createIFCAnyHandle(IFCAnyHandle(77)), Type::Instance, "77"},
        {std::make_unique<EDMSelectReal>(2),              Type::Real,     "2.000000"},
        {std::make_unique<EDMSelectString>("墙"),          Type::String,   "墙"},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.expected);
        EXPECT_TRUE(c.value->getHasValue());
        EXPECT_EQ(c.value->getPrimitiveType(), c.kind);
        for (const Getter& getter : getters) {
            // The getter of the value's own kind must return the value. The remaining six must
            // throw, each with its own message.
            if (getter.kind == c.kind) {
                EXPECT_EQ(getter.get(*c.value), c.expected);
                continue;
            }
            try {
                getter.get(*c.value);
                ADD_FAILURE() << "no exception: " << getter.message;
            } catch (const InapplicableDataException& e) {
                EXPECT_EQ(e.message(), getter.message);
            }
        }
    }
    EXPECT_EQ(EDMSelect::createEnumeration("ADDED")->asString(), "ADDED");
    EXPECT_EQ(EDMSelect::createBinary("1F")->asString(), "1F");
    // An empty handle makes a select without a value, not an instance with a null id.
    EXPECT_FALSE(EDMSelect::createIFCAnyHandle({})->getHasValue());
    EXPECT_FALSE(EDMSelect().getHasValue());
    // The check of the kind doesn't apply to a select without a value: asInteger returns 0 instead
    // of throwing.
    EXPECT_EQ(EDMSelect().asInteger(), 0);
}

TEST_F(Selects, ANumberMarkedAsTextIsEmpty) {
    // The number stays in the record while the kind changes to text. Taken for a pointer to
    // characters, it would lead to an arbitrary address, so reading, copying and comparing must
    // all avoid following it.
    EDMSelect value(123456789);
    value.setPrimitiveType(Type::String);
    EXPECT_EQ(value.asString(), "");
    EXPECT_EQ(EDMSelect(value), value);
    // A number that isn't a kind becomes None, and such a value isn't even equal to itself.
    value.setPrimitiveType(static_cast<Type>(7));
    EXPECT_EQ(value.getPrimitiveType(), Type::None);
    EXPECT_FALSE(value == value);
}

// Changes to the record reach the file. Copies own their text, so the caller's text only needs to outlive the original.
TEST_F(Selects, CanBeChangedThroughTheirRecord) {
    const IFCAnyHandle property = create("IfcPropertySingleValue");
    // Sends a value through the file and returns what was stored, so the expectations cover the
    // record that was really written.
    const auto writeAndRead = [&](const EDMSelect& value) {
        property.setAttribute("NominalValue", value);
        return property.getAttribute("NominalValue");
    };
    const OwnerReturn<EDMSelect> width = EDMSelect::createDoubleOfType(2.5, "IfcLengthMeasure");
    // Bypasses the setters. Only the number changes, while the kind and the type IfcLengthMeasure
    // stay as the factory set them.
    width->getSelectForWrite().value.real = 4;
    EXPECT_EQ(writeAndRead(*width)->asDouble(), 4);
    EDMSelect flag;
    // Replaces the whole record. Any integer other than 0 should count as true, and 2 shows that
    // the value isn't just compared with 1.
    flag.getSelectForWrite() = {.kind = sdaiBOOLEAN, .value = {.integer = 2}};
    EXPECT_TRUE(writeAndRead(flag)->asBoolean());

    EDMSelect name = *EDMSelect::createStringOfType("Zoë", "IfcLabel"), copy;
    {
        char text[] = "Chloë";
        // From here on, name refers to the local array without owning it, so it must not be read
        // after the block unless it gets a text of its own first.
        name.getSelectForWrite().value.text = text;
        EXPECT_EQ(writeAndRead(name)->asString(), "Chloë");
        copy = name;
        // The temporary copies the text, and the assignment gives name its own version. This has
        // to happen before the array changes and goes out of scope.
        name = EDMSelect(name);
        // If name or copy still shared the array, they would now read "Xhloë".
        text[0] = 'X';
    }
    EXPECT_EQ(copy.asString(), "Chloë");
    EXPECT_EQ(name, copy);
    EXPECT_EQ(name.getSimpleType(), "IfcLabel");
}

TEST_F(Selects, AcceptOnlyTypesOfTheSchema) {
    // Type names are found regardless of case, and the schema's spelling is returned.
    const OwnerReturn<EDMSelect> length = EDMSelect::createDoubleOfType(2.5, "ifclengthmeasure");
    EXPECT_EQ(length->getSimpleType(), "IfcLengthMeasure");
    // The two getters don't replace each other: getTypeList refuses a value with a single type,
    // and getSimpleType refuses one with no type or with several.
    EXPECT_THROW(length->getTypeList(), InvalidOperationException);
    EXPECT_THROW(EDMSelect(5).getSimpleType(), InvalidOperationException);

    EDMSelect twiceTyped(2.5);
    twiceTyped.setTypeList({"IfcPositiveLengthMeasure", "IfcLengthMeasure"});
    EXPECT_THAT(twiceTyped.getTypeList(), ElementsAre("IfcPositiveLengthMeasure", "IfcLengthMeasure"));
    EXPECT_THROW(twiceTyped.getSimpleType(), InvalidOperationException);
    // One unknown name makes the whole call fail. It doesn't restore the earlier list: the value
    // has no types afterwards, but it keeps its number.
    EXPECT_THROW(twiceTyped.setTypeList({"IfcLengthMeasure", "IfcNothing"}), InvalidOperationException);
    EXPECT_FALSE(twiceTyped.hasTypes());
    EXPECT_EQ(twiceTyped.asDouble(), 2.5);
}

// In setSimpleType, an unknown type is the caller's mistake. In a factory, it is an internal error.
TEST_F(Selects, ThrowForUnknownTypes) {
    EDMSelect value(5);
    EXPECT_THROW(value.setSimpleType("IfcNothing"), InvalidOperationException);
    try {
        EDMSelect::createIntegerOfType(5, "IfcNothing");
        FAIL();
    } catch (const InternalException& e) {
        // The factory calls setSimpleType, whose exception becomes an internal one but still names
        // the function that detected the problem.
        EXPECT_EQ(e.getFunctionId().qualifiedName(), "EDMSelect::setSimpleType");
    }
}

TEST_F(Selects, EqualOnesHaveEqualHashes) {
    // No two of these may be equal, though some are close: 2.5 with and without a type, "5" as
    // string and as binary, and 5 as number and as handle.
    const EDMSelect values[] = {
        EDMSelect(),
        EDMSelect(5),
        EDMSelect(0.0),
        EDMSelect(2.5),
        *EDMSelect::createDoubleOfType(2.5, "IfcReal"),
        EDMSelect(AString("5")),
        EDMSelect(AString("5"), Type::Binary),
        EDMSelect(IFCAnyHandle(5)),
    };
    for (const EDMSelect& a : values) {
        // Compares with a copy, so texts have to be equal by content and not by address. The
        // result must be true exactly when both references mean the same element.
        for (const EDMSelect& b : values) EXPECT_EQ(a == EDMSelect(b), &a == &b);
        EXPECT_EQ(a.getHashCode(), EDMSelect(a).getHashCode());
    }
    EXPECT_EQ(EDMSelect(0.0), EDMSelect(-0.0));
    // The two zeros are equal but differ in their sign bit, so a hash of the raw bytes would break
    // the rule that equal values have equal hashes.
    EXPECT_EQ(EDMSelect(0.0).getHashCode(), EDMSelect(-0.0).getHashCode());
    EXPECT_FALSE(EDMSelect(std::nan("")) == EDMSelect(std::nan("")));
}

TEST_F(Selects, InvalidLogicalsBecomeUnknown) {
    // The codes 0, 1 and 2 must survive the way to IFCLogical and back without a warning.
    for (const long code : {0, 1, 2})
        EXPECT_EQ(EDMSelect::getFromIFCLogical(EDMSelect::getFromSdaiLogical(code)), code);
    EXPECT_THAT(takeWarnings(), IsEmpty());
    EXPECT_EQ(EDMSelect::getFromSdaiLogical(3), IFCLogical::Unknown);
    // 1 is the code of Unknown, so an invalid value ends up there in both directions, with a
    // warning each time.
    EXPECT_EQ(EDMSelect::getFromIFCLogical(static_cast<IFCLogical>(-1)), 1);
    EXPECT_THAT(takeWarnings(), ElementsAre("Unknown SdaiLogical value.", "Unknown IFCLogical value."));
}

TEST_F(Selects, ValuesCarryTheirIfcType) {
    struct Case {
        IFCValue value;
        Type kind;
        const char* type;
    };
    // clang-format off
    const Case cases[] = {
        {IFCValue::createAsLabel("x"),                Type::String,  "IfcLabel"},
        {IFCValue::createAsIdentifier("x"),           Type::String,  "IfcIdentifier"},
        {IFCValue::createAsBoolean(true),             Type::Boolean, "IfcBoolean"},
        {IFCValue::createAsInteger(3),                Type::Integer, "IfcInteger"},
        {IFCValue::createAsReal(3),                   Type::Real,    "IfcReal"},
        {IFCValue::createAsLengthMeasure(3),          Type::Real,    "IfcLengthMeasure"},
        {IFCValue::createAsAreaMeasure(3),            Type::Real,    "IfcAreaMeasure"},
        {IFCValue::createAsVolumeMeasure(3),          Type::Real,    "IfcVolumeMeasure"},
        {IFCValue::createAsPositiveLengthMeasure(-3), Type::Real,    "IfcPositiveLengthMeasure"},
        {IFCValue::createAsPlaneAngleMeasure(3),      Type::Real,    "IfcPlaneAngleMeasure"},
        {IFCValue::createAsPositiveRatioMeasure(3),   Type::Real,    "IfcPositiveRatioMeasure"},
        {IFCValue::createAsRatioMeasure(3),           Type::Real,    "IfcRatioMeasure"},
        {IFCValue::createAsNormalisedRatioMeasure(3), Type::Real,    "IfcNormalisedRatioMeasure"},
        {IFCValue::createAsParameterValue(3),         Type::Real,    "IfcParameterValue"},
    };
    // clang-format on
    for (const Case& c : cases) {
        EXPECT_EQ(c.value.getEDMVal()->getPrimitiveType(), c.kind) << c.type;
        EXPECT_EQ(c.value.getEDMVal()->getSimpleType(), c.type);
        // There is no expectation here: the write fails the test by throwing if the attribute
        // doesn't accept the type. The value -3 as a positive length shows that the factories and
        // the write check the type but not the range.
        create("IfcPropertySingleValue").setAttribute("NominalValue", *c.value.getEDMVal());
    }
    IFCValue assigned = cases[0].value;
    // Assigning a value that is unset leaves the target as it was, so "x" is still there. Clearing
    // takes a call of unset.
    assigned = IFCValue();
    EXPECT_EQ(assigned.getEDMVal()->asString(), "x");
    assigned.unset();
    EXPECT_FALSE(assigned.hasValue());
}

TEST(Labels, DistinguishUnsetFromEmpty) {
    EXPECT_FALSE(IFCLabel().hasValue());
    EXPECT_FALSE(IFCLabel::create()->hasValue());
    // Reading an unset label gives an empty text too, so only hasValue can tell it from a label
    // that was set to "".
    EXPECT_EQ(IFCLabel().getString(), "");
    EXPECT_TRUE(IFCLabel("").hasValue());
    EXPECT_EQ(IFCLabel::create("Zoë 墙")->getString(), "Zoë 墙");
    EXPECT_FALSE(IFCMeasureValue::create().hasValue());
    EXPECT_EQ(IFCMeasureValue::create(2.0).getValue().value, 2.0);
}

TEST(Labels, NameTheArgumentThatIsMissing) {
    // Returns the name stored in the exception, or "none" if the call succeeds. Other exceptions
    // pass through and fail the test.
    const auto findMissingArgument = [](auto&& call) -> AString {
        try {
            call();
        } catch (const ArgumentNullException& e) {
            return e.argumentName();
        }
        return "none";
    };
    // The cast picks the constructor that takes a const char*, as a bare nullptr could fit other
    // pointer parameters as well.
    EXPECT_EQ(findMissingArgument([] { IFCLabel label(static_cast<const char*>(nullptr)); }), "pChar");
    EXPECT_EQ(findMissingArgument([] { IFCLabel().setLabel(nullptr); }), "pHnd");
    EXPECT_EQ(findMissingArgument([] { IFCLabel::createGUID(nullptr); }), "pElement");
}

}    // namespace
