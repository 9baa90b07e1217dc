// The materials of a file, which become materials of the document.
#pragma once

#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/looks/MaterialData.h"

class ImportSession;

// The creator of the material's element; the same one each time. Without a value the creator of a material without name.
// Many files colour their walls and not what these are built of. Such a material looks like the surface, a material of the
// document, if there is one; and without a name it is the surface.
ElementCreatorId processIFCMaterial(const IFCAnyHandle& material, ImportSession& session, ElementId surface = {});

// The document's material of that name. The user's own one changes where the look says more, and the user is told, or else it is
// another look. Where there are several of one name, the later ones are "Brick 1", "Brick 2".
enum class UsersMaterial { Change, Keep };
ElementId findOrAddMaterial(const AString& name, const MaterialLook& look, ImportSession& session, UsersMaterial usersOwn = UsersMaterial::Change);

class MaterialElemElementCreator final : public ElementCreator {
public:
    MaterialElemElementCreator(AString name, const MaterialLook& look, UsersMaterial usersOwn = UsersMaterial::Change)
        : name_(std::move(name)), look_(look), usersOwn_(usersOwn) {}

    bool isValid() const override { return !name_.empty(); }

private:
    Err createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId id) override;

    AString name_;
    MaterialLook look_;
    UsersMaterial usersOwn_;
};
