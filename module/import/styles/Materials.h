// The materials of a file, which become materials of the document.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/styles/MaterialData.h"

class ImporterIFC;

// The creator of the material's element; the same one each time. Without a value the creator of a material without name.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImporterIFC& importer);

// A material of the document with that name is taken, and changed where the file says more of it.
class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString name, const IFCImportMaterialData& look)
        : ElementCreator(AString()), name_(std::move(name)), look_(look) {}

    bool isValid() const override { return !name_.empty(); }

private:
    Err createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) override;

    AString name_;
    IFCImportMaterialData look_;
};
