#include "module/toolkit/EntityConstructors.h"

// --- connections -----------------------------------------------------------------------------------------------------

#define CONNECTION_ATTRIBUTES                                                         \
    {"ConnectionGeometry", connectionGeometry}, {"RelatingElement", relatingElement}, \
        {"RelatedElement", relatedElement}, IFC_ROOT_ATTRIBUTES

IFCAnyHandle IFCFileOwner::createRelConnectsPathElements(IFC_ROOT_PARAMETERS, const IFCAnyHandle& connectionGeometry,
                                                         const IFCAnyHandle& relatingElement,
                                                         const IFCAnyHandle& relatedElement,
                                                         const std::vector<int>& relatingPriorities,
                                                         const std::vector<int>& relatedPriorities,
                                                         IFCConnectedWallDataLocation::Enum relatedConnectionType,
                                                         IFCConnectedWallDataLocation::Enum relatingConnectionType) {
    return create("IfcRelConnectsPathElements",
                  {{"RelatingPriorities", evenIfEmpty(relatingPriorities)},
                   {"RelatedPriorities", evenIfEmpty(relatedPriorities)},
                   {"RelatedConnectionType", getConnectionTypeLiteral(relatedConnectionType)},
                   {"RelatingConnectionType", getConnectionTypeLiteral(relatingConnectionType)},
                   CONNECTION_ATTRIBUTES});
}

void IFCFileOwner::createRelConnectsElements(const IFCAnyHandle& entity, IFC_ROOT_PARAMETERS,
                                             const IFCAnyHandle& connectionGeometry,
                                             const IFCAnyHandle& relatingElement, const IFCAnyHandle& relatedElement) {
    setAttributes(entity, {CONNECTION_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelConnectsPorts(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingPort,
                                                  const IFCAnyHandle& relatedPort,
                                                  const IFCAnyHandle& realizingElement) {
    return create("IfcRelConnectsPorts", {{"RelatingPort", relatingPort},
                                          {"RelatedPort", relatedPort},
                                          {"RealizingElement", realizingElement},
                                          IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelConnectsPortToElement(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingPort,
                                                          const IFCAnyHandle& relatedElement) {
    return create("IfcRelConnectsPortToElement",
                  {{"RelatingPort", relatingPort}, {"RelatedElement", relatedElement}, IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelSpaceBoundary(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingSpace,
                                                  const IFCAnyHandle& relatedBuildingElement,
                                                  const IFCAnyHandle& connectionGeometry,
                                                  IFCSpaceBoundaryType::Enum physicalOrVirtual, bool isExternal) {
    return create("IfcRelSpaceBoundary", {{"RelatingSpace", relatingSpace},
                                          {"RelatedBuildingElement", relatedBuildingElement},
                                          {"ConnectionGeometry", connectionGeometry},
                                          {"PhysicalOrVirtualBoundary", getPhysicalOrVirtualLiteral(physicalOrVirtual)},
                                          {"InternalOrExternalBoundary", getInternalOrExternalLiteral(isExternal)},
                                          IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelFillsElement(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingOpeningElement,
                                                 const IFCAnyHandle& relatedBuildingElement) {
    return create("IfcRelFillsElement", {{"RelatingOpeningElement", relatingOpeningElement},
                                         {"RelatedBuildingElement", relatedBuildingElement},
                                         IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelVoidsElement(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingBuildingElement,
                                                 const IFCAnyHandle& relatedOpeningElement) {
    return create("IfcRelVoidsElement", {{"RelatingBuildingElement", relatingBuildingElement},
                                         {"RelatedOpeningElement", relatedOpeningElement},
                                         IFC_ROOT_ATTRIBUTES});
}

// --- aggregation and containment -------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createRelAggregates(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingObject,
                                               const std::set<IFCAnyHandle>& relatedObjects) {
    const IFCAnyHandle relation = create("IfcRelAggregates", {});
    // Throws if `relatingObject` was deleted. `set` would only log a warning, and the parts would be lost.
    relation.setAttribute("RelatingObject", relatingObject);
    setAttributes(relation, {{"RelatedObjects", relatedObjects}, IFC_ROOT_ATTRIBUTES});
    return relation;
}

IFCAnyHandle IFCFileOwner::createRelContainedInSpatialStructure(IFC_ROOT_PARAMETERS,
                                                                const std::set<IFCAnyHandle>& relatedElements,
                                                                const IFCAnyHandle& relatingStructure) {
    return create(
        "IfcRelContainedInSpatialStructure",
        {{"RelatedElements", relatedElements}, {"RelatingStructure", relatingStructure}, IFC_ROOT_ATTRIBUTES});
}

// --- definitions -----------------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createRelDefinesByProperties(const IFCLabel& globalId, const IFCAnyHandle& ownerHistory,
                                                        const IFCAnyHandle& relatingPropertyDefinition,
                                                        const std::set<IFCAnyHandle>& relatedObjects) {
    return create("IfcRelDefinesByProperties", {{"RelatingPropertyDefinition", relatingPropertyDefinition},
                                                {"RelatedObjects", relatedObjects},
                                                {"GlobalId", globalId},
                                                {"OwnerHistory", ownerHistory}});
}

IFCAnyHandle IFCFileOwner::createRelDefinesByProperties(const IFCLabel& globalId, const IFCAnyHandle& ownerHistory,
                                                        const IFCAnyHandle& relatingPropertyDefinition,
                                                        const IFCAnyHandle& relatedObject) {
    const std::set<IFCAnyHandle> relatedObjects = {relatedObject};
    return createRelDefinesByProperties(globalId, ownerHistory, relatingPropertyDefinition, relatedObjects);
}

IFCAnyHandle IFCFileOwner::createRelDefinesByType(IFC_ROOT_PARAMETERS, const std::set<IFCAnyHandle>& relatedObjects,
                                                  const IFCAnyHandle& relatingType) {
    return create("IfcRelDefinesByType",
                  {{"RelatingType", relatingType}, {"RelatedObjects", relatedObjects}, IFC_ROOT_ATTRIBUTES});
}

// --- assignments and associations ------------------------------------------------------------------------------------

#define ASSIGNMENT_ATTRIBUTES                                                                             \
    {"RelatedObjects", relatedObjects}, {"RelatedObjectsType", getObjectTypeLiteral(relatedObjectsType)}, \
        IFC_ROOT_ATTRIBUTES

IFCAnyHandle IFCFileOwner::createRelAssignsToGroup(IFC_ROOT_PARAMETERS, const std::set<IFCAnyHandle>& relatedObjects,
                                                   IFCObjectType::Enum relatedObjectsType,
                                                   const IFCAnyHandle& relatingGroup) {
    return create("IfcRelAssignsToGroup", {{"RelatingGroup", relatingGroup}, ASSIGNMENT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelAssignsToActor(IFC_ROOT_PARAMETERS, const std::set<IFCAnyHandle>& relatedObjects,
                                                   IFCObjectType::Enum relatedObjectsType,
                                                   const IFCAnyHandle& relatingActor, const IFCAnyHandle& actingRole) {
    return createWithoutTransaction(
        "IfcRelAssignsToActor", {{"RelatingActor", relatingActor}, {"ActingRole", actingRole}, ASSIGNMENT_ATTRIBUTES});
}

void IFCFileOwner::createRelAssigns(const IFCAnyHandle& entity, IFC_ROOT_PARAMETERS,
                                    const std::set<IFCAnyHandle>& relatedObjects,
                                    IFCObjectType::Enum relatedObjectsType) {
    setAttributes(entity, {ASSIGNMENT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createRelAssociatesMaterial(IFC_ROOT_PARAMETERS,
                                                       const std::set<IFCAnyHandle>& relatedObjects,
                                                       const IFCAnyHandle& relatingMaterial) {
    return create("IfcRelAssociatesMaterial",
                  {{"RelatingMaterial", relatingMaterial}, {"RelatedObjects", relatedObjects}, IFC_ROOT_ATTRIBUTES});
}
