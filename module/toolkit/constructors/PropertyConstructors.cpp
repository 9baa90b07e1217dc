#include "module/toolkit/EntityConstructors.h"

// --- properties and quantities ---------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createPropertySingleValue(const IFCLabel& name, const IFCLabel& description,
                                                     const IFCValue& nominalValue, const IFCAnyHandle& unit) {
    return createWithoutTransaction(
        "IfcPropertySingleValue",
        {{"NominalValue", nominalValue}, {"Unit", unit}, {"Name", name}, {"Description", description}});
}

IFCAnyHandle IFCFileOwner::createPropertyEnumeratedValue(const IFCLabel& name, const IFCLabel& description,
                                                         const std::vector<IFCValue>& enumerationValues,
                                                         const IFCAnyHandle& enumerationReference) {
    return createWithoutTransaction("IfcPropertyEnumeratedValue", {{"EnumerationValues", enumerationValues},
                                                                   {"EnumerationReference", enumerationReference},
                                                                   {"Name", name},
                                                                   {"Description", description}});
}

IFCAnyHandle IFCFileOwner::createPropertyListValue(const IFCLabel& name, const IFCLabel& description,
                                                   const std::vector<IFCValue>& listValues, const IFCAnyHandle& unit) {
    return createWithoutTransaction(
        "IfcPropertyListValue",
        {{"ListValues", listValues}, {"Unit", unit}, {"Name", name}, {"Description", description}});
}

IFCAnyHandle IFCFileOwner::createComplexProperty(const AString& usageName,
                                                 const std::set<IFCAnyHandle>& hasProperties) {
    return create(
        "IfcComplexProperty",
        {{"UsageName", usageName}, {"HasProperties", hasProperties}, {"Name", IFCLabel::unlessEmpty(usageName)}});
}

#define PROPERTY_ATTRIBUTE_SETTER(Entity)                                                                              \
    void IFCFileOwner::create##Entity(const IFCAnyHandle& entity, const IFCLabel& name, const IFCLabel& description) { \
        setAttributes(entity, {{"Name", name}, {"Description", description}});                                         \
    }
PROPERTY_ATTRIBUTE_SETTER(Property)
PROPERTY_ATTRIBUTE_SETTER(SimpleProperty)

IFCAnyHandle IFCFileOwner::createPropertySet(IFC_ROOT_PARAMETERS, const std::set<IFCAnyHandle>& hasProperties) {
    return create("IfcPropertySet", {{"HasProperties", hasProperties}, IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createElementQuantity(IFC_ROOT_PARAMETERS, const IFCLabel& methodOfMeasurement,
                                                 const std::set<IFCAnyHandle>& quantities) {
    return create("IfcElementQuantity",
                  {{"MethodOfMeasurement", methodOfMeasurement}, {"Quantities", quantities}, IFC_ROOT_ATTRIBUTES});
}

#define QUANTITY_CONSTRUCTOR(Measure)                                                                             \
    IFCAnyHandle IFCFileOwner::createQuantity##Measure(const IFCLabel& name, const IFCLabel& description,         \
                                                       const IFCAnyHandle& unit, const IFCMeasureValue& value) {  \
        return create("IfcQuantity" #Measure,                                                                     \
                      {{#Measure "Value", value}, {"Unit", unit}, {"Name", name}, {"Description", description}}); \
    }
QUANTITY_CONSTRUCTOR(Area)
QUANTITY_CONSTRUCTOR(Length)
QUANTITY_CONSTRUCTOR(Volume)

// --- materials -------------------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createMaterial(const IFCLabel& name) { return create("IfcMaterial", {{"Name", name}}); }

IFCAnyHandle IFCFileOwner::createMaterialLayer(const IFCAnyHandle& material, double layerThickness) {
    return create("IfcMaterialLayer", {{"Material", material}, {"LayerThickness", layerThickness}});
}

IFCAnyHandle IFCFileOwner::createMaterialLayerSet(const std::vector<IFCAnyHandle>& materialLayers,
                                                  const IFCLabel& layerSetName) {
    return create("IfcMaterialLayerSet", {{"MaterialLayers", materialLayers}, {"LayerSetName", layerSetName}});
}

IFCAnyHandle IFCFileOwner::createMaterialLayerSetUsage(const IFCAnyHandle& forLayerSet,
                                                       IFCLayerSetDirection::Enum direction, bool isPositiveSense,
                                                       double offsetFromReferenceLine) {
    return create("IfcMaterialLayerSetUsage", {{"ForLayerSet", forLayerSet},
                                               {"LayerSetDirection", getLayerSetDirectionLiteral(direction)},
                                               {"DirectionSense", getDirectionSenseLiteral(isPositiveSense)},
                                               {"OffsetFromReferenceLine", offsetFromReferenceLine}});
}

// --- linings and panels of doors and windows -------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createDoorLiningProperties(
    IFC_ROOT_PARAMETERS, const IFCMeasureValue& liningDepth, const IFCMeasureValue& liningThickness,
    const IFCMeasureValue& thresholdDepth, const IFCMeasureValue& thresholdThickness,
    const IFCMeasureValue& transomThickness, const IFCMeasureValue& transomOffset, const IFCMeasureValue& liningOffset,
    const IFCMeasureValue& thresholdOffset, const IFCMeasureValue& casingThickness, const IFCMeasureValue& casingDepth,
    const IFCAnyHandle& shapeAspectStyle) {
    return createWithoutTransaction("IfcDoorLiningProperties", {{"LiningDepth", liningDepth},
                                                                {"LiningThickness", liningThickness},
                                                                {"ThresholdDepth", thresholdDepth},
                                                                {"ThresholdThickness", thresholdThickness},
                                                                {"TransomThickness", transomThickness},
                                                                {"TransomOffset", transomOffset},
                                                                {"LiningOffset", liningOffset},
                                                                {"ThresholdOffset", thresholdOffset},
                                                                {"CasingThickness", casingThickness},
                                                                {"CasingDepth", casingDepth},
                                                                {"ShapeAspectStyle", shapeAspectStyle},
                                                                IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createDoorPanelProperties(IFC_ROOT_PARAMETERS, const IFCMeasureValue& panelDepth,
                                                     const AString& panelOperation, const IFCMeasureValue& panelWidth,
                                                     const AString& panelPosition,
                                                     const IFCAnyHandle& shapeAspectStyle) {
    return create("IfcDoorPanelProperties", {{"PanelDepth", panelDepth},
                                             {"PanelOperation", asLiteral(panelOperation)},
                                             {"PanelWidth", panelWidth},
                                             {"PanelPosition", asLiteral(panelPosition)},
                                             {"ShapeAspectStyle", shapeAspectStyle},
                                             IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createWindowLiningProperties(
    IFC_ROOT_PARAMETERS, const IFCMeasureValue& liningDepth, const IFCMeasureValue& liningThickness,
    const IFCMeasureValue& transomThickness, const IFCMeasureValue& mullionThickness,
    const IFCMeasureValue& firstTransomOffset, const IFCMeasureValue& secondTransomOffset,
    const IFCMeasureValue& firstMullionOffset, const IFCMeasureValue& secondMullionOffset,
    const IFCAnyHandle& shapeAspectStyle) {
    return create("IfcWindowLiningProperties", {{"LiningDepth", liningDepth},
                                                {"LiningThickness", liningThickness},
                                                {"TransomThickness", transomThickness},
                                                {"MullionThickness", mullionThickness},
                                                {"FirstTransomOffset", firstTransomOffset},
                                                {"SecondTransomOffset", secondTransomOffset},
                                                {"FirstMullionOffset", firstMullionOffset},
                                                {"SecondMullionOffset", secondMullionOffset},
                                                {"ShapeAspectStyle", shapeAspectStyle},
                                                IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createWindowPanelProperties(IFC_ROOT_PARAMETERS, const AString& operationType,
                                                       const AString& panelPosition, const IFCMeasureValue& frameDepth,
                                                       const IFCMeasureValue& frameThickness,
                                                       const IFCAnyHandle& shapeAspectStyle) {
    return create("IfcWindowPanelProperties", {{"OperationType", asLiteral(operationType)},
                                               {"PanelPosition", asLiteral(panelPosition)},
                                               {"FrameDepth", frameDepth},
                                               {"FrameThickness", frameThickness},
                                               {"ShapeAspectStyle", shapeAspectStyle},
                                               IFC_ROOT_ATTRIBUTES});
}
