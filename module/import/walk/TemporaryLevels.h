// The levels that a document had before an import. They make way for those of the file: their names are free for the new
// ones, and those on which nothing stands go at the end. The others get their names back.
#pragma once

#include <utility>
#include <vector>

#include "host/document/model/ADocument.h"

class TemporaryLevels {
public:
    // The lowest level stays as it is when the file brings none.
    void moveAside(ADocument& document, bool keepLowest);
    void removeUnused(ADocument& document);
    void restoreNames(ADocument& document);    // after an import that failed

    bool contains(ElementId level) const;

private:
    std::vector<ElementId> levels_;
    bool keepsAll_ = false;
    std::vector<std::pair<ElementId, AString>> names_;    // of the levels and their views, as they were
};
