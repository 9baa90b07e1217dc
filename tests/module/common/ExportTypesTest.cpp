/*
 * Checks how an element gets its export type and predefined type. Class names are first turned
 * into types on their own, then the list of types is compared with the classes of the schema and
 * with the groups of building services. The fixture adds an export table and places family
 * instances, with which the remaining tests check the order of the sources: parameters, table,
 * category and structural use. Types are compared by number in places, so changing their order in
 * the enumeration affects several tests.
 */
#include "module/common/ExportTypes.h"

#include <set>

#include "IFCEntityType.h"
#include "host/base/DiagnosticListener.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/components/FamilyInstance.h"
#include "tests/module/common/ParameterDocument.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using enum IFCExportType;

TEST(ExportTypes, AreFoundByClassName) {
    // clang-format off
    struct Case { const char* name; int number; bool hasWarning; };
    // Several names can lead to one type, as IfcSlab and IfcFloor do. The name of a class of types
    // is accepted for doors and pumps, but not for walls and slabs. An unknown name gives 0, with
    // a warning only if it starts with "Ifc" in upper or lower case.
    const Case cases[] = {
        {"IfcAnnotation",       1,  false},
        {"ifcwall",             21, false},
        {"IFCWALLSTANDARDCASE", 21, false},
        {"IfcSlab",             17, false},
        {"IfcFloor",            17, false},
        {"IfcDoorType",         8,  false},
        {"IfcPumpType",         76, false},
        {"IfcWasteTerminal",    95, false},
        {"IfcWallType",         0,  true},
        {"IfcSlabType",         0,  true},
        {"IfcDoorTypeType",     0,  true},
        {"IFC",                 0,  true},
        {"Wall",                0,  false},
        {"",                    0,  false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        DiagnosticRecorder recorder;
        EXPECT_EQ(static_cast<int>(getExportTypeFromClassName(c.name)), c.number);
        // The flag converts to 0 or 1, so a case with a warning must give exactly one.
        EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), c.hasWarning);
    }
}

// For many building services, IFC2x2 and IFC2x3 only have a class of types: there is an IfcPumpType, but no IfcPump.
TEST(ExportTypes, AreClassesOfTheSchema) {
    std::set<AString, AStringLessNoCase> classes;
    // Relies on UNKNOWN being the last enumerator and on the numbers before it having no gaps.
    for (int type = 0; type < static_cast<int>(IFCEntityType::UNKNOWN); ++type)
        classes.insert(getIFCEntityName(static_cast<IFCEntityType>(type)));
    // The list takes one macro for each of its two kinds of entries. NAME is passed for both, so
    // the two kinds end up in one array of strings.
    for (const AString name : {
#define NAME(name) "Ifc" #name,
             IFC_EXPORT_TYPES(NAME, NAME)
#undef NAME
         }) {
        EXPECT_TRUE(classes.contains(name) || classes.contains(name + "Type")) << name;
    }
}

TEST(ExportTypes, GroupBuildingServicesAndFurniture) {
    // clang-format off
    struct Case { bool (*isInGroup)(IFCExportType); int first, last; };
    // Both ends belong to the group. From 31 to 95 the groups follow each other without gap or
    // overlap, so a type inserted there shifts the bounds of those behind it.
    const Case cases[] = {
        {isFurnitureType,                  26, 27},
        {isGenericDistributionFlowType,    31, 39},
        {isDistributionControlElementType, 40, 44},
        {isEnergyConversionDeviceType,     45, 62},
        {isFlowControllerType,             63, 69},
        {isFlowFittingType,                70, 73},
        {isFlowMovingDeviceType,           74, 76},
        {isFlowSegmentType,                77, 80},
        {isFlowStorageDeviceType,          81, 82},
        {isFlowTreatmentDeviceType,        83, 84},
        {isFlowTerminalType,               85, 95},
    };
    // clang-format on
    for (const Case& c : cases) {
        // Runs over the types outside the group as well, so a group that takes in too much fails
        // too.
        for (int type = 0; type <= 95; ++type)
            EXPECT_EQ(c.isInGroup(static_cast<IFCExportType>(type)), type >= c.first && type <= c.last) << type;
    }
}

class ExportTypesOfElements : public ::testing::Test, protected ParameterDocument {
protected:
    // The exporter keeps a pointer to the member `table`, so tests can change the table in place
    // later.
    ExportTypesOfElements() { exporter.layerTable = &table; }

    // Makes a new family and symbol on each call, so parameters and structural types of one case
    // don't reach the next. The document owns the instance.
    FamilyInstance& place(ElementId category) {
        Family& family = document.add(std::make_unique<Family>("Component", category));
        return FamilyInstance::create(document, family.createSymbol(), Trf());
    }

    ExportLayerTable table;
    Exporter exporter;
};

TEST_F(ExportTypesOfElements, ComeFromParametersThenTheTableThenTheCategory) {
    struct Case {
        const char *exportAs, *exportType;     // parameters of the element
        const char *tableClass, *tableType;    // null if the table has no row
        ElementId category;
        StructuralType structure;
        IFCExportType type;
        const char* predefinedType;
    };
    constexpr auto kNone = StructuralType::None, kBeam = StructuralType::Beam, kFooting = StructuralType::Footing;
    // A valid IFCExportAs settles the class, even as a proxy; an invalid one is dropped together
    // with its IFCExportType (fourth case). An unknown class in the table is dropped with its type
    // as well, and the category decides. A proxy from the table is not final: a footing on a door
    // becomes IfcFooting but keeps "COMPLEX". The structural type comes last, so a footing in the
    // column category stays IfcColumn.
    const Case cases[] = {
        {"IfcLamp", "", "IfcPump", "CIRCULATOR", OST_Doors, kNone, IfcLamp, ""},
        {"IfcLamp", "LED", "IfcPump", "CIRCULATOR", OST_Doors, kNone, IfcLamp, "LED"},
        {"IfcBuildingElementProxy", "", "IfcPump", "", OST_Doors, kBeam, IfcBuildingElementProxy, ""},
        {"a lamp", "LED", "IfcPump", "CIRCULATOR", OST_Doors, kNone, IfcPump, "CIRCULATOR"},
        {"", "", "IfcPump", "", OST_Doors, kFooting, IfcPump, ""},
        {"", "", "Nothing", "CIRCULATOR", OST_Floors, kNone, IfcSlab, "FLOOR"},
        {"", "", "DEFAULT", "CIRCULATOR", OST_Floors, kNone, IfcSlab, "FLOOR"},
        {"", "", nullptr, nullptr, OST_Floors, kNone, IfcSlab, "FLOOR"},
        {"", "", nullptr, nullptr, OST_GenericModel, kNone, None, ""},
        {"", "", nullptr, nullptr, OST_GenericModel, kBeam, IfcBeam, ""},
        {"", "", nullptr, nullptr, OST_Mass, kNone, IfcBuildingElementProxy, ""},
        {"", "", "IfcBuildingElementProxy", "COMPLEX", OST_Doors, kFooting, IfcFooting, "COMPLEX"},
        {"", "", "IfcBuildingElementProxy", "", OST_Columns, kFooting, IfcColumn, ""},
        {"", "", "Default", "", OST_Columns, kNone, IfcColumn, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        // Empties the table but keeps its address, to which the exporter points.
        table = {};
        // The row is filed under the name of the built-in category, the one by which the lookup
        // finds it. A null class leaves the table empty.
        if (c.tableClass) table.set(findBuiltInCategory(c.category)->name, "", -1, {c.tableClass, c.tableType});
        FamilyInstance& instance = place(c.category);
        instance.setStructType(c.structure);
        addParameter(instance, "IFCExportAs", c.exportAs);
        addParameter(instance, "IFCExportType", c.exportType);
        const IFCExportClass found = getExportTypeForElement(exporter, instance, instance.getComputedSymbol());
        EXPECT_EQ(found.type, c.type);
        EXPECT_EQ(found.predefinedType, c.predefinedType);
    }
}

TEST_F(ExportTypesOfElements, IgnoreParametersWithoutASymbol) {
    FamilyInstance& door = place(OST_Doors);
    addParameter(door, "IFCExportAs", "IfcLamp");
    // Without a symbol IFCExportAs is not read, so the category makes it a door.
    EXPECT_EQ(getExportTypeForElement(exporter, door, nullptr).type, IfcDoor);
    // The class name passed in decides here, not the category of the element, which is still a
    // door.
    EXPECT_EQ(getExportTypeForMeasuring(exporter, door, "IfcRampFlight"), IfcRamp) << "flights are measured across";
}

TEST_F(ExportTypesOfElements, ExportPanelsAndMullionsOnlyWithTheirCurtainWall) {
    EXPECT_FALSE(getExportTypeFromCategoryId(OST_CurtainWallPanels).isExportedAlone);
    EXPECT_FALSE(getExportTypeFromCategoryId(OST_CurtainWallMullions).isExportedAlone);
    EXPECT_TRUE(getExportTypeFromCategoryId(OST_Floors).isExportedAlone);
    EXPECT_TRUE(getExportTypeFromCategoryId(kNoElement).isExportedAlone);
}

// Uses the default export table.
TEST_F(ExportTypesOfElements, AreKnownForAllBuiltInCategories) {
    exporter.layerTable = &getExportLayerTableForWrite();
    DiagnosticRecorder recorder;
// Expands to one call for each built-in category and swallows the other columns of the list. The
// results are dropped, since only the warnings count.
#define X(category, ...) getExportTypeForElement(exporter, place(category), nullptr);
    BUILT_IN_CATEGORIES(X)
#undef X
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

}    // namespace
