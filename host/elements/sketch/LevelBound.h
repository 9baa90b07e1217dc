// What is drawn on a level at a place of the model, and goes where the level goes: lines, texts, filled areas.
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
    std::optional<double> getElevation() const;    // nothing without a level

    mutable std::optional<double> elevation_;      // the same when the element was left where it is
};
