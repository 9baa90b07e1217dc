#include "module/common/HostParameterNames.h"

#include <unordered_map>

// clang-format off
constexpr HostParameterName kNames[] = {
    {"Pset_SpaceThermalSimulationProperties:SpaceThermalSimulationType",   "Space Thermal Simulation Type"},
    {"Pset_SpaceThermalSimulationProperties:SpaceConditioningRequirement", "Space Conditioning Requirement"},
    {"Pset_SpaceThermalSimulationProperties:SpaceOccupantDensity",         "Space Occupant Density"},
    {"Pset_SpaceThermalSimulationProperties:SpaceOccupantHeatRate",        "Space Occupant Heat Rate"},
    {"Pset_SpaceThermalSimulationProperties:SpaceOccupantLoad",            "Space Occupant Load"},
    {"Pset_SpaceThermalSimulationProperties:SpaceEquipmentLoad",           "Space Equipment Load"},
    {"Pset_SpaceThermalSimulationProperties:SpaceLightingLoad",            "Space Lighting Load"},
    {"Pset_SpaceThermalDesign:HeatingDryBulb",                             "Inside Dry Bulb Temperature - Heating", UnitType::Temperature},
    {"Pset_SpaceThermalDesign:HeatingRelativeHumidity",                    "Inside Relative Humidity - Heating"},
    {"Pset_SpaceThermalDesign:CoolingDryBulb",                             "Inside Dry Bulb Temperature - Cooling", UnitType::Temperature},
    {"Pset_SpaceThermalDesign:CoolingRelativeHumidity",                    "Inside Relative Humidity - Cooling"},
    {"Pset_SpaceThermalDesign:ReturnAirPlenum",                            "Inside Return Air Plenum"},
    {"Pset_SpaceVentilationCriteria:VentilationType",                      "Ventilation Type"},
    {"Pset_SpaceVentilationCriteria:OutsideAirPerPerson",                  "Outside Air Per Person"},
    {"Pset_BuildingEnergyTarget:BuildingEnergyTargetValue",                "Building Energy Target Value"},
    {"Pset_BuildingEnergyTarget:BuildingEnergyTargetUnits",                "Building Energy Target Units"},
};
// clang-format on

const HostParameterName* findHostParameterName(const AString& property) {
    static const auto kByProperty = [] {
        std::unordered_map<AString, const HostParameterName*> rows;
        for (const HostParameterName& row : kNames) rows.emplace(row.property, &row);
        return rows;
    }();
    const auto found = kByProperty.find(property);
    return found == kByProperty.end() ? nullptr : found->second;
}
