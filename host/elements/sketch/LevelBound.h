// What is drawn on a level at a place of the model, and goes where the level goes: lines, texts, stairs. What belongs
// to a host goes with that one's level.
//
//   note.setAssocLevelId(level);    // from now on
#pragma once

#include "host/document/model/Element.h"

class LevelBound : public Element {
public:
    ~LevelBound() override;

    void setAssocLevelId(ElementId id) override;    // without moving

protected:
    LevelBound() = default;
    LevelBound(const LevelBound&) = default;
    LevelBound& operator=(const LevelBound&) = default;

    // Call it before the place is read or replaced: the level may have moved since somebody last asked. Nobody sees a
    // difference in an element that catches up.
    void followLevel() const;
    virtual void rise(double height) const = 0;

private:
    // When the element was left where it is.
    struct Ground {
        ElementId levelId;
        double elevation = 0;
    };
    mutable Ground ground_;
};
