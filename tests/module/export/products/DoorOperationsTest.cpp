#include "host/document/model/Parameters.h"
#include "module/export/products/DoorOperations.h"

#include "host/document/model/Transaction.h"
#include "module/common/DebugSwitches.h"
#include "module/import/creation/families/ReferenceLevel.h"
#include "module/import/openings/DoorSymbols.h"
#include "tests/host/elements/components/ComponentHeaders.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using Operation = IFCDoorStyleOperation;

FamilySymbol& addDoorFamily(ADocument& document, const std::vector<std::unique_ptr<GCurve>>& plan) {
    Family& family = createEmptyFamilyOfCategoryInDocument(document, OST_Doors, "Door");
    const ElementId plane = findReferenceLevelSketchPlane(document, family.getId()).sketchPlane;
    for (const auto& curve : plan) {
        const Element& line = document.add(std::make_unique<CurveElem>(curve->copy(), plane));
        EXPECT_EQ(registerElementWithFamily(document, family.getId(), line.getId()), 0);
    }
    return *document.getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]);
}

AString getOperationText(const FamilySymbol& symbol) {
    for (const ElementId id : symbol.publicListParams()) {
        const auto text = symbol.getParameterValue(id);
        if (text && getParamDef(*symbol.getDocument(), id)->caption == "Operation") return text->asString();
    }
    return "none";
}

TEST(DoorOperations, AreReadFromSwingArcs) {
    const struct {
        const char* drawnOperation;
        Operation::Enum operation;
        const char* parameterText;
    } cases[] = {
        {"SINGLE_SWING_LEFT", Operation::SingleSwingLeft, "SingleSwingLeft"},
        {"SINGLE_SWING_RIGHT", Operation::SingleSwingRight, "SingleSwingRight"},
        {"DOUBLE_SWING_LEFT", Operation::DoubleSwingLeft, "DoubleSwingLeft"},
        {"DOUBLE_SWING_RIGHT", Operation::DoubleSwingRight, "DoubleSwingRight"},
        {"DOUBLE_DOOR_SINGLE_SWING", Operation::DoubleDoorSingleSwing, "DoubleDoorSingleSwing"},
        {"DOUBLE_DOOR_DOUBLE_SWING", Operation::DoubleDoorDoubleSwing, "DoubleDoorDoubleSwing"},
        {"REVOLVING", Operation::Revolving, "Revolving"},
        {"SLIDING_TO_LEFT", Operation::NotDefined, "none"},
    };
    DebugModes::DebugMode& calculationMode = *DebugModes::find("IFCCalculateDoorOperationTypes");
    calculationMode.set(true);
    ADocument document;
    const ExportSession session({}, &document);
    calculationMode.set(false);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.drawnOperation);
        const std::vector<DoorPanel> leaves(AString(c.drawnOperation).left(11) == "DOUBLE_DOOR" ? 2 : 1,
                                            {.depth = 0.1, .width = 0.5});
        const FamilySymbol& symbol = addDoorFamily(document, createDoorSymbolicLines(c.drawnOperation, leaves, 3, 0.5));
        EXPECT_EQ(findDoorOperation(session, symbol), c.operation);
        EXPECT_EQ(getOperationText(symbol), c.parameterText);
    }
}

std::vector<std::unique_ptr<GCurve>> arcs(std::initializer_list<GArc> all) {
    std::vector<std::unique_ptr<GCurve>> curves;
    for (const GArc& arc : all) curves.push_back(arc.copy());
    return curves;
}

TEST(DoorOperations, NeedPlausibleSwingArcs) {
    constexpr XYZ x(1, 0, 0), y(0, 1, 0), up(0, 0, 1);
    const XYZ slant(std::cos(kPi / 6), -std::sin(kPi / 6), 0);
    const auto toRadians = [](double degrees) { return degrees * kPi / 180; };
    const struct {
        const char* name;
        std::vector<std::unique_ptr<GCurve>> arcs;
        Operation::Enum operation;
    } cases[] = {
        {"from the wall", arcs({{{}, 3, x, y, 0, kPi / 2}}), Operation::SingleSwingLeft},
        {"just before the wall", arcs({{{}, 3, x, y, -1e-12, kPi / 2}}), Operation::SingleSwingLeft},
        {"on rotated axes", arcs({{{}, 3, slant, vecCross(up, slant), toRadians(30), toRadians(120)}}),
         Operation::SingleSwingLeft},
        {"clockwise", arcs({{{}, 3, -x, y, 0, kPi / 2}}), Operation::SingleSwingRight},
        {"half a turn", arcs({{{}, 3, x, y, 0, toRadians(180.05)}}), Operation::SingleSwingLeft},
        {"more than that", arcs({{{}, 3, x, y, 0, toRadians(180.2)}}), Operation::NotDefined},
        {"oblique", arcs({{{}, 3, x, y, kPi / 4, 3 * kPi / 4}}), Operation::NotDefined},
        {"upright", arcs({{{}, 3, x, up, 0, kPi / 2}}), Operation::NotDefined},
        {"on one hinge", arcs({{{}, 3, x, y, 0, kPi / 2}, {{}, 3, x, y, kPi / 2, kPi}}), Operation::NotDefined},
        {"three", arcs({{{}, 3, x, y, 0, 1}, {{}, 3, x, y, 1, 2}, {{}, 3, x, y, 2, 3}}), Operation::NotDefined},
    };
    ADocument document;
    for (const auto& c : cases)
        EXPECT_EQ(calculateDoorOperationFromSwingArcs(addDoorFamily(document, c.arcs)), c.operation) << c.name;
}

TEST(DoorOperations, KeepTheTextOfUsers) {
    DebugModes::DebugMode& calculationMode = *DebugModes::find("IFCCalculateDoorOperationTypes");
    calculationMode.set(true);
    ADocument document;
    const ExportSession session({}, &document);
    calculationMode.set(false);
    FamilySymbol& symbol = addDoorFamily(document, {});
    ASSERT_EQ(symbol.addParamAString(DOOR_OPERATION_TYPE, "Cat flap"), 0);
    EXPECT_EQ(findDoorOperation(session, symbol), Operation::NotDefined);
    EXPECT_EQ(getOperationText(symbol), "Cat flap");
}

}    // namespace
