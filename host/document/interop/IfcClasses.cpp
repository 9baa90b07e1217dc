// The table of categories and their IFC classes, for exports and imports.
#include <span>

#include "host/base/Resources.h"
#include "host/document/interop/ExportLayerTable.h"
#include "host/document/model/StyleSettings.h"

namespace {

enum Direction { Both, ExportOnly, ImportOnly };

struct Row {
    ElementId category;
    const char* ifcClass;    // "Default" stands for the category's built-in class
    const char* predefinedType;
    Direction direction;
};

// Some classes, such as IfcWall, are ExportOnly because the import has its own rules for their categories. The import
// also looks at an element's type: in IFC2x3, a pipe is an IfcFlowSegment, and only its IfcPipeSegmentType says what it
// is.
// clang-format off
constexpr Row kRows[] = {
    {OST_Assemblies,            "IfcBuildingElementProxy",        "",              ExportOnly},
    {OST_Ceilings,              "IfcCovering",                    "CEILING",       ExportOnly},
    {OST_Columns,               "IfcColumn",                      "",              ExportOnly},
    {OST_Cornices,              "Default",                        "",              ExportOnly},
    {OST_CurtainWallMullions,   "IfcMember",                      "MULLION",       ExportOnly},
    {OST_CurtainWallPanels,     "IfcPlate",                       "CURTAIN_PANEL", ExportOnly},
    {OST_Doors,                 "IfcDoor",                        "",              ExportOnly},
    {OST_Floors,                "IfcSlab",                        "FLOOR",         ExportOnly},
    {OST_GenericModel,          "IfcBuildingElementProxy",        "",              ExportOnly},
    {OST_ImportObjectStyles,    "IfcBuildingElementProxy",        "",              ExportOnly},
    {OST_Levels,                "IfcBuildingStorey",              "",              ExportOnly},
    {OST_Mass,                  "IfcBuildingElementProxy",        "",              ExportOnly},
    {OST_Railings,              "IfcRailing",                     "",              ExportOnly},
    {OST_Ramps,                 "IfcRamp",                        "",              ExportOnly},
    {OST_Roofs,                 "IfcRoof",                        "",              ExportOnly},
    {OST_Stairs,                "IfcStair",                       "",              ExportOnly},
    {OST_StairsRailing,         "IfcRailing",                     "",              ExportOnly},
    {OST_StructuralColumns,     "IfcColumn",                      "",              ExportOnly},
    {OST_StructuralFraming,     "IfcBeam",                        "",              ExportOnly},
    {OST_Walls,                 "IfcWall",                        "",              ExportOnly},
    {OST_Windows,               "IfcWindow",                      "",              ExportOnly},
    {OST_Areas,                 "IfcSpace",                       "",              ExportOnly},
    {OST_Rooms,                 "IfcSpace",                       "",              Both},
    {OST_Site,                  "IfcSite",                        "",              Both},
    {OST_StructuralFoundations, "IfcFooting",                     "",              Both},
    {OST_StructuralFoundations, "IfcPile",                        "",              ImportOnly},
    {OST_Reinforcement,         "IfcReinforcingBar",              "",              Both},
    {OST_Reinforcement,         "IfcReinforcingMesh",             "",              ImportOnly},
    {OST_TransportEquipment,    "IfcTransportElement",            "",              Both},

    {OST_DetailItems,           "IfcAnnotation",                  "",              ExportOnly},
    {OST_GenericAnnotation,     "IfcAnnotation",                  "",              ExportOnly},
    {OST_Lines,                 "IfcAnnotation",                  "",              ExportOnly},
    {OST_TextNotes,             "IfcAnnotation",                  "",              ExportOnly},

    {OST_Furniture,             "IfcFurniture",                   "",              Both},
    {OST_Furniture,             "IfcFurnishingElement",           "",              ImportOnly},
    {OST_FurnitureSystems,      "IfcSystemFurnitureElement",      "",              Both},

    {OST_Ducts,                 "IfcDuctSegment",                 "",              Both},
    {OST_DuctFittings,          "IfcDuctFitting",                 "",              Both},
    {OST_DuctAccessories,       "IfcDamper",                      "",              Both},
    {OST_DuctAccessories,       "IfcAirTerminalBox",              "",              ImportOnly},
    {OST_DuctAccessories,       "IfcDuctSilencer",                "",              ImportOnly},
    {OST_AirTerminals,          "IfcAirTerminal",                 "",              Both},
    {OST_Pipes,                 "IfcPipeSegment",                 "",              Both},
    {OST_PipeFittings,          "IfcPipeFitting",                 "",              Both},
    {OST_PipeAccessories,       "IfcValve",                       "",              Both},
    {OST_PipeAccessories,       "IfcFlowMeter",                   "",              ImportOnly},
    {OST_PipeAccessories,       "IfcFilter",                      "",              ImportOnly},
    {OST_Plumbing,              "IfcSanitaryTerminal",            "",              Both},
    {OST_Plumbing,              "IfcStackTerminal",               "",              ImportOnly},
    {OST_Plumbing,              "IfcWasteTerminal",               "",              ImportOnly},
    {OST_Sprinklers,            "IfcFireSuppressionTerminal",     "",              Both},
    {OST_MechanicalEquipment,   "IfcUnitaryEquipment",            "",              Both},
    {OST_MechanicalEquipment,   "IfcAirToAirHeatRecovery",        "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcBoiler",                      "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcChiller",                     "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcCoil",                        "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcCompressor",                  "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcCondenser",                   "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcCooledBeam",                  "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcCoolingTower",                "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcEnergyConversionDevice",      "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcEvaporativeCooler",           "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcEvaporator",                  "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcFan",                         "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcFlowMovingDevice",            "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcFlowStorageDevice",           "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcGasTerminal",                 "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcHeatExchanger",               "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcHumidifier",                  "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcPump",                        "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcSpaceHeater",                 "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcTank",                        "",              ImportOnly},
    {OST_MechanicalEquipment,   "IfcTubeBundle",                  "",              ImportOnly},

    {OST_CableTrays,            "IfcCableCarrierSegment",         "",              Both},
    {OST_CableTrays,            "IfcCableCarrierFitting",         "",              ImportOnly},
    {OST_Conduits,              "IfcCableSegment",                "",              Both},
    {OST_Lighting,              "IfcLightFixture",                "",              Both},
    {OST_Lighting,              "IfcLamp",                        "",              ImportOnly},
    {OST_FireAlarms,            "IfcAlarm",                       "",              Both},
    {OST_ElectricalFixtures,    "IfcOutlet",                      "",              Both},
    {OST_ElectricalFixtures,    "IfcElectricAppliance",           "",              ImportOnly},
    {OST_ElectricalFixtures,    "IfcElectricHeater",              "",              ImportOnly},
    {OST_ElectricalFixtures,    "IfcElectricTimeControl",         "",              ImportOnly},
    {OST_ElectricalFixtures,    "IfcJunctionBox",                 "",              ImportOnly},
    {OST_ElectricalFixtures,    "IfcSensor",                      "",              ImportOnly},
    {OST_ElectricalFixtures,    "IfcSwitchingDevice",             "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcElectricDistributionPoint",   "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcTransformer",                 "",              Both},
    {OST_ElectricalEquipment,   "IfcActuator",                    "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcController",                  "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcElectricFlowStorageDevice",   "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcElectricGenerator",           "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcElectricMotor",               "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcFlowInstrument",              "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcMotorConnection",             "",              ImportOnly},
    {OST_ElectricalEquipment,   "IfcProtectiveDevice",            "",              ImportOnly},
};
// clang-format on

AString nameOf(ElementId category) { return findBuiltInCategory(category)->name; }

ExportLayerTable makeExportTable() {
    ExportLayerTable table;
    for (const Row& row : kRows)
        if (row.direction != ImportOnly) table.set(nameOf(row.category), {}, -1, {row.ifcClass, row.predefinedType});
    table.set(nameOf(OST_GenericModel), AString::loadString(IDS_IFC_OPENING_ELEMENTS), -1, {"IfcOpeningElement", ""});
    return table;
}

ImportIFCCategoryTable makeImportTable() {
    ImportIFCCategoryTable table;
    for (const Row& row : kRows) {
        if (row.direction == ExportOnly) continue;
        for (const char* ending : {"", "Type"}) table.set(AString(row.ifcClass) + ending, nameOf(row.category), {});
    }
    return table;
}

}    // namespace

ExportLayerTable& getExportLayerTableForWrite() {
    static ExportLayerTable table = makeExportTable();
    return table;
}

ImportIFCCategoryTable& getImportIFCCategoryTableForWrite() {
    static ImportIFCCategoryTable table = makeImportTable();
    return table;
}
