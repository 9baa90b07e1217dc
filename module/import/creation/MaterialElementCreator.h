// Finds or creates a material of the document for one of the file.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/styles/MaterialTable.h"

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString materialName, const MaterialAppearance& appearance,
                               UsersMaterial usersOwn = UsersMaterial::Change)
        : materialName_(std::move(materialName)), appearance_(appearance), usersOwn_(usersOwn) {}

    bool isValid() const override { return !materialName_.empty(); }

private:
    Err createInternal() override;

    AString materialName_;
    MaterialAppearance appearance_;
    UsersMaterial usersOwn_;
};
