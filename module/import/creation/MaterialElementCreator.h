// Finds or creates a material of the document for one of the file.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/styles/MaterialTable.h"

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString materialName, const MaterialAppearance& appearance,
                               UsersMaterial usersMaterial = UsersMaterial::Change)
        : materialName_(std::move(materialName)), appearance_(appearance), usersMaterial_(usersMaterial) {}

    bool isValid() const override { return !materialName_.empty(); }

private:
    Err createInternal() override;

    AString materialName_;
    MaterialAppearance appearance_;
    UsersMaterial usersMaterial_;
};
