// The base class of elements that move with their level, such as lines, texts and stairs. If an element has no level,
// it moves with that of its host.
//
//   note.setAssocLevelId(level);    // now it moves with this level
#pragma once

#include "host/document/model/Element.h"

class LevelBoundElem : public Element {
public:
    ~LevelBoundElem() override;

    void setAssocLevelId(ElementId id) override;    // without moving the element

protected:
    LevelBoundElem() = default;
    LevelBoundElem(const LevelBoundElem&) = default;
    LevelBoundElem& operator=(const LevelBoundElem&) = default;

    // Moves the element if its level has moved since the last call. Call this before reading or replacing the position.
    // The element doesn't count as changed.
    void followLevel() const;
    virtual void raiseBy(double height) const = 0;

private:
    // The element's level and its elevation at the last call of followLevel.
    struct LevelState {
        ElementId levelId;
        double elevation = 0;
    };
    mutable LevelState lastLevel_;
};
