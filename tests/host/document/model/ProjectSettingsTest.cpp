/*
 * Checks the settings that a document keeps besides its model: materials, categories with their
 * line styles, project information, phases, units, pens and the active view. Records are added and
 * changed through tables obtained for writing, and they are found again by name or id. Several
 * tests change something in a transaction that is not committed and then expect both the data and
 * the lookups to be as before. The phase test instead goes through a table of cases on a fixed
 * sequence of three phases.
 */
#include <gmock/gmock.h>

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Phases.h"
#include "host/document/model/ProjectInfo.h"
#include "host/document/model/StyleSettings.h"
#include "tests/host/document/model/Plates.h"

TEST(StyleTable, FindsRecordsByNameAfterRenamingAndUndoing) {
    ADocument document;
    MaterialTableInterface& materials = *document.getStyleSettingsForWrite()->getMaterialTableForWrite();
    const ElementId brick = materials.add({.name = "Brick", .color = packColor(180, 90, 60)});
    EXPECT_EQ(materials.findByName("Brick"), brick);
    // Red is in the lowest byte: 180, 90 and 60 are 0xB4, 0x5A and 0x3C, which are read from right
    // to left in the number.
    EXPECT_EQ(materials.get(brick)->color, 0x3C5AB4u);
    {
        // The lookup by name must follow the renaming at once and return to the old name when the
        // block ends. "Glass" has to vanish from it, too.
        Transaction transaction(document);
        EXPECT_EQ(materials.set(brick, {.name = "Clay"}), 0);
        EXPECT_EQ(materials.findByName("Brick"), ElementId());
        EXPECT_EQ(materials.findByName("Clay"), brick);
        materials.add({.name = "Glass"});
    }
    EXPECT_EQ(materials.findByName("Brick"), brick);
    EXPECT_EQ(materials.findByName("Clay"), ElementId());
    EXPECT_EQ(materials.findByName("Glass"), ElementId());
    EXPECT_NE(materials.set(ElementId(4711), {}), 0);
    // An id is known only to the table that gave it out, so the table of line patterns has no
    // record for a material.
    EXPECT_EQ(document.getStyleSettings()->getLinePatternTable()->get(brick), nullptr);
}

TEST(CategoryTable, FindsBuiltInCategoriesAndAddedSubcategories) {
    ADocument document;
    CategoryTableInterface& categories = *document.getStyleSettingsForWrite()->getCategoryTableForWrite();
    EXPECT_EQ(categories.getName(OST_Walls), "Walls");
    EXPECT_EQ(categories.findCategory("Walls"), OST_Walls);

    // A parent makes the record a subcategory, and its name is looked up within that parent only.
    // That is why "Plaster" isn't found under the floors.
    const ElementId plaster = categories.addCategory({.name = "Plaster", .parentId = OST_Walls});
    EXPECT_FALSE(categories.getCategory(plaster)->isCategory());
    EXPECT_EQ(categories.findSubcategory(OST_Walls, "Plaster"), plaster);
    EXPECT_EQ(categories.findSubcategory(OST_Floors, "Plaster"), ElementId());
    // An unknown parent adds nothing and gives an invalid id.
    EXPECT_EQ(categories.addCategory({.name = "Lost", .parentId = ElementId(4711)}), ElementId());

    const GStyle red{.pen = 3, .color = packColor(255, 0, 0)};
    // A new subcategory has no style of its own until one is set.
    EXPECT_EQ(categories.getGStyleId(plaster), ElementId());
    const ElementId style = categories.setGStyle(plaster, GStyleKind::Projection, red);
    // Setting a style again for the same kind keeps its id, so references to it stay valid. The
    // style for cuts is separate and still missing.
    EXPECT_EQ(categories.setGStyle(plaster, GStyleKind::Projection, red), style);
    EXPECT_EQ(categories.getGStyleId(plaster, GStyleKind::Cut), ElementId());
    EXPECT_EQ(categories.getGStyle(style)->get(), red);
    EXPECT_EQ(categories.getGStyle(style)->getOwnerCategoryId(), plaster);

    // The styles of a category go with it, and so does its entry in the lookup by name.
    document.deleteElementAndChildren(plaster);
    EXPECT_EQ(categories.getGStyle(style), nullptr);
    EXPECT_EQ(categories.findSubcategory(OST_Walls, "Plaster"), ElementId());
}

// A new document already has its project information and phases without any setup.
TEST(Project, StartsWithPhasesAndInformation) {
    ADocument document;
    ASSERT_TRUE(ProjectInfo::getProjectInfo(document));
    EXPECT_EQ(ProjectInfo::getProjectInfo(document)->setParameterValue(IFC_PROJECT_GUID, StringParameterValue("x")), 0);
    const auto* info =
        dynamic_cast<AllProjectPhasesInfo*>(AppInfo::getAppInfoFW(document, AllProjectPhasesInfo::kInfoType));
    ASSERT_TRUE(info);
    const auto* phases = document.getElementAs<AllProjectPhases>(info->phasesId);
    ASSERT_TRUE(phases);
    // An element gets the last phase as the one it was created in when it is added, without being
    // told.
    EXPECT_EQ(document.add(std::make_unique<Plate>(1)).getCreatedPhaseId(), phases->getLastPhaseId());
    EXPECT_NE(ADocument().getHistory().detachGUID(), document.getHistory().detachGUID());
}

TEST(Phases, DetermineTheStatusOfAnElement) {
    ADocument document;
    AllProjectPhases& phases = document.add(std::make_unique<AllProjectPhases>());
    const ElementId phase1(101), phase2(102), phase3(103), none;
    // The order in this list is the order in time; the numbers of the ids don't express it.
    phases.setPhases({phase1, phase2, phase3});
    using Status = ElementOnPhaseStatus;
    // clang-format off
    struct Case { const char* name; ElementId created, demolished; Status inPhase1, inPhase2, inPhase3; };
    // The phase of creation gives New, later ones Existing and earlier ones Future. The phase of
    // demolition gives Demolished and later ones Past. If both fall into the same phase, the
    // element is Temporary there instead of New or Demolished.
    const Case cases[] = {
        {"built first",      phase1, none,   Status::New,    Status::Existing,   Status::Existing},
        {"built last",       phase3, none,   Status::Future, Status::Future,     Status::New},
        {"demolished later", phase1, phase2, Status::New,    Status::Demolished, Status::Past},
        {"temporary",        phase2, phase2, Status::Future, Status::Temporary,  Status::Past},
        {"without a phase",  none,   none,   Status::None,   Status::None,       Status::None},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(phases.getElementOnPhaseStatus(c.created, c.demolished, phase1), c.inPhase1);
        EXPECT_EQ(phases.getElementOnPhaseStatus(c.created, c.demolished, phase2), c.inPhase2);
        EXPECT_EQ(phases.getElementOnPhaseStatus(c.created, c.demolished, phase3), c.inPhase3);
    }
}

TEST(Transaction, UndoesUnitsPensAndTheActiveView) {
    ADocument document;
    // Reads one value of each kind, so that the states before and after can be compared as a
    // whole.
    const auto getSettings = [&] {
        return std::tuple(document.getAUnits().getFormatOptions(UnitType::Length).unit,
                          document.getStyleSettings()->getPenWidthTable()->getDraftPen(3),
                          document.getActiveDBViewId());
    };
    const auto before = getSettings();
    {
        const Transaction outer(document);
        // The inner transaction is committed but the outer one is not, so the end of the block
        // must undo changes that were already committed once.
        Transaction inner(document);
        // This is a copy; the document changes only with setAUnits().
        AUnits units = document.getAUnits();
        units.setFormatOptions(UnitType::Length, FormatOptions(DisplayUnitType::Millimetre));
        document.setAUnits(units);
        document.getStyleSettingsForWrite()->getPenWidthTableForWrite()->setDraftPen(3, 0.5);
        document.gotoDBView(ElementId(17));
        inner.commit();
        EXPECT_EQ(getSettings(), std::tuple(DisplayUnitType::Millimetre, 0.5, ElementId(17)));
    }
    EXPECT_EQ(getSettings(), before);
}
