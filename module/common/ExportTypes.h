// Chooses the IFC class and the predefined type with which an element is written.
//
//   const IFCExportClass door = getExportTypeForElement(exporter, instance, symbol);    // {IfcDoor, ""}
//
// The first that is given decides: the parameters "IFCExportAs" and "IFCExportType", which imports also set, the user's
// export table, or the element's category. If the table or category gives no class or only a proxy, the structural use
// decides.
#pragma once

#include "host/base/AString.h"
#include "host/base/ElementId.h"
#include "module/common/ElementCategories.h"

class Element;
class FamilySymbol;
struct Exporter;

// Most classes that elements can be written as. Their order is fixed, because exporters pass their numbers, and each
// group of building services is a range. getExportTypeFromClassName also finds those in T() by the name of their type
// class, such as "IfcDoorType".
// clang-format off
#define IFC_EXPORT_TYPES(N, T)                                                                                         \
    N(Annotation) N(Beam) N(BuildingElementProxy) N(BuildingStorey) T(Column) N(Covering) N(CurtainWall) T(Door)       \
    T(Footing) N(Member) N(OpeningElement) N(Plate) N(Railing) N(Ramp) N(Roof) N(Site) N(Slab) N(Space) N(Stair)       \
    T(TransportElement) N(Wall) T(ReinforcingBar) T(ReinforcingMesh) T(Window)                                         \
    T(FurnishingElement) T(Furniture) T(SystemFurnitureElement)                                                        \
    T(DistributionElement) T(DistributionControlElement) T(DistributionFlowElement)                                    \
    T(DistributionChamberElement) T(EnergyConversionDevice) T(FlowFitting) T(FlowMovingDevice) T(FlowSegment)          \
    T(FlowStorageDevice) T(FlowTerminal) T(FlowTreatmentDevice) T(FlowController)                                      \
    T(Actuator) T(Alarm) T(Controller) T(FlowInstrument) T(Sensor)                                                     \
    T(AirToAirHeatRecovery) T(Boiler) T(Chiller) T(Coil) T(Condenser) T(CooledBeam) T(CoolingTower)                    \
    T(ElectricGenerator) T(ElectricMotor) T(EvaporativeCooler) T(Evaporator) T(HeatExchanger) T(Humidifier)            \
    T(MotorConnection) T(SpaceHeater) T(Transformer) T(TubeBundle) T(UnitaryEquipment)                                 \
    T(AirTerminalBox) T(Damper) T(ElectricTimeControl) T(FlowMeter) T(ProtectiveDevice) T(SwitchingDevice) T(Valve)    \
    T(CableCarrierFitting) T(DuctFitting) T(JunctionBox) T(PipeFitting)                                                \
    T(Compressor) T(Fan) T(Pump)                                                                                       \
    T(CableCarrierSegment) T(CableSegment) T(DuctSegment) T(PipeSegment)                                               \
    T(ElectricFlowStorageDevice) T(Tank)                                                                               \
    T(DuctSilencer) T(Filter)                                                                                          \
    T(AirTerminal) T(ElectricAppliance) T(ElectricHeater) T(FireSuppressionTerminal) T(GasTerminal) T(Lamp)            \
    T(LightFixture) T(Outlet) T(SanitaryTerminal) T(StackTerminal) T(WasteTerminal)
// clang-format on

enum class IFCExportType : int {
    None,    // another class, such as IfcPile, or no class at all
#define ENUMERATOR(name) Ifc##name,
    IFC_EXPORT_TYPES(ENUMERATOR, ENUMERATOR)
#undef ENUMERATOR
};

#define IS_IN_GROUP(isInGroup, first, last) \
    constexpr bool isInGroup(IFCExportType type) { return type >= IFCExportType::first && type <= IFCExportType::last; }
// clang-format off
IS_IN_GROUP(isFurnitureType,                  IfcFurniture,                  IfcSystemFurnitureElement)
IS_IN_GROUP(isGenericDistributionFlowType,    IfcDistributionChamberElement, IfcFlowController)
IS_IN_GROUP(isDistributionControlElementType, IfcActuator,                   IfcSensor)
IS_IN_GROUP(isEnergyConversionDeviceType,     IfcAirToAirHeatRecovery,       IfcUnitaryEquipment)
IS_IN_GROUP(isFlowControllerType,             IfcAirTerminalBox,             IfcValve)
IS_IN_GROUP(isFlowFittingType,                IfcCableCarrierFitting,        IfcPipeFitting)
IS_IN_GROUP(isFlowMovingDeviceType,           IfcCompressor,                 IfcPump)
IS_IN_GROUP(isFlowSegmentType,                IfcCableCarrierSegment,        IfcPipeSegment)
IS_IN_GROUP(isFlowStorageDeviceType,          IfcElectricFlowStorageDevice,  IfcTank)
IS_IN_GROUP(isFlowTreatmentDeviceType,        IfcDuctSilencer,               IfcFilter)
IS_IN_GROUP(isFlowTerminalType,               IfcAirTerminal,                IfcWasteTerminal)
// clang-format on
#undef IS_IN_GROUP

// Returns the type for the name of an IFC class, ignoring case. Returns None for unknown names, and warns if they look
// like IFC classes.
IFCExportType getExportTypeFromClassName(const AString& className);

// Returns "IfcDoor", for example, and an empty text for None.
AString getClassNameOf(IFCExportType type);

// How elements of a main category are exported, unless the user decides otherwise.
struct CategoryExportType {
    ElementId category;
    IFCExportType type = IFCExportType::None;
    const char* predefinedType = "";
    bool isExportedAlone = true;    // panels and mullions are written with their curtain wall
};
CategoryExportType getExportTypeFromCategoryId(ElementId category);

struct IFCExportClass {
    IFCExportType type = IFCExportType::None;
    AString predefinedType;    // from the user's parameter, the export table or the category; often empty
};
// Returns the class that an element is written as. Without a symbol, the user's parameters are ignored.
IFCExportClass getExportTypeForElement(const Exporter& exporter, const Element& element, const FamilySymbol* symbol,
                                       IfNotInTable ifNotInTable = IfNotInTable::Warn);
// Returns the type that decides how the body is measured. `className` is the class that the element is written as, if
// known.
IFCExportType getExportTypeForMeasuring(const Exporter& exporter, const Element& element, const AString& className);
