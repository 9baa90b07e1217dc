// Gives shapes the look of the item that they were read from. What has a look already keeps it: the parts of an item
// come first, and the mapped items around it last.
//
//   const ItemLook look(item, session, target);     // before the item is read
//   if (Err err = read(item, session, target)) return err;
//   look.apply();                                    // to what came into the target since
//
// Whatever goes wrong costs the look alone.
#pragma once

#include "module/import/shapes/RepresentationReader.h"

class ItemLook {
public:
    ItemLook(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);

    void apply() const;

private:
    void paint(const IFCAnyHandle& styledItem) const;
    void drawLines(const IFCAnyHandle& styledItem) const;

    const IFCAnyHandle& item_;
    ImportSession& session_;
    const ShapeTarget& target_;
    const std::size_t solidsBefore_, curvesBefore_;
};
