// Finds or creates a material of the document for one of the file.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/looks/MaterialTable.h"

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString name, const MaterialLook& look, UsersMaterial usersOwn = UsersMaterial::Change)
        : name_(std::move(name)), look_(look), usersOwn_(usersOwn) {}

    bool isValid() const override { return !name_.empty(); }

private:
    Err createInternal() override;

    AString name_;
    MaterialLook look_;
    UsersMaterial usersOwn_;
};
