#include "module/import/products/Materials.h"

#include "host/base/Resources.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/MaterialElementCreator.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/RepresentationContext.h"
#include "module/import/shapes/styles/MaterialTable.h"
#include "module/import/shapes/styles/StyledItems.h"

namespace {

void processIFCStyledRepresentation(const IFCAnyHandle& representation, ImportSession& session,
                                    IFCImportMaterialData& material) {
    const IFCViewScaleSetter scaleRestorer(session.getImportInfoIFC());
    double viewScale = 1;
    if (const IFCAnyHandle context = getContextOfItems(representation); context.hasValue())
        (void)processIFCGeometricRepresentationContext(context, viewScale);    // the scale stays 1 if this fails
    session.getImportInfoIFC().setViewScale(viewScale);
    for (const IFCAnyHandle& item : getMembers(representation, "Items")) {
        if (!item.isType(IFCEntityType::IfcStyledItem)) continue;
        // Failures are ignored, because the user has already been warned of them.
        if (!material.appearance.color)
            (void)processIFCStyledItem(item, session, StyleKind::Surface, {.record = &material});
        if (!material.appearance.cutPattern)
            (void)processIFCStyledItem(item, session, StyleKind::FillArea, {.record = &material});
        if (!material.appearance.color && !material.appearance.cutPattern)
            (void)processIFCStyledItem(item, session, StyleKind::Curve, {.record = &material});
    }
}

void processIFCMaterialDefinitionRepresentation(const IFCAnyHandle& definition, ImportSession& session,
                                                IFCImportMaterialData& material) {
    IFCHandles representations;
    definition.get("Representations", representations);
    for (const IFCAnyHandle& representation : representations)
        if (representation.isType(IFCEntityType::IfcStyledRepresentation))
            processIFCStyledRepresentation(representation, session, material);
}

// Returns the appearance of the material itself. Cached, because the relations of a material that thousands of elements
// use take long to read.
const MaterialAppearance& readAppearance(const IFCAnyHandle& material, ImportSession& session) {
    const auto [entry, isNew] = session.getIFCMaterialTableInterface().getAppearancesForWrite().try_emplace(
        material.hasValue() ? material.stepId() : 0);
    if (!isNew || !material.hasValue()) return entry->second;
    IFCImportMaterialData record;
    IFCHandleSet definitions;
    material.getIfExist("HasRepresentation", definitions);
    for (const IFCAnyHandle& definition : definitions)
        processIFCMaterialDefinitionRepresentation(definition, session, record);
    return entry->second = record.appearance;
}

void copyAppearance(const Material& surface, MaterialAppearance& appearance) {
    appearance.color = surface.color;
    appearance.transparency = surface.transparency;
    appearance.smoothness = surface.smoothness;
    appearance.shininess = surface.shininess;
}

}    // namespace

bool hasSameColour(const IFCAnyHandle& material, ImportSession& session, ElementId surfaceMaterialId) {
    const Material* const surfaceMaterial = session.getIFCMaterialTableInterface().getMaterial(surfaceMaterialId);
    const MaterialAppearance& appearance = readAppearance(material, session);
    return surfaceMaterial && appearance.color == surfaceMaterial->color &&
           appearance.transparency.value_or(0) == surfaceMaterial->transparency;
}

ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session, ElementId surfaceMaterialId,
                                    LayerSide side) {
    IFCMaterialTableInterface& table = session.getIFCMaterialTableInterface();
    int& creatorId =
        table.getMatAndColorMapForWrite()[{material.hasValue() ? material.stepId() : 0, surfaceMaterialId, side}];
    if (creatorId) return creatorId;

    MaterialAppearance appearance = readAppearance(material, session);
    const Material* const surfaceMaterial = table.getMaterial(surfaceMaterialId);
    if (surfaceMaterial && appearance.color &&
        (side == LayerSide::Inside || hasSameColour(material, session, surfaceMaterialId)))
        return creatorId = processIFCMaterial(material, session);
    if (surfaceMaterial) copyAppearance(*surfaceMaterial, appearance);
    // A material without a colour gets that of its hatch, unless the hatch is black, as most are.
    if (!appearance.color && appearance.cutPattern && appearance.cutPatternColor != kNoColor &&
        appearance.cutPatternColor != 0)
        appearance.color = appearance.cutPatternColor;
    appearance.isColoured = appearance.color.has_value();

    AString name = material.hasValue() ? material.getString("Name") : AString();
    if (name.empty()) name = surfaceMaterial ? surfaceMaterial->name : AString::loadString(IDS_NONE_IN_BRACKETS);
    int& creatorIdOfAppearance =
        table.getNameAndAppearanceMapForWrite()[{name, appearance, surfaceMaterial != nullptr}];
    if (creatorIdOfAppearance) return creatorId = creatorIdOfAppearance;
    auto creator = std::make_unique<MaterialElemElementCreator>(
        name, appearance, surfaceMaterial ? UsersMaterialPolicy::Keep : UsersMaterialPolicy::Change);
    return creatorId = creatorIdOfAppearance = session.getElemCreatorSet().addCreator(
               material.hasValue() && !surfaceMaterial ? material.stepId() : newCreatorId, std::move(creator));
}

ElementId findOrAddPaintedMaterial(ElementId materialId, ElementId surfaceMaterialId, ImportSession& session) {
    const IFCMaterialTableInterface& table = session.getIFCMaterialTableInterface();
    const Material* const unpainted = table.getMaterial(materialId);
    const Material* const surfaceMaterial = table.getMaterial(surfaceMaterialId);
    if (!unpainted || !surfaceMaterial) return unpainted ? materialId : surfaceMaterialId;
    MaterialAppearance appearance;
    copyAppearance(*surfaceMaterial, appearance);
    // A material without a colour isn't changed, but gets a coloured variant, because other parts may not be painted.
    appearance.isColoured = true;
    const ElementId painted =
        findOrAddMaterial(AString(unpainted->name), appearance, session, UsersMaterialPolicy::Keep);
    const ADocument& document = *session.getDocument();
    rememberNameInFile(*document.getElement(painted), getNameInFile(*document.getElement(materialId)));
    return painted;
}
