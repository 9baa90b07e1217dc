// The levels of a template. Those of the first file that comes in take their names, and in the end their place.
#pragma once

#include <utility>
#include <vector>

#include "host/document/model/ADocument.h"

class TemporaryLevels {
public:
    // The lowest level stays as it is when the file brings none.
    void moveAside(ADocument& document, bool keepLowest);
    void remove(ADocument& document);
    void restoreNames(ADocument& document);    // after an import that failed

    bool contains(ElementId level) const;

private:
    std::vector<ElementId> levels_;
    std::vector<std::pair<ElementId, AString>> names_;    // of the levels and their views, as they were
};
