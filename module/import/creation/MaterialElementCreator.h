// Finds or creates a material of the document for one of the file.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/styles/MaterialTable.h"

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString name, const MaterialAppearance& appearance,
                               UsersMaterial usersOwn = UsersMaterial::Change)
        : name_(std::move(name)), appearance_(appearance), usersOwn_(usersOwn) {}

    bool isValid() const override { return !name_.empty(); }

private:
    Err createInternal() override;

    AString name_;
    MaterialAppearance appearance_;
    UsersMaterial usersOwn_;
};
