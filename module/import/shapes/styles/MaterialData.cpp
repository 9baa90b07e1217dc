#include "module/import/shapes/styles/MaterialData.h"

void MaterialAppearance::applyTo(Material& material) const {
    material.color = color.value_or(material.color);
    material.transparency = transparency.value_or(material.transparency);
    material.smoothness = smoothness.value_or(material.smoothness);
    material.shininess = shininess.value_or(material.shininess);
    if (!cutPattern) return;
    material.cutPatternId = *cutPattern;
    material.cutPatternColor = cutPatternColor;
}

bool MaterialAppearance::merge(const MaterialAppearance& other) {
    MaterialAppearance merged = *this;
    const auto take = [](auto& mine, const auto& theirs) {
        if (!mine) mine = theirs;
        return !theirs || mine == theirs;
    };
    if (!take(merged.color, other.color) || !take(merged.transparency, other.transparency) ||
        !take(merged.smoothness, other.smoothness) || !take(merged.shininess, other.shininess) ||
        !take(merged.cutPattern, other.cutPattern) || !take(merged.isColoured, other.isColoured))
        return false;
    if (!cutPattern) merged.cutPatternColor = other.cutPatternColor;
    *this = merged;
    return true;
}
