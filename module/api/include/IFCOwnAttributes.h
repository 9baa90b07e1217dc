// Attributes that only some classes have, such as the diameter of a reinforcing bar. An import keeps their values in
// parameters ("IfcNominalDiameter"), and an export writes them. For predefined types, see IFCKinds.h.
#pragma once

#include "IFCEntityType.h"

struct IFCOwnAttribute {
    IFCEntityType type;
    const char* name;
    const char* valueType;
    bool isMandatory = false;
    const char* defaultValue = nullptr;    // what an export writes without a parameter, so an import doesn't keep it
};

// A test compares the table with the schema.
// clang-format off
inline constexpr IFCOwnAttribute kIFCOwnAttributes[] = {
    {IFCEntityType::IfcBuilding,                   "ElevationOfRefHeight",            "IfcLengthMeasure"},
    {IFCEntityType::IfcBuilding,                   "ElevationOfTerrain",              "IfcLengthMeasure"},
    {IFCEntityType::IfcBuilding,                   "LongName",                        "IfcLabel"},
    {IFCEntityType::IfcBuildingElementProxy,       "CompositionType",                 "IfcElementCompositionEnum", false, "ELEMENT"},
    {IFCEntityType::IfcBuildingStorey,             "LongName",                        "IfcLabel"},
    {IFCEntityType::IfcDistributionControlElement, "ControlElementId",                "IfcIdentifier"},
    {IFCEntityType::IfcDoor,                       "OverallHeight",                   "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcDoor,                       "OverallWidth",                    "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcElectricDistributionPoint,  "UserDefinedFunction",             "IfcLabel"},
    {IFCEntityType::IfcElementAssembly,            "AssemblyPlace",                   "IfcAssemblyPlaceEnum"},
    {IFCEntityType::IfcMechanicalFastener,         "NominalDiameter",                 "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcMechanicalFastener,         "NominalLength",                   "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcPile,                       "ConstructionType",                "IfcPileConstructionEnum"},
    {IFCEntityType::IfcProject,                    "Description",                     "IfcText"},
    {IFCEntityType::IfcProject,                    "LongName",                        "IfcLabel"},
    {IFCEntityType::IfcProject,                    "ObjectType",                      "IfcLabel"},
    {IFCEntityType::IfcProject,                    "Phase",                           "IfcLabel"},
    {IFCEntityType::IfcReinforcingBar,             "NominalDiameter",                 "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcReinforcingBar,             "CrossSectionArea",                "IfcAreaMeasure",            true},
    {IFCEntityType::IfcReinforcingBar,             "BarLength",                       "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcReinforcingBar,             "BarSurface",                      "IfcReinforcingBarSurfaceEnum"},
    {IFCEntityType::IfcReinforcingElement,         "SteelGrade",                      "IfcLabel"},
    {IFCEntityType::IfcReinforcingMesh,            "MeshLength",                      "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcReinforcingMesh,            "MeshWidth",                       "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcReinforcingMesh,            "LongitudinalBarNominalDiameter",  "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcReinforcingMesh,            "TransverseBarNominalDiameter",    "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcReinforcingMesh,            "LongitudinalBarCrossSectionArea", "IfcAreaMeasure",            true},
    {IFCEntityType::IfcReinforcingMesh,            "TransverseBarCrossSectionArea",   "IfcAreaMeasure",            true},
    {IFCEntityType::IfcReinforcingMesh,            "LongitudinalBarSpacing",          "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcReinforcingMesh,            "TransverseBarSpacing",            "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcSite,                       "LandTitleNumber",                 "IfcLabel"},
    {IFCEntityType::IfcSite,                       "LongName",                        "IfcLabel"},
    {IFCEntityType::IfcSpace,                      "ElevationWithFlooring",           "IfcLengthMeasure"},
    {IFCEntityType::IfcSpace,                      "InteriorOrExteriorSpace",         "IfcInternalOrExternalEnum", true,  "INTERNAL"},
    {IFCEntityType::IfcSpatialStructureElement,    "CompositionType",                 "IfcElementCompositionEnum", true,  "ELEMENT"},
    {IFCEntityType::IfcStairFlight,                "NumberOfRiser",                   "IfcInteger"},
    {IFCEntityType::IfcStairFlight,                "NumberOfTreads",                  "IfcInteger"},
    {IFCEntityType::IfcStairFlight,                "RiserHeight",                     "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcStairFlight,                "TreadLength",                     "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcTendon,                     "NominalDiameter",                 "IfcPositiveLengthMeasure",  true},
    {IFCEntityType::IfcTendon,                     "CrossSectionArea",                "IfcAreaMeasure",            true},
    {IFCEntityType::IfcTendon,                     "TensionForce",                    "IfcForceMeasure"},
    {IFCEntityType::IfcTendon,                     "PreStress",                       "IfcPressureMeasure"},
    {IFCEntityType::IfcTendon,                     "FrictionCoefficient",             "IfcNormalisedRatioMeasure"},
    {IFCEntityType::IfcTendon,                     "AnchorageSlip",                   "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcTendon,                     "MinCurvatureRadius",              "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcTransportElement,           "CapacityByWeight",                "IfcMassMeasure"},
    {IFCEntityType::IfcTransportElement,           "CapacityByNumber",                "IfcCountMeasure"},
    {IFCEntityType::IfcWindow,                     "OverallHeight",                   "IfcPositiveLengthMeasure"},
    {IFCEntityType::IfcWindow,                     "OverallWidth",                    "IfcPositiveLengthMeasure"},
};
// clang-format on
