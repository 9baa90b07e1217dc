// What the styles of a material say of its look.
#pragma once

#include <optional>

#include "host/display/Styles.h"
#include "module/import/geometry/ImportData.h"

class IFCImportMaterialData final : public IFCImportData {
public:
    IFCImportMaterialData() = default;
    ~IFCImportMaterialData() override;

    IFCImportMaterialData* asIFCImportMaterialData() override { return this; }

    // Only what is set changes a material.
    bool isEmpty() const { return !color && !transparency && !smoothness && !shininess; }
    void applyTo(Material& material) const;

    std::optional<PackedColor> color;
    std::optional<float> transparency, smoothness;    // as in Material
    std::optional<int> shininess;
};
