/*
 * Compares the elevation of the level with the one seen last, and passes the difference to rise:
 * from 3 to 5, that is 2. If either is unknown, nothing moves.
 */
#include "host/elements/sketch/LevelBound.h"

#include "host/elements/sketch/DatumPlane.h"

LevelBound::~LevelBound() = default;

std::optional<double> LevelBound::getElevation() const {
    const auto* level = getDocument() ? getDocument()->getElementAs<Level>(getAssocLevelId()) : nullptr;
    return level ? std::optional(level->getElevation()) : std::nullopt;
}

void LevelBound::setAssocLevelId(ElementId id) {
    followLevel();
    Element::setAssocLevelId(id);
    elevation_ = getElevation();
}

void LevelBound::followLevel() const {
    const std::optional<double> now = getElevation(), before = std::exchange(elevation_, now);
    if (now && before && *now != *before) rise(*now - *before);
}
