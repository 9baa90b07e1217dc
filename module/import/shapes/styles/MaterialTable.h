// The document's materials during an import, by name, and by the IFC material and the colour that they were made for.
#pragma once

#include <optional>
#include <set>
#include <tuple>

#include "host/document/model/StyleSettings.h"
#include "module/import/shapes/styles/MaterialData.h"

class ImportSession;

// The position of a layer in a product. Outer layers may take the colour of the product's body, inner ones only if
// their material has no colour.
enum class LayerSide { Outside, Inside };

// An IFC material by its number in the file, and the document's material that a product shows on its surface, or -1.
// One IFC material in two colours becomes two of the document's.
struct MatAndColor {
    int material = 0;
    ElementId surfaceMaterialId;
    LayerSide side = LayerSide::Outside;
    friend auto operator<=>(const MatAndColor&, const MatAndColor&) = default;
};

class IFCMaterialTableInterface {
public:
    // The document may be null. Then nothing is found, and nothing can be added.
    explicit IFCMaterialTableInterface(ADocument* document = nullptr);

    const Material* getMaterial(ElementId id) const { return table_ ? table_->get(id) : nullptr; }
    ElementId findMaterialByName(const AString& name) const { return table_ ? table_->findByName(name) : ElementId(); }
    ElementId addMaterial(const Material& material);
    // The material must exist.
    void setMaterial(ElementId id, const Material& material) {
        if (table_) (void)table_->set(id, material);
    }

    struct ImportState {
        MaterialAppearance appearance;    // what the file has defined so far
        bool existedBeforeImport = true, isChanged = false;
    };
    ImportState& getImportStateForWrite(ElementId id) { return importStates_[id]; }

    // Returns "Brick" if that is free, and otherwise the name with the next free number, such as "Brick 2".
    AString getUniqueName(const AString& name) const;
    // Finds or adds a material with this appearance and a number after its name, such as "Brick 2". Earlier imports may
    // have added it.
    ElementId findOrAddVariant(const AString& name, const MaterialAppearance& appearance);

    // The materials of product types, by the types' numbers in the file. See products/MaterialLayers.h.
    std::map<int, IFCAnyHandle>& getTypeMaterialsForWrite() { return typeMaterials_; }

    // Names that a material shares with another material or with a surface style. No value until first used.
    std::optional<std::set<AString>>& getSharedNamesForWrite() { return sharedNames_; }

    // The appearance of the file's materials, by their numbers.
    std::map<int, MaterialAppearance>& getAppearancesForWrite() { return appearances_; }

    // The creators of materials, by the IFC material and its colour.
    std::map<MatAndColor, int>& getMatAndColorMapForWrite() { return creators_; }
    // The creators of materials, by name, appearance, and whether a user's material of that name stays unchanged. Some
    // programs write a new material for each wall, though the walls are of one type.
    using NameAndAppearance = std::tuple<AString, MaterialAppearance, bool>;
    std::map<NameAndAppearance, int>& getNameAndAppearanceMapForWrite() { return creatorsByAppearance_; }

private:
    AString getStem(const AString& name) const;
    void collectVariants(const AString& stem);

    MaterialTableInterface* table_ = nullptr;
    std::map<MatAndColor, int> creators_;
    std::map<NameAndAppearance, int> creatorsByAppearance_;
    std::map<int, IFCAnyHandle> typeMaterials_;
    std::optional<std::set<AString>> sharedNames_;
    std::map<int, MaterialAppearance> appearances_;
    std::map<ElementId, ImportState> importStates_;
    std::map<Material, ElementId> variants_;        // numbered materials such as "Brick 2"; the key is named "Brick"
    mutable std::map<AString, int> lastNumbers_;    // the last number used for each name, such as 2 for "Brick 2"
};

// Finds or adds the document's material of that name. In a new project, a user's material gets the new appearance, with
// a warning, unless `usersMaterialPolicy` is Keep. If the name belongs to a material that must keep another appearance,
// the result has a number: "Brick 1".
enum class UsersMaterialPolicy { Change, Keep };
ElementId findOrAddMaterial(const AString& name, const MaterialAppearance& appearance, ImportSession& session,
                            UsersMaterialPolicy usersMaterialPolicy = UsersMaterialPolicy::Change);
