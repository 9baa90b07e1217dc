#include "module/import/products/Materials.h"

#include "host/base/Resources.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/MaterialElementCreator.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/RepresentationContext.h"
#include "module/import/shapes/looks/MaterialTable.h"
#include "module/import/shapes/looks/StyledItems.h"

namespace {

void processIFCStyledRepresentation(const IFCAnyHandle& representation, ImportSession& session, IFCImportMaterialData& material) {
    const ViewScaleScope scale(session.getImportInfoIFC());
    IFCContextSettings settings;
    if (const IFCAnyHandle context = getContextOfItems(representation); context.hasValue())
        (void)processIFCGeometricRepresentationContext(context, session, settings);    // or the usual ones hold
    session.getImportInfoIFC().setViewScale(settings.targetScale);
    for (const IFCAnyHandle& item : getItems(representation)) {
        if (!item.isType(IFCEntityType::IfcStyledItem)) continue;
        // The user is told of styles that can't be read, and the material keeps the usual look.
        if (!material.look.color) (void)processIFCStyledItem(item, session, StyleKind::Surface, {.record = &material});
        if (!material.look.cutPattern) (void)processIFCStyledItem(item, session, StyleKind::FillArea, {.record = &material});
        if (!material.look.color && !material.look.cutPattern) (void)processIFCStyledItem(item, session, StyleKind::Curve, {.record = &material});
    }
}

void processIFCMaterialDefinitionRepresentation(const IFCAnyHandle& definition, ImportSession& session, IFCImportMaterialData& material) {
    IFCHandles representations;
    definition.get("Representations", representations);
    for (const IFCAnyHandle& representation : representations)
        if (representation.isType(IFCEntityType::IfcStyledRepresentation)) processIFCStyledRepresentation(representation, session, material);
}

void takeSurface(const Material& surface, MaterialLook& look) {
    look.color = surface.color;
    look.transparency = surface.transparency;
    look.smoothness = surface.smoothness;
    look.shininess = surface.shininess;
}

}  // namespace

ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session, ElementId surface, MaterialPlace place) {
    IFCMaterialTableInterface& table = session.getIFCMaterialTableInterface();
    int& known = table.getMatAndColorMapForWrite()[{material.hasValue() ? material.stepId() : 0, surface, place}];
    if (known) return known;

    IFCImportMaterialData record;
    MaterialLook& look = record.look;
    IFCHandleSet definitions;
    if (material.hasValue()) material.getIfExist("HasRepresentation", definitions);
    for (const IFCAnyHandle& definition : definitions) processIFCMaterialDefinitionRepresentation(definition, session, record);
    const Material* const seen = table.getMaterial(surface);
    const MaterialLook own = look;
    if (seen && (place == MaterialPlace::Outside || !own.color)) takeSurface(*seen, look);
    if (seen && own.color && look.color == own.color && look.transparency.value_or(0) == own.transparency.value_or(0))
        return known = processIFCMaterial(material, session);
    // A coloured hatch tells the colour of the material, and a black one that of the ink.
    if (!look.color && look.cutPattern && look.cutPatternColor != kNoColor && look.cutPatternColor != 0) look.color = look.cutPatternColor;

    AString name = material.hasValue() ? material.getString("Name") : AString();
    if (name.empty()) name = seen ? seen->name : AString::loadString(IDS_NONE_IN_BRACKETS);
    int& same = table.getNameAndLookMapForWrite()[{name, look, seen != nullptr}];
    if (same) return known = same;
    auto creator = std::make_unique<MaterialElemElementCreator>(name, look, seen ? UsersMaterial::Keep : UsersMaterial::Change);
    return known = same = session.getElemCreatorSet().addCreator(material.hasValue() && !seen ? material.stepId() : newCreatorId, std::move(creator));
}

ElementId paintMaterial(ElementId material, ElementId surface, ImportSession& session) {
    const IFCMaterialTableInterface& table = session.getIFCMaterialTableInterface();
    const Material* const own = table.getMaterial(material);
    const Material* const seen = table.getMaterial(surface);
    if (!own || !seen) return own ? material : surface;
    MaterialLook look;
    takeSurface(*seen, look);
    const ElementId painted = findOrAddMaterial(AString(own->name), look, session, UsersMaterial::Keep);
    const ADocument& document = *session.getDocument();
    keepNameOfFile(*document.getElement(painted), getNameOfFile(*document.getElement(material)));
    return painted;
}
