// Finds or creates a material of the document for one of the file.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/styles/MaterialTable.h"

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString materialName, const MaterialAppearance& appearance,
                               UsersMaterialPolicy usersMaterialPolicy = UsersMaterialPolicy::Change)
        : materialName_(std::move(materialName)), appearance_(appearance), usersMaterialPolicy_(usersMaterialPolicy) {}

    bool isValid() const override { return !materialName_.empty(); }

private:
    Err createInternal() override;

    AString materialName_;
    MaterialAppearance appearance_;
    UsersMaterialPolicy usersMaterialPolicy_;
};
