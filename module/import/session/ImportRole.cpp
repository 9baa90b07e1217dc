#include "module/import/session/ImportRole.h"

#include <algorithm>

#include "host/document/display/GGroup.h"
#include "host/document/model/ADocument.h"
#include "module/common/GlobalId.h"

// Returns true for visible elements except types. Templates have no such elements, only types, and levels with their
// plans.
static bool isModelElement(const Element* element) {
    return !dynamic_cast<const ElementType*>(element) && element->getGRep();
}

ImportRole findImportRole(const ADocument& document, const AString& projectId) {
    if (std::ranges::none_of(document.getElements<Element>(), &isModelElement)) return ImportRole::NewProject;
    const bool isSameProject = projectId == previewIFCGUID(document, kProjectElementId);
    return isSameProject ? ImportRole::NewVersion : ImportRole::OtherProject;
}

BBox getExtentOfModel(const ADocument& document) {
    BBox extent;
    for (const Element* const element : document.getElements<Element>())
        if (BBox box; isModelElement(element) && element->getGRep()->getBBox(box) == 0) extent.add(box);
    return extent;
}
