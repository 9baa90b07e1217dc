/*
 * Collects the look of an IFC material and registers a creator that later makes or changes the
 * document's material. The first half runs while the file is read: it follows the material's
 * definitions and representations to their styled items, and gathers one look along the way. The
 * second half runs when the creator is executed, and matches the material by name against the
 * material table.
 */
#include "module/import/styles/Materials.h"

#include "ImporterIFC.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/MaterialTable.h"
#include "module/import/styles/SurfaceStyles.h"

namespace {

// Hatches and lines give no look yet, and the user is told so.
void processIFCStyledItem(const IFCAnyHandle& item, ImporterIFC& importer, IFCImportMaterialData& look) {
    IFCHandleSet assignments;
    item.get("Styles", assignments);
    for (const IFCAnyHandle& assignment : assignments) {
        IFCHandleSet styles;
        assignment.get("Styles", styles);
        // The first surface style that sets anything wins; after that the look is no longer empty,
        // and further surface styles are passed over without a warning.
        for (const IFCAnyHandle& style : styles)
            if (!style.isType(IFCEntityType::IfcSurfaceStyle)) importer.warnNotImported(style);
            else if (look.isEmpty()) processIFCSurfaceStyle(style, look);
    }
}

void processIFCMaterialDefinitionRepresentation(const IFCAnyHandle& definition, ImporterIFC& importer, IFCImportMaterialData& look) {
    IFCHandles representations;
    definition.get("Representations", representations);
    for (const IFCAnyHandle& representation : representations) {
        IFCHandleSet items;
        representation.get("Items", items);
        for (const IFCAnyHandle& item : items)
            if (item.isType(IFCEntityType::IfcStyledItem)) processIFCStyledItem(item, importer, look);
    }
}

}  // namespace

ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImporterIFC& importer) {
    ElementCreatorSet& creators = importer.getElemCreatorSet();
    // Keeps a reference to the table's entry, where 0 means that there is no creator yet. A
    // missing material uses the key 0, so those share one creator too.
    int& known = importer.getIFCMaterialTableInterface().getMatAndColorMapForWrite()[{material.hasValue() ? material.stepId() : 0}];
    if (known) return known;

    IFCImportMaterialData look;
    IFCHandleSet definitions;
    if (material.hasValue()) material.getIfExist("HasRepresentation", definitions);
    for (const IFCAnyHandle& definition : definitions) processIFCMaterialDefinitionRepresentation(definition, importer, look);
    const AString name = material.hasValue() ? material.getString("Name") : AString();
    auto creator = std::make_unique<MaterialElemElementCreator>(name.empty() ? AString::loadString(IDS_NONE_IN_BRACKETS) : name, look);
    // The assignment also fills the table's entry, which is what makes the next call for this
    // material return early.
    return known = creators.addCreator(material.hasValue() ? material.stepId() : newCreatorId, std::move(creator));
}

Err MaterialElemElementCreator::createInternal(ElementCreatorSet& set, ADocument&, ElementCreatorId) {
    IFCMaterialTableInterface& table = set.getImporter().getIFCMaterialTableInterface();
    const ElementId present = table.findMaterialByName(name_);
    // Works on a copy of the present material, so whatever the look doesn't set keeps its value.
    Material material = present.isValid() ? *table.getMaterial(present) : Material{.name = name_};
    look_.applyTo(material);
    if (!present.isValid()) return setElementId(table.addMaterial(material)), 0;
    setElementId(present);
    // Without a look there is nothing to change, so the present material is neither written back
    // nor reported.
    if (look_.isEmpty()) return 0;
    // The user is warned only about materials that were there apart from the import.
    if (!table.isFromImport(present)) set.getImporter().countUserWarning(AString::loadString(IDS_IFC_MATERIAL_CHANGED));
    table.setMaterial(present, material);
    return 0;
}
