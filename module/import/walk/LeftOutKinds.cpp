#include "module/import/walk/LeftOutKinds.h"

#include <map>

#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportSession.h"

// With their subtypes.
static constexpr IFCEntityType kKinds[] = {
    IFCEntityType::IfcGroup,                    IFCEntityType::IfcProcess,                IFCEntityType::IfcActor,
    IFCEntityType::IfcControl,                  IFCEntityType::IfcResource,               IFCEntityType::IfcPort,
    IFCEntityType::IfcMaterialProperties,       IFCEntityType::IfcEnergyProperties,       IFCEntityType::IfcFluidFlowProperties,
    IFCEntityType::IfcRelAssociatesDocument,    IFCEntityType::IfcRelAssociatesLibrary,   IFCEntityType::IfcRelAssociatesApproval,
    IFCEntityType::IfcRelAssociatesConstraint,  IFCEntityType::IfcRelConnectsElements,    IFCEntityType::IfcRelConnectsPorts,
    IFCEntityType::IfcRelConnectsPortToElement, IFCEntityType::IfcRelCoversBldgElements,  IFCEntityType::IfcRelCoversSpaces,
    IFCEntityType::IfcRelFlowControlElements,   IFCEntityType::IfcRelSpaceBoundary,       IFCEntityType::IfcRelReferencedInSpatialStructure,
    IFCEntityType::IfcSpaceType,    // rooms have none here; what their types say of them comes in with them
    IFCEntityType::IfcStructuralItem,           IFCEntityType::IfcStructuralActivity,
    IFCEntityType::IfcQuantityWeight,           IFCEntityType::IfcQuantityCount,          IFCEntityType::IfcQuantityTime,    // others are measured anew
};

void warnOfLeftOutKinds(ImportSession& session) {
    std::map<AString, int> counts;
    for (const IFCEntityType kind : kKinds) {
        IFCHandles found;
        session.getFileOwner().getEDMModel().getEntityList(kind, found, IFCSubtypes::Include);
        for (const IFCAnyHandle& entity : found)
            if (!entity.isType(IFCEntityType::IfcRelConnectsPathElements)) ++counts[entity.getTypeName()];    // walls are joined
    }
    IFCHandles types;    // come in with their products
    session.getFileOwner().getEDMModel().getEntityList(IFCEntityType::IfcTypeObject, types, IFCSubtypes::Include);
    for (const IFCAnyHandle& type : types) {
        IFCHandleSet relations;
        type.getIfExist("ObjectTypeOf", relations);
        if (relations.empty() && !type.isType(IFCEntityType::IfcSpaceType)) ++counts[type.getTypeName() + AString(" without products")];
    }
    for (const auto& [name, count] : counts) session.getWarnings().add(loadAndFormatResourceString(IDS_IFC_NO_PLACE, name, count));
}
