#include "module/toolkit/EntityConstructors.h"

#define TYPE_PRODUCT_ATTRIBUTES                                                                               \
    {"RepresentationMaps", representationMaps}, {"Tag", tag}, {"ApplicableOccurrence", applicableOccurrence}, \
        {"HasPropertySets", propertySets}, IFC_ROOT_ATTRIBUTES

// --- types of elements -----------------------------------------------------------------------------------------------

#define X(Entity)                                                                                                    \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_ELEMENT_TYPE_PARAMETERS, const Element* familyInstance,            \
                                              const ElementType* familySymbol) {                                     \
        requireArgument(familyInstance, "familyInstance");                                                           \
        requireArgument(familySymbol, "familySymbol");                                                               \
        return create(                                                                                               \
            "Ifc" #Entity,                                                                                           \
            {{"PredefinedType", asLiteral(predefinedType)}, {"ElementType", elementType}, TYPE_PRODUCT_ATTRIBUTES}); \
    }
IFC_ELEMENT_TYPES(X)
#undef X

IFCAnyHandle IFCFileOwner::createFurnitureType(IFC_ELEMENT_TYPE_PARAMETERS, const Element* familyInstance,
                                               const ElementType* familySymbol) {
    requireArgument(familyInstance, "familyInstance");
    requireArgument(familySymbol, "familySymbol");
    return create(
        "IfcFurnitureType",
        {{"AssemblyPlace", asLiteral(predefinedType)}, {"ElementType", elementType}, TYPE_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createPipeSegmentType(IFC_ELEMENT_TYPE_PARAMETERS, const Element*, const ElementType*) {
    return create(
        "IfcPipeSegmentType",
        {{"PredefinedType", asLiteral(predefinedType)}, {"ElementType", elementType}, TYPE_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createSystemFurnitureElementType(const IFCLabel& globalId, const IFCAnyHandle& ownerHistory,
                                                            const IFCLabel& elementType, const IFCLabel& description,
                                                            const IFCLabel& applicableOccurrence,
                                                            const std::set<IFCAnyHandle>& propertySets,
                                                            const std::vector<IFCAnyHandle>& representationMaps,
                                                            const IFCLabel& tag, const IFCLabel& name) {
    return create("IfcSystemFurnitureElementType", {{"ElementType", elementType}, TYPE_PRODUCT_ATTRIBUTES});
}

// --- styles of doors and windows -------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createDoorStyle(IFC_TYPE_PRODUCT_PARAMETERS, IFCDoorStyleOperation::Enum operationType,
                                           const AString& constructionType, bool parameterTakesPrecedence,
                                           bool sizeable) {
    const int construction = getIFCDoorStyleConstructionType(constructionType);
    return create("IfcDoorStyle", {{"OperationType", getDoorStyleOperationLiteral(operationType)},
                                   {"ConstructionType", getDoorStyleConstructionName(construction)},
                                   {"ParameterTakesPrecedence", parameterTakesPrecedence},
                                   {"Sizeable", sizeable},
                                   TYPE_PRODUCT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createWindowStyle(IFC_TYPE_PRODUCT_PARAMETERS, IFCWindowStyleOperation::Enum operationType,
                                             const AString& constructionType, bool parameterTakesPrecedence,
                                             bool sizeable) {
    return create("IfcWindowStyle", {{"ConstructionType", asLiteral(constructionType)},
                                     {"OperationType", getWindowStyleOperationLiteral(operationType)},
                                     {"ParameterTakesPrecedence", parameterTakesPrecedence},
                                     {"Sizeable", sizeable},
                                     TYPE_PRODUCT_ATTRIBUTES});
}
