// Gives shapes the style of the item that they were read from. Shapes that have a style keep it: inner items come
// first, and the mapped items around them last.
//
//   const ItemStyler styler(item, session, target);    // before the item is read
//   if (Err err = read(item, session, target)) return err;
//   styler.apply();                                    // to the group, and to what the record has received since
//
// If a style can't be read, the shapes do without it.
#pragma once

#include "module/import/shapes/RepresentationReader.h"

class ItemStyler {
public:
    ItemStyler(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);

    void apply() const;

private:
    void applyMaterial(const IFCAnyHandle& styledItem) const;
    void applyLineStyle(const IFCAnyHandle& styledItem) const;

    const IFCAnyHandle& item_;
    ImportSession& session_;
    const ShapeTarget& target_;
    const std::size_t initialSolidCount_, initialCurveCount_;
};
