#include "module/import/shapes/styles/MaterialTable.h"

#include "host/document/model/ADocument.h"
#include "host/document/model/Names.h"
#include "host/elements/components/ImportMemory.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"

IFCMaterialTableInterface::IFCMaterialTableInterface(ADocument* document) {
    if (document) beginNextFile(*document);
    if (StyleSettings* styles = document ? document->getStyleSettingsForWrite() : nullptr)
        table_ = styles->getMaterialTableForWrite();
}

ElementId IFCMaterialTableInterface::addMaterial(const Material& material) {
    if (!table_) return {};
    const ElementId id = table_->add(material);
    importStates_[id].existedBeforeImport = false;
    return id;
}

static AString addNumber(const AString& stem, int number) { return AString::format("%s %d", stem, number); }

// Returns "Brick" for "Brick 2" if there is a material "Brick". Otherwise the number belongs to the name, as in
// "Concrete 25".
AString IFCMaterialTableInterface::getStem(const AString& name) const {
    const AString stem = removeAppendedDigits(name);
    return findMaterialByName(stem).isValid() ? stem : name;
}

AString IFCMaterialTableInterface::getUniqueName(const AString& name) const {
    if (!findMaterialByName(name).isValid()) return name;
    const AString stem = getStem(name);
    int& number = lastNumbers_[stem];
    while (findMaterialByName(addNumber(stem, ++number)).isValid()) {}
    return addNumber(stem, number);
}

void IFCMaterialTableInterface::collectVariants(const AString& stem) {
    for (int& number = lastNumbers_[stem];; ++number) {
        const ElementId id = findMaterialByName(addNumber(stem, number + 1));
        if (!id.isValid()) return;
        Material variant = *getMaterial(id);
        variant.name = stem;
        variants_.try_emplace(variant, id);
    }
}

ElementId IFCMaterialTableInterface::findOrAddVariant(const AString& name, const MaterialAppearance& appearance) {
    Material wanted{.name = getStem(name)};
    if (!lastNumbers_.contains(wanted.name)) collectVariants(wanted.name);
    appearance.applyTo(wanted);
    ElementId& variant = variants_[wanted];
    if (!variant.isValid()) {
        wanted.name = getUniqueName(name);
        variant = addMaterial(wanted);
    }
    // Records the appearance. The variant may be called "Brick 2", and would otherwise be changed by a material that
    // has this name in the file.
    importStates_[variant].appearance.merge(appearance);
    return variant;
}

static ElementId findOrAdd(const AString& name, const MaterialAppearance& appearance, ImportSession& session,
                           UsersMaterialPolicy usersMaterialPolicy) {
    IFCMaterialTableInterface& table = session.getIFCMaterialTableInterface();
    ElementId id = table.findMaterialByName(name);
    if (!id.isValid()) {
        id = table.addMaterial({.name = name});
        rememberWhetherColoured(*session.getDocument()->getElementAs<MaterialElem>(id), false);
    }
    IFCMaterialTableInterface::ImportState& state = table.getImportStateForWrite(id);
    const Material& existing = *table.getMaterial(id);
    Material wanted = existing;
    appearance.applyTo(wanted);

    const bool mayChange =
        usersMaterialPolicy == UsersMaterialPolicy::Change && session.getRole() == ImportRole::NewProject;
    // An uncoloured material from another project's file isn't merged with an existing coloured one.
    const bool isOnlyColouredInDocument = session.getRole() == ImportRole::OtherProject && !appearance.color &&
                                          isColoured(*session.getDocument()->getElementAs<MaterialElem>(id));
    const bool isKept = state.existedBeforeImport && !mayChange && (wanted != existing || isOnlyColouredInDocument);
    // One style may give the colour and another the hatch, but two different colours need two materials.
    if (isKept || !state.appearance.merge(appearance)) {
        id = table.findOrAddVariant(name, appearance);
        const MaterialElem& variant = *session.getDocument()->getElementAs<MaterialElem>(id);
        if (!appearance.color && !table.getImportStateForWrite(id).existedBeforeImport)
            rememberWhetherColoured(variant, false);
        rememberNameInFile(variant, name);
        return id;
    }
    if (appearance.color) rememberWhetherColoured(*session.getDocument()->getElementAs<MaterialElem>(id), true);
    if (wanted == existing) return id;
    if (state.existedBeforeImport && !std::exchange(state.isChanged, true))
        session.getWarnings().count(IDS_IFC_MATERIAL_CHANGED);
    table.setMaterial(id, wanted);
    return id;
}

ElementId findOrAddMaterial(const AString& name, const MaterialAppearance& appearance, ImportSession& session,
                            UsersMaterialPolicy usersMaterialPolicy) {
    const ElementId id = findOrAdd(name, appearance, session, usersMaterialPolicy);
    if (const auto* const material = session.getDocument()->getElementAs<MaterialElem>(id))
        for (const AString& knownName : {name, material->getName()}) rememberMaterialName(*material, knownName);
    return id;
}
