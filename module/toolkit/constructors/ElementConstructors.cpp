#include "module/toolkit/EntityConstructors.h"

#define X(Entity)                                                                            \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag) { \
        return create("Ifc" #Entity, {{"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});                \
    }
IFC_TAGGED_ELEMENTS(X)
#undef X

IFCAnyHandle IFCFileOwner::createRampFlight(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag) {
    return createWithoutTransaction("IfcRampFlight", {{"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

// --- building elements -----------------------------------------------------------------------------------------------

#define WALL_CONSTRUCTOR(Entity)                                                                        \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_ROOT_PARAMETERS, const IFCLabel& objectType,          \
                                              const IFCAnyHandle& objectPlacement, const IFCLabel& tag, \
                                              const IFCAnyHandle& representation) {                     \
        return create("Ifc" #Entity, {{"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});                           \
    }
WALL_CONSTRUCTOR(Wall)
WALL_CONSTRUCTOR(WallStandardCase)
WALL_CONSTRUCTOR(CurtainWall)

IFCAnyHandle IFCFileOwner::createRoof(IFC_ROOT_PARAMETERS, const IFCLabel& objectType,
                                      const IFCAnyHandle& objectPlacement, const IFCLabel& tag,
                                      const AString& predefinedType, const IFCAnyHandle& representation) {
    return create(
        "IfcRoof",
        {{"ShapeType", getRoofTypeLiteral(getIFCRoofType(predefinedType))}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createSlab(IFC_ROOT_PARAMETERS, const IFCLabel& objectType,
                                      const IFCAnyHandle& objectPlacement, const IFCLabel& tag,
                                      const AString& predefinedType, const IFCAnyHandle& representation) {
    return create(
        "IfcSlab",
        {{"PredefinedType", getSlabTypeLiteral(getIFCSlabType(predefinedType))}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

#define DOOR_OR_WINDOW_CONSTRUCTOR(Entity)                                                                             \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,                             \
                                              const IFCMeasureValue& overallHeight,                                    \
                                              const IFCMeasureValue& overallWidth) {                                   \
        return create(                                                                                                 \
            "Ifc" #Entity,                                                                                             \
            {{"OverallHeight", overallHeight}, {"OverallWidth", overallWidth}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES}); \
    }
DOOR_OR_WINDOW_CONSTRUCTOR(Door)
DOOR_OR_WINDOW_CONSTRUCTOR(Window)

#define STAIR_OR_RAMP_CONSTRUCTOR(Entity)                                                                             \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag, const AString& shapeType,  \
                                              int) {                                                                  \
        return createWithoutTransaction("Ifc" #Entity,                                                                \
                                        {{"ShapeType", asLiteral(shapeType)}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES}); \
    }
STAIR_OR_RAMP_CONSTRUCTOR(Stair)
STAIR_OR_RAMP_CONSTRUCTOR(Ramp)

IFCAnyHandle IFCFileOwner::createStairFlight(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                             const EDMInteger& numberOfRiser, const EDMInteger& numberOfTreads,
                                             const IFCValue& riserHeight, const IFCValue& treadLength) {
    return createWithoutTransaction("IfcStairFlight", {{"NumberOfRiser", numberOfRiser},
                                                       {"NumberOfTreads", numberOfTreads},
                                                       {"RiserHeight", withoutType(riserHeight)},
                                                       {"TreadLength", withoutType(treadLength)},
                                                       {"Tag", tag},
                                                       IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createFooting(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                         IFCFootingType::Enum predefinedType) {
    return create("IfcFooting",
                  {{"PredefinedType", getFootingTypeLiteral(predefinedType)}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createCovering(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                          IFCCoveringType::Enum predefinedType) {
    return create("IfcCovering",
                  {{"PredefinedType", getCoveringTypeLiteral(predefinedType)}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createBuildingElementProxy(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                                      IFCElementComposition::Enum compositionType) {
    return create(
        "IfcBuildingElementProxy",
        {{"CompositionType", getElementCompositionLiteral(compositionType)}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createTransportElement(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                                  const AString& operationType, const IFCMeasureValue& capacityByWeight,
                                                  const IFCMeasureValue& capacityByNumber,
                                                  const Element* familyInstance, const ElementType* familySymbol) {
    requireArgument(familyInstance, "familyInstance");
    requireArgument(familySymbol, "familySymbol");
    return create("IfcTransportElement", {{"OperationType", asLiteral(operationType)},
                                          {"CapacityByWeight", capacityByWeight},
                                          {"CapacityByNumber", capacityByNumber},
                                          {"Tag", tag},
                                          IFC_PRODUCT_ATTRIBUTES});
}

// --- services and reinforcement --------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createDistributionControlElement(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                                            const IFCLabel& controlElementId) {
    return create("IfcDistributionControlElement",
                  {{"ControlElementId", controlElementId}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createDistributionPort(IFC_PRODUCT_PARAMETERS, FlowDirection::Enum flowDirection) {
    return create("IfcDistributionPort",
                  {{"FlowDirection", getFlowDirectionLiteral(flowDirection)}, IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createReinforcingBar(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag, const IFCLabel& steelGrade,
                                                const IFCMeasureValue& nominalDiameter,
                                                const IFCMeasureValue& crossSectionArea,
                                                const IFCMeasureValue& barLength, int barRole,
                                                const AString& barSurface) {
    return createWithoutTransaction("IfcReinforcingBar", {{"NominalDiameter", nominalDiameter},
                                                          {"CrossSectionArea", crossSectionArea},
                                                          {"BarLength", barLength},
                                                          {"BarRole", getReinforcingBarRoleLiteral(barRole)},
                                                          {"BarSurface", asLiteral(barSurface)},
                                                          {"SteelGrade", steelGrade},
                                                          {"Tag", tag},
                                                          IFC_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createReinforcingMesh(
    IFC_PRODUCT_PARAMETERS, const IFCLabel& tag, const IFCLabel& steelGrade, const IFCMeasureValue& meshLength,
    const IFCMeasureValue& meshWidth, const IFCMeasureValue& longitudinalBarNominalDiameter,
    const IFCMeasureValue& transverseBarNominalDiameter, const IFCMeasureValue& longitudinalBarCrossSectionArea,
    const IFCMeasureValue& transverseBarCrossSectionArea, const IFCMeasureValue& longitudinalBarSpacing,
    const IFCMeasureValue& transverseBarSpacing) {
    return createWithoutTransaction("IfcReinforcingMesh",
                                    {{"MeshLength", meshLength},
                                     {"MeshWidth", meshWidth},
                                     {"LongitudinalBarNominalDiameter", longitudinalBarNominalDiameter},
                                     {"TransverseBarNominalDiameter", transverseBarNominalDiameter},
                                     {"LongitudinalBarCrossSectionArea", longitudinalBarCrossSectionArea},
                                     {"TransverseBarCrossSectionArea", transverseBarCrossSectionArea},
                                     {"LongitudinalBarSpacing", longitudinalBarSpacing},
                                     {"TransverseBarSpacing", transverseBarSpacing},
                                     {"SteelGrade", steelGrade},
                                     {"Tag", tag},
                                     IFC_PRODUCT_ATTRIBUTES});
}

// --- inherited attributes --------------------------------------------------------------------------------------------

#define TAGGED_ATTRIBUTE_SETTER(Entity)                                                                          \
    void IFCFileOwner::create##Entity(const IFCAnyHandle& entity, IFC_PRODUCT_PARAMETERS, const IFCLabel& tag) { \
        setAttributes(entity, {{"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});                                           \
    }
TAGGED_ATTRIBUTE_SETTER(BuildingElementComponent)
TAGGED_ATTRIBUTE_SETTER(FeatureElement)
TAGGED_ATTRIBUTE_SETTER(FeatureElementSubtraction)

void IFCFileOwner::createReinforcingElement(const IFCAnyHandle& entity, IFC_PRODUCT_PARAMETERS, const IFCLabel& tag,
                                            const IFCLabel& steelGrade) {
    setAttributes(entity, {{"SteelGrade", steelGrade}, {"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});
}
