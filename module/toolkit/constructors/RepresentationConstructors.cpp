#include "module/toolkit/EntityConstructors.h"

// --- contexts --------------------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createGeometricRepresentationContext(const IFCLabel& contextIdentifier,
                                                                const IFCLabel& contextType,
                                                                int coordinateSpaceDimension, double precision,
                                                                const IFCAnyHandle& worldCoordinateSystem,
                                                                const IFCAnyHandle& trueNorth) {
    return create("IfcGeometricRepresentationContext", {{"CoordinateSpaceDimension", coordinateSpaceDimension},
                                                        {"Precision", precision},
                                                        {"WorldCoordinateSystem", worldCoordinateSystem},
                                                        {"TrueNorth", trueNorth},
                                                        {"ContextIdentifier", contextIdentifier},
                                                        {"ContextType", contextType}});
}

IFCAnyHandle IFCFileOwner::createGeometricRepresentationSubContext(
    const IFCLabel& contextIdentifier, const IFCLabel& contextType, const IFCAnyHandle& parentContext,
    double targetScale, IFCGeometricProjection::Enum targetView, const IFCLabel& userDefinedTargetView) {
    return create("IfcGeometricRepresentationSubContext", {{"ParentContext", parentContext},
                                                           {"TargetScale", targetScale},
                                                           {"TargetView", getTargetViewLiteral(targetView)},
                                                           {"UserDefinedTargetView", userDefinedTargetView},
                                                           {"ContextIdentifier", contextIdentifier},
                                                           {"ContextType", contextType}});
}

// --- representations -------------------------------------------------------------------------------------------------

#define REPRESENTATION_ATTRIBUTES                                                               \
    {"ContextOfItems", contextOfItems}, {"RepresentationIdentifier", representationIdentifier}, \
        {"RepresentationType", representationType}, {                                           \
        "Items", items                                                                          \
    }

IFCAnyHandle IFCFileOwner::createShapeRepresentation(IFC_REPRESENTATION_PARAMETERS) {
    return create("IfcShapeRepresentation", {REPRESENTATION_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createStyledRepresentation(IFC_REPRESENTATION_PARAMETERS) {
    return createWithoutTransaction("IfcStyledRepresentation", {REPRESENTATION_ATTRIBUTES});
}

void IFCFileOwner::createStyleModel(const IFCAnyHandle& representation, IFC_REPRESENTATION_PARAMETERS) {
    setAttributes(representation, {REPRESENTATION_ATTRIBUTES});
}

#define PRODUCT_REPRESENTATION_ATTRIBUTES \
    {"Name", name}, {"Description", description}, { "Representations", representations }

IFCAnyHandle IFCFileOwner::createProductDefinitionShape(IFC_PRODUCT_REPRESENTATION_PARAMETERS) {
    return create("IfcProductDefinitionShape", {PRODUCT_REPRESENTATION_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createProductDefinitionShape(const IFCAnyHandle& representation) {
    return create("IfcProductDefinitionShape", {{"Representations", std::vector<IFCAnyHandle>{representation}}});
}

IFCAnyHandle IFCFileOwner::createProductDefintionShape(IFC_PRODUCT_REPRESENTATION_PARAMETERS) {
    return createWithoutTransaction("IfcProductDefinitionShape", {PRODUCT_REPRESENTATION_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createMaterialDefinitionRepresentation(IFC_PRODUCT_REPRESENTATION_PARAMETERS,
                                                                  const IFCAnyHandle& representedMaterial) {
    return createWithoutTransaction("IfcMaterialDefinitionRepresentation",
                                    {{"RepresentedMaterial", representedMaterial}, PRODUCT_REPRESENTATION_ATTRIBUTES});
}

void IFCFileOwner::createProductRepresentation(const IFCAnyHandle& productRepresentation,
                                               IFC_PRODUCT_REPRESENTATION_PARAMETERS) {
    setAttributes(productRepresentation, {PRODUCT_REPRESENTATION_ATTRIBUTES});
}

// --- mapped items ----------------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createRepresentationMap(const IFCAnyHandle& mappingOrigin,
                                                   const IFCAnyHandle& mappedRepresentation) {
    return create("IfcRepresentationMap",
                  {{"MappingOrigin", mappingOrigin}, {"MappedRepresentation", mappedRepresentation}});
}

IFCAnyHandle IFCFileOwner::createMappedItem(const IFCAnyHandle& mappingSource, const IFCAnyHandle& mappingTarget) {
    return create("IfcMappedItem", {{"MappingSource", mappingSource}, {"MappingTarget", mappingTarget}});
}
