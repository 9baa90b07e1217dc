/*
 * Checks what follows from an element's category: its row in the export table, its material and
 * colour, and, in the last test, whether the element counts as external. The fixture adds one
 * subcategory below the roofs to the document's category table. The first two tests assign
 * categories to the inherited `thing` and compare the results with tables of cases. The last test
 * builds walls, a door and a roof and changes types, hosts and parameters step by step, so its
 * checks depend on the order of the lines.
 */
#include "module/common/ElementCategories.h"

#include "host/base/DiagnosticListener.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/HostObjAttr.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "tests/module/common/ParameterDocument.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class ElementCategories : public ::testing::Test, protected ParameterDocument {
protected:
    CategoryTableInterface& categories = *document.getStyleSettingsForWrite()->getCategoryTableForWrite();
    // Must stay below `categories`, because members are initialised in the order of their
    // declaration.
    const ElementId gutters = categories.addCategory({.name = "Gutters", .parentId = OST_Roofs});
};

// --- the export table ----------------------------------------------------------------------------------------

TEST_F(ElementCategories, AreLookedUpInTheExportTable) {
    constexpr const char* kReverted = "IFC: Reverted to main category; add to default table: Roofs:Gutters";
    // clang-format off
    struct Case { bool hasGuttersRow, hasRoofsRow; ElementId category; const char *className, *typeName, *warning; };
    // A subcategory without a row borrows that of its main category, with a warning (second case).
    // The reverse doesn't hold: roofs find nothing if only the gutters have a row (fifth case).
    const Case cases[] = {
        {true,  true,  gutters,    "IfcPipeSegment", "GUTTER",    ""},
        {false, true,  gutters,    "IfcRoof",        "SHED_ROOF", kReverted},
        {false, false, gutters,    "",               "",          ""},
        {true,  true,  OST_Roofs,  "IfcRoof",        "SHED_ROOF", ""},
        {true,  false, OST_Roofs,  "",               "",          ""},
        {true,  true,  kNoElement, "",               "",          ""},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        ExportLayerTable table;
        // The row is in lower case while the category is called "Gutters", so the first case also
        // needs a lookup that ignores case.
        if (c.hasGuttersRow) table.set("roofs", "gutters", -1, {"IfcPipeSegment", "GUTTER"});
        if (c.hasRoofsRow) table.set("Roofs", "", -1, {"IfcRoof", "SHED_ROOF"});
        Exporter exporter;
        exporter.layerTable = &table;
        thing.setCategoryId(c.category);

        DiagnosticRecorder recorder;
        const CategoryNames names = getCategoryAndSubCategoryNames(document, c.category);
        const auto row = getIFCClassAndTypeFromExportTable(exporter, names, &thing, IfNotInTable::Quiet);
        EXPECT_EQ(row.value_or(IFCClassAndType()).className, c.className);
        // The quiet lookup must leave no diagnostic, so a warning found below can only come from
        // getIFCTypeFromExportTable.
        EXPECT_THAT(recorder.all(), IsEmpty());
        EXPECT_EQ(getIFCTypeFromExportTable(exporter, thing), c.typeName);
        EXPECT_EQ(recorder.all().empty() ? "" : recorder.all().front().text, c.warning);
    }
}

// --- materials and colours -----------------------------------------------------------------------------------

TEST_F(ElementCategories, HaveTheColourOfTheirMaterialOrTheirLines) {
    constexpr PackedColor kRed = packColor(255, 0, 0), kBlue = packColor(0, 0, 255), kGrey = packColor(127, 127, 127);
    const ElementId zinc =
        document.getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = "Zinc", .color = kBlue});
    // An id without a material behind it. The category still reports it as its material, but the
    // colour falls back to that of the lines.
    const ElementId deleted{1'000'000};
    // clang-format off
    struct Case { GStyle roofStyle, gutterStyle; ElementId material; PackedColor color; };
    // A material is inherited from the main category, but a line colour is not: red roofs leave
    // the gutters grey, while zinc roofs turn them blue even though their own lines are red.
    const Case cases[] = {
        {{.color = kRed},      {},                                     {},      kGrey},
        {{},                   {.color = kRed},                        {},      kRed},
        {{},                   {.color = kRed, .materialId = zinc},    zinc,    kBlue},
        {{.materialId = zinc}, {.color = kRed},                        zinc,    kBlue},
        {{},                   {.color = kRed, .materialId = deleted}, deleted, kRed},
    };
    // clang-format on
    thing.setCategoryId(gutters);
    EXPECT_EQ(getElementCategoryColor(thing)->color, kGrey) << "without any style";
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        // Both styles are set in each round, an empty one too, so that nothing is left over from
        // the case before.
        categories.setGStyle(OST_Roofs, GStyleKind::Projection, c.roofStyle);
        categories.setGStyle(gutters, GStyleKind::Projection, c.gutterStyle);
        EXPECT_EQ(getCategoryMaterialId(thing), c.material);
        EXPECT_EQ(getElementCategoryColor(thing)->color, c.color);
        EXPECT_EQ(getElementCategoryColor(thing)->category, "Gutters");
    }
    // Without a category there is no colour at all, not even the default grey.
    thing.setCategoryId(kNoElement);
    EXPECT_FALSE(getElementCategoryColor(thing));
}

// --- inside and outside --------------------------------------------------------------------------------------

using ExternalElements = ElementCategories;

TEST_F(ExternalElements, AreRecognisedByParameterTypeOrHost) {
    const Element& level = document.add(std::make_unique<Level>("Ground floor", 0));
    // Each call adds a wall type of its own, so the function of one wall can't affect the other.
    const auto buildWall = [&](WallFunction function) -> VWall& {
        const Element& wallType = document.add(std::make_unique<BasicWallType>(1, function));
        return *makeNewWall(document, std::make_unique<GLine>(XYZ(), XYZ(10, 0, 0)), wallType.getId(), level.getId(),
                            8);
    };
    const auto isOutside = [&](const Element& element) {
        return isExternal(&element, document.getElementAs<ElementType>(element.getTypeId()));
    };
    VWall &facade = buildWall(WallFunction::Exterior), &partition = buildWall(WallFunction::Interior);
    EXPECT_TRUE(isOutside(facade));
    EXPECT_FALSE(isOutside(partition));
    // The facade is external only through its type, so the answer is false if the caller passes
    // none.
    EXPECT_FALSE(isExternal(&facade, nullptr));
    EXPECT_FALSE(isExternal(nullptr, &type));

    FamilySymbol& doorSymbol = document.add(std::make_unique<Family>("Door", OST_Doors)).createSymbol();
    FamilyInstance& door = FamilyInstance::create(document, doorSymbol, Trf(), level.getId());
    EXPECT_FALSE(isOutside(door)) << "the door has no host";
    EXPECT_EQ(door.setHostId(facade.getId()), 0);
    EXPECT_TRUE(isOutside(door));
    EXPECT_EQ(door.setHostId(partition.getId()), 0);
    EXPECT_FALSE(isOutside(door));
    // The door's own parameter wins over its host: it is still in the interior partition, but the
    // value 1 makes it external.
    addParameter(door, "Is External", ParameterValue(1));
    EXPECT_TRUE(isOutside(door));
    // A parameter also wins over the type, here in the other direction: 0 makes a wall of an
    // exterior type internal.
    addParameter(facade, "IsExternal", ParameterValue(0));
    EXPECT_FALSE(isOutside(facade));

    const Element& roofType = document.add(std::make_unique<RoofAttributes>(1));
    const CurveLoop outline[] = {CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}})};
    // The roof is expected to be external although the test gives it neither a parameter nor a
    // host.
    EXPECT_TRUE(isOutside(document.add(std::make_unique<Roof>(
        roofType.getId(), createSketchForCurveLoops(document, outline)->getId(), level.getId()))));
}

}    // namespace
