// The materials of a file, which become materials of the document.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/styles/MaterialData.h"

class ImporterIFC;

// The creator of the material's element; the same one each time. Without a value the creator of a material without name.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImporterIFC& importer);

// The document's material of that name. The user's own one changes where the look says more, and the user is told. Where a file
// has several looks of one name, the later ones are "Brick 1", "Brick 2".
ElementId findOrAddMaterial(const AString& name, const MaterialLook& look, ImporterIFC& importer);

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString name, const MaterialLook& look)
        : ElementCreator(AString()), name_(std::move(name)), look_(look) {}

    bool isValid() const override { return !name_.empty(); }

private:
    Err createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) override;

    AString name_;
    MaterialLook look_;
};
