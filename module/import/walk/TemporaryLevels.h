// The levels of a template. During the first import they have temporary names, so that the file's levels can use any
// name. Those that nothing uses are then deleted.
#pragma once

#include <utility>
#include <vector>

#include "host/document/model/ADocument.h"

class TemporaryLevels {
public:
    // Renames the levels and their plans, or none if any level is in use. Pass `keepLowest` if the file has no levels.
    void giveTemporaryNames(ADocument& document, bool keepLowest);
    // Deletes the levels that are still unused, and gives the others their names back.
    void removeUnused(ADocument& document);
    void restoreNames(ADocument& document);

    bool contains(ElementId level) const;

private:
    std::vector<ElementId> levels_;
    std::vector<std::pair<ElementId, AString>> originalNames_;    // by the ids of levels and views
};
