// Gives shapes the look of the item that they were read from. What has a look already keeps it: the parts of an item come
// first, and the mapped items around it last.
//
//   const ItemStyles styles(item, importer, target);     // before the item is read
//   if (Err err = read(item, importer, target)) return err;
//   styles.apply();                                      // to what came into the target since
//
// Whatever goes wrong costs the look alone.
#pragma once

#include "module/import/geometry/RepresentationReader.h"

class ItemStyles {
public:
    ItemStyles(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target);

    void apply() const;

private:
    const IFCAnyHandle& item_;
    ImporterIFC& importer_;
    const ShapeTarget& target_;
    const std::size_t solidsBefore_, curvesBefore_;
};
