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
    MaterialAppearance both = *this;
    const auto take = [](auto& mine, const auto& others) {
        if (!mine) mine = others;
        return !others || mine == others;
    };
    if (!take(both.color, other.color) || !take(both.transparency, other.transparency) ||
        !take(both.smoothness, other.smoothness) || !take(both.shininess, other.shininess) ||
        !take(both.cutPattern, other.cutPattern) || !take(both.isColoured, other.isColoured))
        return false;
    if (!cutPattern) both.cutPatternColor = other.cutPatternColor;
    *this = both;
    return true;
}
