/*
 * Tables that turn enumeration numbers into IFC literals are compared with the IFC2x3 schema, and
 * the functions that turn texts into such numbers are checked by examples. The comparison works in
 * both directions: a literal from a table must exist in the schema type of its row, and the number
 * of distinct literals found must equal the number that the schema lists. Numbers outside a table
 * give an empty text and a warning, whereas unknown texts give a default number that depends on
 * the function.
 */
#include "module/toolkit/LiteralTables.h"

#include <gtest/gtest.h>

#include "host/base/DiagnosticListener.h"
#include "sdai/schema/Schema.h"
#include "tests/SourceTree.h"

namespace {

// Each table has its own enumeration type as Choice. This type hides it behind a function that
// takes an int, so that tables of different types fit into one array.
struct TestedTable {
    // The function stored here keeps a reference to the table, not a copy, so the table has to
    // outlive this object. The constructor isn't explicit, which lets the rows below be written as
    // plain pairs in braces.
    template <class Choice>
    TestedTable(const char* type, const LiteralTable<Choice>& table)
        : type(type), size(table.size()),
          getLiteral([&table](int number) -> AString { return table(static_cast<Choice>(number)); }) {}

    const char* type;    // in the schema
    // The highest number to ask for, since the numbers start at 1. It may exceed the count of
    // literals by a choice that has none.
    int size;
    std::function<AString(int)> getLiteral;
};

// Some tables end with a choice that has no literal.
TEST(LiteralTables, MatchTheSchema) {
    // clang-format off
    const TestedTable tables[] = {
        {"IfcAddressTypeEnum",             getAddressTypeLiteral},
        {"IfcBooleanOperator",             getBooleanOperatorLiteral},
        {"IfcChangeActionEnum",            getChangeActionLiteral},
        {"IfcConnectionTypeEnum",          getConnectionTypeLiteral},
        {"IfcCoveringTypeEnum",            getCoveringTypeLiteral},
        {"IfcDoorPanelOperationEnum",      getDoorPanelOperationName},
        {"IfcDoorPanelPositionEnum",       getDoorPanelPositionName},
        {"IfcDoorStyleConstructionEnum",   getDoorStyleConstructionName},
        {"IfcDoorStyleOperationEnum",      getDoorStyleOperationLiteral},
        {"IfcElementCompositionEnum",      getElementCompositionLiteral},
        {"IfcFlowDirectionEnum",           getFlowDirectionLiteral},
        {"IfcFootingTypeEnum",             getFootingTypeLiteral},
        {"IfcGeometricProjectionEnum",     getTargetViewLiteral},
        {"IfcLayerSetDirectionEnum",       getLayerSetDirectionLiteral},
        {"IfcObjectTypeEnum",              getObjectTypeLiteral},
        {"IfcOccupantTypeEnum",            getOccupantTypeLiteral},
        {"IfcPhysicalOrVirtualEnum",       getPhysicalOrVirtualLiteral},
        {"IfcProfileTypeEnum",             getProfileTypeLiteral},
        {"IfcRampTypeEnum",                getRampTypeLiteral},
        {"IfcReflectanceMethodEnum",       getReflectanceMethodLiteral},
        {"IfcReinforcingBarRoleEnum",      getReinforcingBarRoleLiteral},
        {"IfcRoofTypeEnum",                getRoofTypeLiteral},
        {"IfcSIPrefix",                    getSIPrefixLiteral},
        {"IfcSIUnitName",                  getSIUnitNameLiteral},
        {"IfcSlabTypeEnum",                getSlabTypeLiteral},
        {"IfcStairTypeEnum",               getStairTypeLiteral},
        {"IfcStateEnum",                   getStateLiteral},
        {"IfcSurfaceSide",                 getSurfaceSideLiteral},
        {"IfcTextPath",                    getTextPathLiteral},
        {"IfcTransitionCode",              getTransitionCodeLiteral},
        {"IfcTrimmingPreference",          getTrimmingPreferenceLiteral},
        {"IfcUnitEnum",                    getUnitTypeLiteral},
        {"IfcWindowPanelOperationEnum",    getWindowPanelOperationName},
        {"IfcWindowPanelPositionEnum",     getWindowPanelPositionName},
        {"IfcWindowStyleConstructionEnum", getWindowStyleConstructionName},
        {"IfcWindowStyleOperationEnum",    getWindowStyleOperationLiteral},
    };
    // clang-format on
    sdai::SchemaDiagnostics diagnostics;
    const auto schema = sdai::loadSchema(inSourceTree("EDM/IFC2X3_TC1.exp"), diagnostics);
    // The loop dereferences the schema, so the test has to stop here if loading failed.
    ASSERT_TRUE(schema);
    for (const TestedTable& table : tables) {
        SCOPED_TRACE(table.type);
        const sdai::TypeIndex type = schema->findType(table.type);
        // A misspelt type name ends the test here. With kNone, the lookups and the index into
        // types() below would be meaningless.
        ASSERT_NE(type, sdai::kNone);
        // Holds positions in the schema's list of literals, not the numbers of the table. The two
        // orders may differ.
        std::set<int> found;
        for (int number = 1; number <= table.size; ++number) {
            const std::string literal = table.getLiteral(number).toUtf8();
            // A choice without a literal is skipped, so it neither fails the lookup nor counts as
            // found.
            if (literal.empty()) continue;
            EXPECT_GE(schema->findLiteral(type, literal), 0) << literal;
            found.insert(schema->findLiteral(type, literal));
        }
        // The set drops repetitions. If a type has 4 literals and its table of 4 numbers returns
        // one of them twice, one other is missing, and the set has 3 entries instead of 4.
        EXPECT_EQ(found.size(), schema->types()[type].literals.size()) << "each literal of the schema, once";
    }
}

// External exporters may pass any number.
TEST(LiteralTables, ReturnNothingForUnknownNumbers) {
    // The numbers lie on both sides of the valid range. 0 is among them because the first choice
    // is 1, so a value that was merely zero-initialised is unknown as well.
    for (const int number : {-1, 0, 4, 1 << 30}) {
        // A new recorder for each number, so that the count below means exactly one warning per
        // call.
        DiagnosticRecorder recorder;
        EXPECT_EQ(AString(getElementCompositionLiteral(static_cast<IFCElementComposition::Enum>(number))), AString());
        EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), 1u);
    }
    EXPECT_EQ(AString(getElementCompositionLiteral(IFCElementComposition::Partial)), AString("PARTIAL"));
}

// The parsers accept loose spellings and don't fail: a text that they don't recognise gives a
// default number. A change to these defaults changes what is exported for such texts.
TEST(LiteralTables, ConvertTextsToNumbers) {
    // clang-format off
    struct Case { int (*parse)(const AString&); const char* text; int number; };
    // Case, spaces and underscores don't matter, so "base slab" gives 4 and "flat roof" the same
    // as "FLAT_ROOF". A hyphen does matter: "High grade steel" gives 2, but "high-grade steel"
    // gives 8 like the unknown "bronze". For slabs and roofs, an empty text gives the same number
    // as an unknown one, 1 and 14. For door constructions they differ, 9 and 8.
    const Case cases[] = {
        {getIFCSlabType,                  "",                     1},
        {getIFCSlabType,                  "Roof",                 2},
        {getIFCSlabType,                  "base slab",            4},
        {getIFCSlabType,                  "USERDEFINED",          5},
        {getIFCSlabType,                  "ceiling",              1},

        {getIFCRoofType,                  "FLAT_ROOF",            1},
        {getIFCRoofType,                  "flat roof",            1},
        {getIFCRoofType,                  "Flat",                 1},
        {getIFCRoofType,                  "hipped gable",         5},
        {getIFCRoofType,                  "DOME",                 12},
        {getIFCRoofType,                  "RoofTypeEnum",         13},
        {getIFCRoofType,                  "RoofTypeEnumFreeForm", 13},
        {getIFCRoofType,                  "FREEFORM",             14},
        {getIFCRoofType,                  "",                     14},
        {getIFCRoofType,                  "roof",                 14},

        {getIFCDoorStyleConstructionType, "",                     9},
        {getIFCDoorStyleConstructionType, "bronze",               8},
        {getIFCDoorStyleConstructionType, "high-grade steel",     8},
        {getIFCDoorStyleConstructionType, "High grade steel",     2},
        {getIFCDoorStyleConstructionType, "Plastic",              7},
    };
    // clang-format on
    for (const Case& c : cases) EXPECT_EQ(c.parse(c.text), c.number) << c.text;
}

}    // namespace
