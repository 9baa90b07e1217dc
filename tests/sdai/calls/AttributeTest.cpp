// Writes and reads attribute values of every kind.
#include <cmath>
#include <limits>

#include "tests/sdai/calls/TestValues.h"
#include "tests/sdai/calls/TestDatabase.h"

namespace sdai {
namespace {

using testing::InputValue;
using testing::show;

// The selects decide what an untyped value means. Anything reaches Length, Angle and Count through
// Measure, so a bare real has two candidates there, and Label and Remark compete for a bare
// string. Trim offers only Angle to a real. A further REAL or STRING type in one of these selects
// changes which of the cases below are ambiguous.
constexpr const char* kValueSchema = R"(SCHEMA Trial;
TYPE Label = STRING(8); END_TYPE;
TYPE Remark = STRING; END_TYPE;
TYPE Count = INTEGER; END_TYPE;
TYPE Length = REAL; END_TYPE;
TYPE PositiveLength = Length; END_TYPE;
TYPE Angle = REAL; END_TYPE;
TYPE Flag = BOOLEAN; END_TYPE;
TYPE Panel = ENUMERATION OF (SINGLE_PANEL, DOUBLE_PANEL, NOTDEFINED); END_TYPE;
TYPE Measure = SELECT (Length, Angle, Count); END_TYPE;
TYPE Anything = SELECT (Measure, Label, Remark, Flag, Panel, Point); END_TYPE;
TYPE Trim = SELECT (Point, Angle); END_TYPE;
ENTITY Point; X : OPTIONAL Length; END_ENTITY;
ENTITY Vertex SUBTYPE OF (Point); END_ENTITY;
ENTITY Holder;
  AnInteger : Count;   AReal : PositiveLength;  ANumber : NUMBER;      ABoolean : Flag;
  ALogical : LOGICAL;  AString : Label;         ABinary : BINARY;      AnEnum : Panel;
  APoint : Point;      ASelect : Anything;      ATrim : Trim;          AList : LIST OF Length;
END_ENTITY;
ENTITY DerivedHolder SUBTYPE OF (Holder); DERIVE SELF\Holder.AReal : PositiveLength := 1.0; END_ENTITY;
END_SCHEMA;)";

class Attributes : public testing::TestDatabase {
protected:
    // "holder" finds the entity Holder, since names are matched without regard to case. The count
    // of blocks is taken last, so that whatever creating the two instances allocates is not
    // charged to the test.
    Attributes() : TestDatabase(kValueSchema) {
        point = sdaiCreateInstanceBN(model, "Point");
        holder = sdaiCreateInstanceBN(model, "holder");
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
        blocksBefore = testing::unreleasedBlocks();
    }
    // The body runs before the base class is torn down, so a test has to free on its own each
    // string that it was handed, or this comparison fails.
    ~Attributes() override { EXPECT_EQ(testing::unreleasedBlocks(), blocksBefore); }

    SdaiInstance point, holder;
    int blocksBefore;
};

// If a value is refused, the attribute must keep its old one.
TEST_F(Attributes, AcceptOnlyValuesThatFit) {
    // Infinity and NaN have the right C++ type but are refused for a REAL attribute, with the same
    // code as a value of another kind.
    const double kInfinite = std::numeric_limits<double>::infinity();
    struct Case {
        const char* attribute;
        InputValue input;
        std::string expected;    // "[code]" if the value is refused
    };
    // Codes are written in brackets, the form in which show reports a failed read, so that one
    // text column can hold both stored values and refusals.
    const std::string kWrong = "[" + std::to_string(kWrongKind) + "]";
    const std::string kUnknownLiteral = "[" + std::to_string(kNoSuchLiteral) + "]";
    const std::string kAmbiguous = "[" + std::to_string(kAmbiguousSelect) + "]";
    // clang-format off
    const Case cases[] = {
        {"AnInteger", {sdaiINTEGER, -7},               "integer -7"},
        {"AnInteger", {sdaiREAL, 7},                   kWrong},
        {"AnInteger", {sdaiINTEGER, 7, nullptr, {"Count"}}, "integer 7"},
        {"AReal",     {sdaiREAL, 2.5},                 "real 2.5"},
        {"AReal",     {sdaiINTEGER, 3},                "real 3"},
        {"AReal",     {sdaiREAL, kInfinite},           kWrong},
        {"AReal",     {sdaiREAL, std::nan("")},        kWrong},
        {"AReal",     {sdaiREAL, 4, nullptr, {"Length"}}, "real 4"},
        {"AReal",     {sdaiREAL, 5, nullptr, {"Label"}},  kWrong},
        {"ANumber",   {sdaiINTEGER, 3},                "integer 3"},
        {"ANumber",   {sdaiREAL, 3.5},                 "real 3.5"},
        {"ABoolean",  {sdaiBOOLEAN, 2},                "boolean 2"},
        {"ABoolean",  {sdaiBOOLEAN, 1},                kWrong},
        {"ABoolean",  {sdaiLOGICAL, 0},                "boolean 0"},
        {"ABoolean",  {sdaiLOGICAL, 1},                kWrong},
        {"ABoolean",  {sdaiINTEGER, 1},                "boolean 2"},
        {"ABoolean",  {sdaiINTEGER, 2},                kWrong},
        {"ALogical",  {sdaiLOGICAL, 1},                "logical 1"},
        {"ALogical",  {sdaiBOOLEAN, 2},                "logical 2"},
        {"AString",   {sdaiSTRING, 0, "Süd, longer"},  "string Süd, longer"},
        {"AString",   {sdaiSTRING, 0, ""},             "string "},
        {"AString",   {sdaiINTEGER, 1},                kWrong},
        {"ABinary",   {sdaiBINARY, 0, "0AfF"},         "binary 0AfF"},
        {"ABinary",   {sdaiBINARY, 0, "x"},            kWrong},
        {"AnEnum",    {sdaiENUM, 0, "DOUBLE_PANEL"},   "enum DOUBLE_PANEL"},
        {"AnEnum",    {sdaiENUM, 0, "Single_Panel"},   "enum SINGLE_PANEL"},
        {"AnEnum",    {sdaiENUM, 0, "DoublePanel"},    "enum DOUBLE_PANEL"},
        {"AnEnum",    {sdaiENUM, 0, "TRIPLE_PANEL"},   kUnknownLiteral},
        {"AnEnum",    {sdaiSTRING, 0, "NOTDEFINED"},   kWrong},
        {"AList",     {sdaiREAL, 1},                   kWrong},
        {"ASelect",   {sdaiREAL, 2.5, nullptr, {"Length"}},             "Length(real 2.5)"},
        {"ASelect",   {sdaiREAL, 2.5, nullptr, {"Measure", "Angle"}},   "Angle(real 2.5)"},
        {"ASelect",   {sdaiREAL, 2.5},                                  kAmbiguous},
        {"ASelect",   {sdaiINTEGER, 5},                                 "Count(integer 5)"},
        {"ASelect",   {sdaiSTRING, 0, "a"},                             kAmbiguous},
        {"ASelect",   {sdaiSTRING, 0, "a", {"Remark"}},                 "Remark(string a)"},
        {"ASelect",   {sdaiSTRING, 0, "a", {"Length"}},                 kWrong},
        {"ASelect",   {sdaiBOOLEAN, 2},                                 "Flag(boolean 2)"},
        {"ASelect",   {sdaiENUM, 0, "NotDefined"},                      "Panel(enum NOTDEFINED)"},
        {"ATrim",     {sdaiREAL, 0.5},                                  "Angle(real 0.5)"},
        {"ATrim",     {sdaiREAL, 0.5, nullptr, {"Length"}},             kWrong},
    };
    // clang-format on
    std::map<std::string, std::string> storedValues;
    // The cases share one holder and build on each other, so their order matters. AnInteger first
    // takes -7, then refuses the real 7 and must still show "integer -7", and only then becomes
    // "integer 7".
    for (const Case& c : cases) {
        // The first character alone marks a refusal, so the expected text of an accepted value
        // must not begin with a bracket.
        const bool isRefusal = c.expected[0] == '[';
        SCOPED_TRACE(std::string(c.attribute) + " <- " + c.expected);
        // emplace inserts only if the attribute has no entry yet, and otherwise returns the
        // existing one. An attribute therefore starts as "[26]", the text for unset, and later
        // cases see what the last accepted one stored. AList has just one case, a refusal, and so
        // stays at "[26]".
        std::string& storedValue = storedValues.emplace(c.attribute, "[26]").first->second;
        // Every write is made as sdaiSELECT. The real kind and the type path are inside the
        // record, which is how a plain attribute such as AReal can be offered a typed value:
        // Length fits because PositiveLength is based on it, Label does not.
        c.input.passTo("Trial",
                       [&](const tSdaiSelect& record) { sdaiPutAttrBN(holder, c.attribute, sdaiSELECT, &record); });
        // The code is queried before show is called, because show makes a read of its own. An
        // accepted value must give exactly 0.
        EXPECT_EQ("[" + std::to_string(sdaiErrorQuery()) + "]", isRefusal ? c.expected : "[0]");
        if (!isRefusal) storedValue = c.expected;
        // This runs after refusals too. It compares the normalized form: "DoublePanel" comes back
        // as DOUBLE_PANEL, the integer 3 in AReal as "real 3", and the logical 0 in ABoolean as
        // "boolean 0".
        EXPECT_EQ(show(holder, c.attribute), storedValue);
    }
}

TEST_F(Attributes, AreReadAsTheRequestedKind) {
    const double real = 2.5;
    const int trueValue = 2, three = 3;
    sdaiPutAttrBN(holder, "AReal", sdaiREAL, &real);
    sdaiPutAttrBN(holder, "aNUMBER", sdaiINTEGER, &three);
    sdaiPutAttrBN(holder, "ABoolean", sdaiBOOLEAN, &trueValue);
    sdaiPutAttrBN(holder, "AString", sdaiSTRING, "Wand");
    sdaiPutAttrBN(holder, "AnEnum", sdaiENUM, "NotDefined");
    sdaiPutAttrBN(holder, "APoint", sdaiINSTANCE, &point);
    // No type is given, yet the write succeeds because Angle is the only member of Trim that takes
    // a real.
    sdaiPutAttrBN(holder, "ATrim", sdaiREAL, &real);
    ASSERT_EQ(sdaiErrorQuery(), sdaiOK);

    double readReal = 0;
    // On success the call returns the address of the caller's own buffer, and on failure null,
    // which is why the other reads are tested as true or false.
    EXPECT_EQ(sdaiGetAttrBN(holder, "AReal", sdaiREAL, &readReal), &readReal);
    EXPECT_EQ(readReal, 2.5);
    // Reading converts in one direction only: the stored integer 3 can be read as a real, while
    // AReal's 2.5 can't be read as an integer and gives kWrongKind.
    EXPECT_TRUE(sdaiGetAttrBN(holder, "ANumber", sdaiREAL, &readReal));
    EXPECT_EQ(readReal, 3);
    // readReal still holds 3 from the read before, so finding 2.5 proves that this call wrote to
    // it.
    EXPECT_TRUE(sdaiGetAttrBN(holder, "ATrim", sdaiREAL, &readReal)) << "a typed value can be read without its type";
    EXPECT_EQ(readReal, 2.5);
    int readInt = 0;
    EXPECT_FALSE(sdaiGetAttrBN(holder, "AReal", sdaiINTEGER, &readInt));
    EXPECT_EQ(sdaiErrorQuery(), kWrongKind);
    EXPECT_TRUE(sdaiGetAttrBN(holder, "ABoolean", sdaiLOGICAL, &readInt));
    EXPECT_EQ(readInt, 2);
    char* text = nullptr;
    // The string is a block that now belongs to the caller. Without the edmiFree below, the
    // destructor of the fixture would report it. The enumeration literal read next must not be
    // freed.
    EXPECT_TRUE(sdaiGetAttrBN(holder, "AString", sdaiSTRING, &text));
    EXPECT_STREQ(text, "Wand");
    edmiFree(text);
    EXPECT_TRUE(sdaiGetAttrBN(holder, "AnEnum", sdaiENUM, &text));    // owned by the toolkit
    EXPECT_STREQ(text, "NOTDEFINED");
    SdaiInstance readId = 0;
    EXPECT_TRUE(sdaiGetAttrBN(holder, "APoint", sdaiINSTANCE, &readId));
    EXPECT_EQ(readId, point);
    EXPECT_EQ(show(holder, "APoint"), "#" + std::to_string(point));
}

TEST_F(Attributes, ReferOnlyToExistingInstancesOfTheRightTypeInTheSameModel) {
    const SdaiInstance vertex = sdaiCreateInstanceBN(model, "Vertex");
    const SdaiInstance elsewhere = sdaiCreateInstanceBN(makeModel("other", "Trial"), "Point");
    // This has to be the last instance created, because the table uses deleted + 1 as an id that
    // nobody has been given.
    const SdaiInstance deleted = sdaiCreateInstanceBN(model, "Point");
    edmiDeleteInstanceAndReferences(deleted);
    struct Case {
        const char* name;
        SdaiInstance target;
        int code;
    };
    const Case cases[] = {
        {"the entity", point, sdaiOK},
        {"a subtype", vertex, sdaiOK},
        {"another one", holder, kWrongKind},
        {"another model", elsewhere, kWrongKind},
        {"deleted", deleted, sdaiNoSuchInstance},
        {"none", 0, sdaiNoSuchInstance},
        {"never made", deleted + 1, sdaiNoSuchInstance},
    };
    // The three attributes take a Point directly, through the nested select Anything and through
    // Trim, and must all apply the same checks.
    for (const char* attribute : {"APoint", "ASelect", "ATrim"}) {
        for (const Case& c : cases) {
            SCOPED_TRACE(std::string(attribute) + ", " + c.name);
            sdaiPutAttrBN(holder, attribute, sdaiINSTANCE, &c.target);
            EXPECT_EQ(sdaiErrorQuery(), c.code);
            // After a refusal the attribute must still refer to vertex, the last target accepted.
            // This holds only while the accepted cases come first and vertex is the second of
            // them; it also relies on sdaiOK being 0.
            EXPECT_EQ(show(holder, attribute), "#" + std::to_string(c.code ? vertex : c.target));
        }
    }
}

TEST_F(Attributes, ReportWhyAccessFails) {
    const SdaiInstance derived = sdaiCreateInstanceBN(model, "DerivedHolder");
    const double real = 1;
    // clang-format off
    struct Case { const char* name; SdaiInstance instance; const char* attribute; int readError; int writeError; };
    // The owner is checked before the attribute. The "unset" case must come before anything writes
    // AReal of holder, since its own write succeeds and leaves 1 there. A derived attribute reads
    // as unset but refuses writing.
    const Case cases[] = {
        {"unset",            holder,      "AReal",  sdaiValueUnset,      sdaiOK},
        {"unknown name",     holder,      "Colour", sdaiNoSuchAttribute, sdaiNoSuchAttribute},
        {"no name",          holder,      nullptr,  sdaiNoSuchAttribute, sdaiNoSuchAttribute},
        {"no instance",      0,           "AReal",  kNoSuchOwner,        kNoSuchOwner},
        {"unknown instance", derived + 1, "AReal",  kNoSuchOwner,        kNoSuchOwner},
        {"derived",          derived,     "AReal",  sdaiValueUnset,      kReadOnly},
        {"unknown entry",    0xFFFFFFFF,  "Name",   kNoSuchOwner,        kNoSuchOwner},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The 9 is a marker: a read that fails must leave the caller's buffer untouched.
        double readReal = 9;
        EXPECT_FALSE(sdaiGetAttrBN(c.instance, c.attribute, sdaiREAL, &readReal));
        EXPECT_EQ(sdaiErrorQuery(), c.readError);
        EXPECT_EQ(readReal, 9);
        sdaiPutAttrBN(c.instance, c.attribute, sdaiREAL, &real);
        EXPECT_EQ(sdaiErrorQuery(), c.writeError);
    }
    // The first round removes the 1 that the loop above stored, the second unsets an attribute
    // that is already unset, which is no error.
    for (int i = 0; i != 2; ++i) {
        sdaiUnsetAttrBN(holder, "AReal");
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
        EXPECT_EQ(show(holder, "AReal"), "[26]");
    }
    // The value pointer is null each time, so the call has to return kWrongKind without reading
    // through it.
    for (int kind : {1, 4, 10, 7, -1, 99}) {
        sdaiPutAttrBN(holder, "AReal", kind, nullptr);
        EXPECT_EQ(sdaiErrorQuery(), kWrongKind);
    }
}

TEST_F(Attributes, ObeyTheAccessModeOfTheModel) {
    const double real = 1;
    double readReal = 0;
    // The value must be stored while writing is still allowed, because the read further down would
    // fail on an unset attribute.
    sdaiPutAttrBN(point, "X", sdaiREAL, &real);
    // Opened with mode 0, the model refuses both changed values and new instances but can still be
    // read. Once it is closed, reading fails as well, with kNotOpen.
    sdaiOpenModel(model, 0);
    sdaiPutAttrBN(point, "X", sdaiREAL, &real);
    EXPECT_EQ(sdaiErrorQuery(), kReadOnly);
    EXPECT_EQ(sdaiCreateInstanceBN(model, "Point"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kReadOnly);
    EXPECT_TRUE(sdaiGetAttrBN(point, "X", sdaiREAL, &readReal));
    sdaiCloseModel(model);
    EXPECT_FALSE(sdaiGetAttrBN(point, "X", sdaiREAL, &readReal));
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);
}

}    // namespace
}    // namespace sdai
