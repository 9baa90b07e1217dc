/*
 * Raises an element by what its level has moved since the last call: from 3 to 5, by 2. A switch
 * of levels moves nothing because the ids differ, so setAssocLevelId catches up before it and
 * takes note after it.
 */
#include "host/elements/sketch/LevelBoundElem.h"

#include "host/elements/sketch/DatumPlane.h"

LevelBoundElem::~LevelBoundElem() = default;

void LevelBoundElem::setAssocLevelId(ElementId id) {
    followLevel();
    Element::setAssocLevelId(id);
    followLevel();
}

void LevelBoundElem::followLevel() const {
    const auto* const level = getDocument() ? getDocument()->getElementAs<Level>(findLevelId()) : nullptr;
    const LevelState now = level ? LevelState{level->getId(), level->getElevation()} : LevelState(),
                     before = std::exchange(lastLevel_, now);
    if (level && now.levelId == before.levelId && now.elevation != before.elevation)
        raiseBy(now.elevation - before.elevation);
}
